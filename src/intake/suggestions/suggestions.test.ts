/*
 * Checks how records found in mail become findings, how senders and check times are worded, which
 * fields an approval sends, and how plain mail text is split. The functions under test get plain
 * values, so nothing is rendered or requested. Records come from one small factory; most cases
 * state a whole input and the exact text or fields expected of it.
 */
import { expect, it } from 'vitest';
import { splitEmailText } from './email/email-text';
import type { InboxSuggestion } from './inbox-api';
import { editsToSend, initialSuggestionFields } from './review/suggestion-edits';
import { groupSuggestions, needsAccess, parseSender, type SuggestionGroup, scanCheckedLabel } from './suggestions';

/**
 * All records share the group key 'a' unless a test passes another, so two calls without a key
 * describe one finding.
 */
const one = (id: number, kind: string, proposed = {}, group_key = 'a'): InboxSuggestion => ({
  id,
  kind,
  proposed,
  group_key,
  summary: '',
  sender_display: '',
  changes: [],
  needs_access: false,
  one_click: false,
  has_attachment: false,
});

it('keeps groups in the order of the answer, each led by its record', () => {
  const groups = groupSuggestions([
    one(9, 'payment', {}, 'b'),
    one(5, 'new_contact'),
    one(7, 'bill'),
    one(3, 'new_contact'),
  ]);
  // Key 'b' is met first, so its group comes first. In group 'a' the bill 7 leads because of its
  // kind, and the contacts follow by id, 3 before 5, although 5 came earlier.
  expect(groups.map((group) => group.map(({ id }) => id))).toEqual([[9], [7, 3, 5]]);
});

it('a finding needs more rights as soon as one of its records does', () => {
  const [bill, vendor] = [one(1, 'bill'), one(2, 'new_contact')];
  expect(needsAccess([bill, vendor])).toBe(false);
  expect(needsAccess([bill, { ...vendor, needs_access: true }])).toBe(true);
});

it.each([
  ['"Ana Lind" <Ana@X.co>', 'Ana Lind', 'x.co'],
  ['ana@x.co', 'ana@x.co', 'x.co'],
  ['postmaster', 'postmaster', ''],
])('reads the sender %s', (display, name, domain) => expect(parseSender(display)).toMatchObject({ name, domain }));

// The -5 stands for a check time ahead of the local clock, which must not be shown as a negative
// age.
it.each([
  [-5, 'just now'],
  [59, '59 min ago'],
  [60, '1 h ago'],
  [1440, '1 day ago'],
  [2880, '2 days ago'],
])('names a check of %i minutes ago', (minutes, text) =>
  expect(scanCheckedLabel(new Date(0).toISOString(), minutes * 60_000)).toBe(`Checked ${text}`),
);

// The expected fields are a subset, so each row also names one field that must be absent. A bill
// without an amount sends 0, whereas an order with the amount 0 sends no amount.
it.each<{ what: string; group: SuggestionGroup; sent: object; leftOut: string }>([
  {
    what: 'a bill of a new vendor',
    group: [
      one(1, 'bill', { company: { billing_line1: 'Quay 1' } }),
      one(2, 'new_contact', { company: { name: ' Rusk ' } }),
    ],
    sent: { document: 'bill', company_name: 'Rusk', billing_line1: 'Quay 1', amount: 0, company_access: {} },
    leftOut: 'bill_access',
  },
  {
    what: 'a bill of a known vendor',
    group: [one(1, 'bill', { supplier_id: 4 })],
    sent: { company_id: 4, bill_access: {} },
    leftOut: 'company_access',
  },
  {
    what: 'a contact at a known company',
    group: [one(1, 'new_contact', { company_id: 4 })],
    sent: { company_id: 4 },
    leftOut: 'document',
  },
  {
    what: 'an order without an amount',
    group: [one(1, 'purchase_order', { amount: 0, company_id: 4 })],
    sent: { work_access: {} },
    leftOut: 'amount',
  },
])('sends $what', ({ group, sent, leftOut }) => {
  const edits = editsToSend(group, initialSuggestionFields(group), { visibility: 'public' });
  expect(edits).toMatchObject(sent);
  expect(edits).not.toHaveProperty(leftOut);
});

it('folds the quoted part of a plain mail away, and shortens its links', () => {
  const text =
    '[image: logo]\r\nSee <https://check.example/?url=https://x.co/a>\r\n\r\nOn Monday Ana wrote:\r\n> > Hello';
  expect(splitEmailText(text)).toEqual({ main: 'See (x.co)', earlier: 'On Monday Ana wrote:\nHello' });
});

// The text is 800,000 characters of openings that never close, which would make a pattern that
// rescans the rest from each opening take quadratic time.
it('leaves a long run of unclosed links as it is, without hanging', () => {
  const text = '<http://'.repeat(100_000);
  expect(splitEmailText(text).main).toBe(text);
});
