import { afterEach, expect, it } from 'vitest';
import { readBillDraft, writeBillDraft } from './bill-draft';
import { type BillForm, billSubmitBody, firstObstacle, newBillLine, normalizeAmount, startingForm } from './bill-form';
import type { BillLinkState } from './bill-link';

afterEach(() => sessionStorage.clear());

const LINK = { supplier_name: 'Oak', number: 'B-1', payment_terms: 'net 30', billing_line1: '4 Mill Lane' };
const open = (link: Partial<BillLinkState> = {}, isBackFromBank = false) =>
  startingForm({ link: { ...LINK, ...link } as BillLinkState, isBackFromBank, extracts: false }, readBillDraft('t'));
const form = (changes: Partial<BillForm> = {}) => ({
  ...open(),
  lines: [newBillLine('Shelves', '12')],
  achNotes: 'Bank 1',
  ...changes,
});

it.each([
  [' 7.5 ', '7.50'],
  ['1,200', '1200.00'],
  ['1e2', '100.00'],
  ['0x10', '0x10'],
  ['ten', 'ten'],
  [' ', ' '],
])('the amount "%s" becomes "%s"', (typed, tidy) => expect(normalizeAmount(typed)).toBe(tidy));

it.each<[Partial<BillForm>, string]>([
  [{ paymentTerms: ' ', lines: [] }, 'Choose payment terms for this bill.'],
  [{ lines: [newBillLine(' ', ' ')] }, 'Add at least one line item.'],
  [{ lines: [newBillLine(), newBillLine('', '5')] }, 'Line 1 needs a description.'],
  [{ lines: [newBillLine('A', '5'), newBillLine('B', 'ten')] }, 'Line 2 needs an amount.'],
  [{ lines: [newBillLine('A', '0.001')] }, 'Line 1 needs an amount.'],
  [{ achNotes: ' ' }, 'Add your bank details for Direct ACH, or choose Stripe.'],
])('refuses %j', (changes, text) => expect(firstObstacle(form(changes), false, false)?.text).toBe(text));

it('a logged bill needs neither address nor bank, and then leaves the stored addresses alone', () => {
  const { billing, shipping } = form();
  const logged = form({ billing: shipping, shipping: billing, payHow: 'stripe' });
  expect(firstObstacle(logged, true, false)).toBeUndefined();
  expect(Object.keys(billSubmitBody(logged, LINK)).join()).not.toMatch(/billing|shipping/);
});

it('sends the bank details only when Direct ACH is chosen', () => {
  expect(billSubmitBody(form({ notes: ' Hi ' }), LINK).notes).toBe('Payment (Direct ACH):\nBank 1\n\nHi');
  expect(billSubmitBody(form({ notes: ' Hi ', payHow: 'stripe' }), LINK).notes).toBe('Hi');
});

it('a revision starts from the bill, but comes back from the bank as it was typed', () => {
  const revising = { revising: true, payouts_ready: true, lines: [{ description: 'Old', amount: 5 }] };
  expect(open(revising)).toMatchObject({ paymentTerms: 'Net 30', payHow: 'stripe', lines: [{ amount: '5.00' }] });
  writeBillDraft('t', form(), 'B-1');
  expect(open(revising, true)).toMatchObject({ payHow: 'direct_ach', lines: [{ description: 'Shelves' }] });
});

it.each([
  ['{"supplierName":"Elm","amount":12.5}', 'Elm', '12.50'],
  ['{"lines":[null],"billing":{"line1":" "}}', 'Oak', ''],
  ['{broken', 'Oak', ''],
])('reads the stored draft %s', (stored, companyName, amount) => {
  sessionStorage.setItem('plovrin-bill-t', stored);
  expect(open()).toMatchObject({ companyName, lines: [{ amount }], billing: { line1: '4 Mill Lane' } });
});
