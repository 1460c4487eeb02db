import { expect, it } from 'vitest';
import { localToday } from '../../lib/formats/now';
import type { InvoiceRecord, InvoiceReminder } from '../invoice-record';
import { startingDraft, usesSchedule } from './invoice-mail';

const step = (send_on: string, fields: Partial<InvoiceReminder> = {}) =>
  ({
    status: 'unsent',
    display_status: 'scheduled',
    message: 'Due in three days.',
    send_on,
    ...fields,
  }) as InvoiceReminder;
const OVERDUE = { timing: 'after_due', message: 'Your invoice is overdue.' } as const;
const sent = { status: 'sent', display_status: 'sent' };

it.each([
  ['ahead of its day', [step('2999-01-01')], 'Please pay this invoice.', true],
  ['on its day', [step(localToday())], 'Due in three days.', true],
  ['that missed its day', [step('2026-01-01')], 'Please pay this invoice.', true],
  ['for after the due date that missed its day', [step('2026-01-01', OVERDUE)], 'Your invoice is overdue.', true],
  [
    'after a reminder of today',
    [step('2026-01-01', { ...sent, sent_on: localToday() }), step(localToday())],
    'Due in three days.',
    false,
  ],
  ['without a next step', [step('2026-01-01', { ...sent, sent_on: '2026-01-01' })], 'Please pay this invoice.', false],
])('a reminder %s', (_, reminders, message, isScheduled) => {
  const file = { invoice: { number: 'INV-7' } as InvoiceRecord, sends: [], reminders, balance: 1 };
  expect([startingDraft('reminder', file).message, usesSchedule('reminder', file)]).toEqual([message, isScheduled]);
});
