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
const report = task({
  lane: 'approval',
  title: 'Invoice status report',
  party: undefined,
  detail: 'PDF · 3 invoices',
  target: { kind: 'invoice_report', id: 1 },
});

it.each([
  [[], 'Nothing needs you right now.'],
  [[task({})], '1 ready to send.'],
  [[task({ lane: 'payment' }), report, report], '2 reports to review and 1 bill payment.'],
  [
    [task({ lane: 'payment' }), task({ lane: 'approval' }), task({ lane: 'approval' }), report],
    '1 report to review, 2 milestone approvals, and 1 bill payment.',
  ],
])('sums up', (items, sentence) => expect(taskSummarySentence(items)).toBe(sentence));

it.each<[string, Partial<TaskItem>, string[]]>([
  ['an invoice to send', {}, ['INV-1', 'Ready to send', 'Tavrin Dental Group', 'TD', 'Customer', 'Ready to send']],
  [
    'a milestone',
    { title: 'Shop · Phase 1 · Signs', lane: 'approval' },
    ['Shop', 'Phase 1 · Signs', 'Tavrin Dental Group', 'TD', 'Customer', 'Milestone approval'],
  ],
  [
    'a decision',
    { isApproval: true, lane: 'approval', when: 'Needs your decision', party: 'Sons · Daughters' },
    ['INV-1', 'Needs your decision', 'Sons · Daughters', 'S·', 'Customer', 'Milestone approval'],
  ],
  [
    'an invoice to be paid',
    { lane: 'waiting', party: '' },
    ['INV-1', 'Due today', '', '?', 'Customer', 'Awaiting payment'],
  ],
  [
    'an invoice with an approver',
    { isApproval: true, lane: 'waiting', party: 'X' },
    ['INV-1', 'Due today', 'X', 'X', 'Customer', 'Waiting'],
  ],
  [
    'a payment to confirm',
    { lane: 'payment', party: 'Orvik' },
    ['INV-1', 'Collect payment', 'Orvik', 'OR', 'Customer', 'Confirm payment'],
  ],
  [
    'a bill',
    { lane: 'payment', party: 'Orvik', target: { kind: 'bill', id: '1' } },
    ['INV-1', 'Vendor bill', 'Orvik', 'OR', 'Vendor', 'Bill payment'],
  ],
  ['a report', report, ['Invoice status report', 'PDF · 3 invoices', '', '?', 'Customer', 'Review report']],
])('the row of %s', (_, changes, shown) => {
  const { title, subtitle, party, action } = taskRow(task(changes));
  expect([title, subtitle, party.name, initialsOf(party.name), party.kind, action]).toEqual(shown);
});

it.each([
  [11, 'Ana', 'Good morning, Ana.'],
  [12, ' ', 'Good afternoon.'],
  [16, 'Ana', 'Good afternoon, Ana.'],
  [17, 'Ana', 'Good evening, Ana.'],
])('at %i for "%s"', (hour, name, greeting) => expect(greetingText(hour, name)).toBe(greeting));
