/*
 * Checks the texts built from tasks that are already made: the summary sentence, the table rows,
 * the initials and the greeting. One base task, an invoice to send, is varied field by field, and
 * a report made from it serves several tests.
 */
import { expect, it } from 'vitest';
import { initialsOf } from '../lib/formats/names';
import { greetingText } from './greeting';
import { taskRow } from './task-row';
import { type TaskItem, taskSummarySentence } from './tasks';

const task = (changes: Partial<TaskItem>): TaskItem => ({
  id: 'invoice-1',
  title: 'INV-1',
  party: 'Tavrin Dental Group',
  detail: 'Send invoice',
  when: 'Due today',
  tone: 'warning',
  lane: 'send',
  sort: 0,
  target: { kind: 'invoice', id: '1' },
  ...changes,
});
/**
 * A report has no party, and it sits in the approval lane, so it must be told apart from a
 * milestone approval by its target.
 */
const report = task({
  lane: 'approval',
  title: 'Invoice status report',
  party: undefined,
  detail: 'PDF · 3 invoices',
  target: { kind: 'invoice_report', id: 1 },
});

// The order of the phrases is fixed and does not follow the input: the payment comes first in the
// list but last in the sentence. Two phrases are joined by "and" alone, three also take commas.
it.each([
  [[], 'Nothing needs you right now.'],
  [[task({})], '1 ready to send.'],
  [[task({ lane: 'payment' }), report, report], '2 reports to review and 1 bill payment.'],
  [
    [task({ lane: 'payment' }), task({ lane: 'approval' }), task({ lane: 'approval' }), report],
    '1 report to review, 2 milestone approvals, and 1 bill payment.',
  ],
])('sums up', (items, sentence) => expect(taskSummarySentence(items)).toBe(sentence));

// The waiting invoice and the one with an approver differ only in `isApproval`, which alone
// changes the action.
it.each<{ what: string; changes: Partial<TaskItem>; subtitle: string; action: string }>([
  { what: 'an invoice to send', changes: {}, subtitle: 'Ready to send', action: 'Ready to send' },
  {
    what: 'a decision',
    changes: { isApproval: true, lane: 'approval', when: 'Needs your decision' },
    subtitle: 'Needs your decision',
    action: 'Milestone approval',
  },
  {
    what: 'an invoice to be paid',
    changes: { lane: 'waiting' },
    subtitle: 'Due today',
    action: 'Awaiting payment',
  },
  {
    what: 'an invoice with an approver',
    changes: { isApproval: true, lane: 'waiting' },
    subtitle: 'Due today',
    action: 'Waiting',
  },
  {
    what: 'a payment to confirm',
    changes: { lane: 'payment' },
    subtitle: 'Collect payment',
    action: 'Confirm payment',
  },
  {
    what: 'a bill',
    changes: { lane: 'payment', target: { kind: 'bill', id: '1' } },
    subtitle: 'Vendor bill',
    action: 'Bill payment',
  },
  { what: 'a report', changes: report, subtitle: 'PDF · 3 invoices', action: 'Review report' },
])('the row of $what', ({ changes, subtitle, action }) => {
  expect(taskRow(task(changes))).toMatchObject({ subtitle, action });
});

it('a title of several parts goes on in the second line', () => {
  const milestone = task({ title: 'Shop · Phase 1 · Signs', lane: 'approval' });
  expect(taskRow(milestone)).toMatchObject({
    title: 'Shop',
    subtitle: 'Phase 1 · Signs',
    action: 'Milestone approval',
  });
});

it('a row names the customer or the vendor', () => {
  const partyOf = (changes: Partial<TaskItem>) => taskRow(task(changes)).party;
  expect(partyOf({ party: 'Orvik' })).toEqual({ name: 'Orvik', kind: 'Customer' });
  expect(partyOf({ party: 'Orvik', target: { kind: 'bill', id: '1' } })).toEqual({ name: 'Orvik', kind: 'Vendor' });
  // The missing party becomes an empty name, and any target other than a bill or vendor counts as
  // a customer.
  expect(partyOf(report)).toEqual({ name: '', kind: 'Customer' });
});

// Initials come from the first two words, even if the second is just a dot; a single word gives
// its first two letters.
it.each([
  ['Tavrin Dental Group', 'TD'],
  ['Sons · Daughters', 'S·'],
  ['Orvik', 'OR'],
  ['X', 'X'],
  ['', '?'],
])('the initials of "%s" are %s', (name, initials) => expect(initialsOf(name)).toBe(initials));

// The hours sit on both sides of the changes at 12 and 17. A blank name is dropped with its comma.
it.each([
  [11, 'Ana', 'Good morning, Ana.'],
  [12, ' ', 'Good afternoon.'],
  [16, 'Ana', 'Good afternoon, Ana.'],
  [17, 'Ana', 'Good evening, Ana.'],
])('at %i for "%s"', (hour, name, greeting) => expect(greetingText(hour, name)).toBe(greeting));
