/*
 * Tests the rules of the bill's form: how amounts are read, what stops a bill, what is sent, and
 * how stored notes and drafts become a form again. `open` builds a starting form from a link and
 * any stored draft, and `form` completes it into one that can be sent. The tests then change one
 * thing at a time and compare the result. Most work on plain functions; the shipping address test
 * renders `DetailsBox`.
 */
import { render, screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { readBillDraft, writeBillDraft } from './bill-draft';
import {
  type BillForm,
  type BillLine,
  billSubmitBody,
  firstObstacle,
  newBillLine,
  startingForm,
  totalOf,
} from './bill-form';
import type { BillLinkState } from './bill-link';
import { DetailsBox } from './details-boxes';
import type { BillEditor } from './use-bill-form';

// `open` reads the draft "t" from the session storage, so a draft left by one test would change
// the starting form of the next.
afterEach(() => sessionStorage.clear());

/**
 * The terms are in lower case on purpose: the revision tests expect them back as "Net 30".
 */
const LINK = { supplier_name: 'Oak', number: 'B-1', payment_terms: 'net 30', billing_line1: '4 Mill Lane' };
const open = (link: Partial<BillLinkState> = {}) =>
  startingForm({ ...LINK, ...link } as BillLinkState, readBillDraft('t'));
/**
 * With these defaults `firstObstacle` finds nothing: the terms and billing address come from
 * `LINK`, and Direct ACH has its details.
 */
const form = (changes: Partial<BillForm> = {}) => ({
  ...open(),
  lines: [newBillLine('Shelves', '12')],
  achNotes: 'Bank 1',
  ...changes,
});

// "279,84" shows a comma read as the decimal sign, while in "1,200" it separates thousands. An
// unreadable amount stays NaN rather than turning into zero.
it.each([
  ['1,200', '1200.00', '1200.00'],
  ['279,84', '279.84', '279.84'],
  ['12.345', '12.35', '12.35'],
  ['ten', 'NaN', '—'],
])('the amount "%s" of a file is sent as %s, and shows the total %s', (read, amount, total) => {
  const lines = [newBillLine('Shelves', read)];
  expect([billSubmitBody({ ...open(), lines }, LINK).lines, totalOf(lines)]).toEqual([
    [{ description: 'Shelves', amount }],
    total,
  ]);
});

it.each<[Partial<BillForm>, string]>([
  [{ paymentTerms: ' ', lines: [] }, 'Choose payment terms for this bill.'],
  [{ lines: [newBillLine(' ', ' ')] }, 'Add at least one line item.'],
  [{ lines: [newBillLine(), newBillLine('', '5')] }, 'Line 1 needs a description.'],
  [{ lines: [newBillLine('A', '5'), newBillLine('B', '0')] }, 'Line 2 needs an amount.'],
  [
    { lines: [newBillLine('A', '500'), newBillLine('Discount', '-50')] },
    'Line 2 is below zero. Take a discount off the line that it belongs to.',
  ],
  [{ lines: [newBillLine('A', 'ten')] }, "The amount of line 1 can't be read. Write a number such as 1,200 or 12.50."],
  [{ achNotes: ' ' }, 'Add your bank details for Direct ACH, or choose Stripe.'],
])('refuses %j', (changes, text) => expect(firstObstacle(form(changes), false, false)?.text).toBe(text));

it('a logged bill needs neither address nor bank, and then leaves the stored addresses alone', () => {
  const { billing, shipping } = form();
  // The addresses are swapped, so billing is blank and shipping is filled. This proves that the
  // filled shipping address is held back as well.
  const logged = form({ billing: shipping, shipping: billing, payHow: 'stripe' });
  expect(firstObstacle(logged, true, false)).toBeUndefined();
  expect(Object.keys(billSubmitBody(logged, LINK)).join()).not.toMatch(/billing|shipping/);
});

it.each([
  [false, '', true],
  [true, '', false],
  [true, '4 Mill Lane', true],
])('with logging %s and the billing address "%s", a shipping address is asked for: %s', (isLogging, line1, isAsked) => {
  const edited = form({ billing: { ...form().shipping, line1 } });
  const editor = { form: edited, link: LINK, isLogging, change() {} } as unknown as BillEditor;
  render(<DetailsBox {...editor} onAddress={() => {}} />);
  expect(screen.queryByText('Shipping address') !== null).toBe(isAsked);
});

/** Another value for each thing that can be typed or chosen. */
const OTHER: Required<BillForm> = {
  contactName: 'Ida',
  companyName: 'Elm',
  paymentTerms: 'Net 7',
  notes: 'Call first',
  achNotes: 'Bank 2',
  payHow: 'stripe',
  lines: [],
  billing: { ...form().billing, line1: '5 Mill Lane', line2: 'Yard' },
  shipping: { ...form().shipping, line1: 'Dock 3', line2: 'Gate 1' },
};
/**
 * `Required` makes the type check fail when a field is added to `BillLine` without a value here,
 * so the test below can't miss it. `key` is left out because it is never sent.
 */
const OTHER_LINE: Required<Omit<BillLine, 'key'>> = { description: 'Desk', amount: 13 };
it('sends whatever was typed or chosen', () => {
  const sent = (changes?: Partial<BillForm>) => JSON.stringify(billSubmitBody(form(changes), LINK));
  const changes: Partial<BillForm>[] = [
    ...Object.entries(OTHER).map(([field, value]) => ({ [field]: value })),
    ...Object.entries(OTHER_LINE).map(([field, value]) => ({
      lines: [{ ...newBillLine('Shelves', '12'), [field]: value }],
    })),
  ];
  // Collects the changes that leave the body identical. The empty list means that none was lost,
  // and a failure names the forgotten field.
  expect(changes.filter((change) => sent(change) === sent())).toEqual([]);
});

it('sends the bank details only when Direct ACH is chosen', () => {
  expect(billSubmitBody(form({ notes: ' Hi ' }), LINK).notes).toBe('Payment (Direct ACH):\nBank 1\n\nHi');
  expect(billSubmitBody(form({ notes: ' Hi ', payHow: 'stripe' }), LINK).notes).toBe('Hi');
});

const REVISED: Partial<BillLinkState> = {
  revising: true,
  payouts_ready: true,
  lines: [{ description: 'Old', amount: 5 }],
};

// The link is ready for payouts in these rows, yet a note with bank details still selects Direct
// ACH. The last row has Windows line ends, and shows that only the first blank line separates:
// later ones stay in the notes.
it.each([
  [null, { payHow: 'stripe', achNotes: '', notes: '' }],
  ['Call first', { payHow: 'stripe', achNotes: '', notes: 'Call first' }],
  ['Payment (Direct ACH):\nBank 1', { payHow: 'direct_ach', achNotes: 'Bank 1', notes: '' }],
  ['Payment (Direct ACH):\r\nBank 1\r\n\r\nA\n\n\nB', { achNotes: 'Bank 1', notes: 'A\n\n\nB' }],
])('a revision starts from the bill with the note %j', (notes, expected) => {
  expect(open({ ...REVISED, notes })).toMatchObject({ ...expected, paymentTerms: 'Net 30', lines: [{ amount: 5 }] });
});

// The blank line inside the details is folded into a single break on sending. Otherwise "Account
// 2" would come back as part of the notes.
it('bank details with a blank line come back whole', () => {
  const { notes } = billSubmitBody(form({ achNotes: 'Bank 1\n\nAccount 2', notes: 'Hi' }), LINK);
  expect(open({ ...REVISED, notes })).toMatchObject({ achNotes: 'Bank 1\nAccount 2', notes: 'Hi' });
});

it('what the vendor typed before leaving for the bank goes before the bill that they revise', () => {
  // The empty `notes` must win over "Old note", since the vendor may have cleared it. The amount
  // "ten" must survive as NaN, not as an empty amount.
  const typed = { ...OTHER, notes: '', lines: [newBillLine('Shelves', '12'), newBillLine('Oak', 'ten')] };
  writeBillDraft('t', typed, 'B-1');
  const back = open({ ...REVISED, notes: 'Payment (Direct ACH):\nBank 1\n\nOld note' });
  expect(back).toMatchObject({ ...typed, lines: [{ amount: 12 }, { amount: Number.NaN }] });
});

// The rows are a draft of the older shape, one with unusable parts, and broken JSON. What a draft
// can't supply comes from the link, including the address, because a line of only spaces does not
// count as filled.
it.each([
  ['{"supplierName":"Elm","amount":12.5}', 'Elm', 12.5],
  ['{"lines":[null],"billing":{"line1":" "}}', 'Oak', undefined],
  ['{broken', 'Oak', undefined],
])('reads the stored draft %s', (stored, companyName, amount) => {
  sessionStorage.setItem('plovrin-bill-t', stored);
  expect(open()).toMatchObject({ companyName, lines: [{ amount }], billing: { line1: '4 Mill Lane' } });
});
