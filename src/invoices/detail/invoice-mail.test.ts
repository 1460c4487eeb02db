/*
 * Checks what the mail dialog proposes before anybody types: the reminder's text, whether it takes
 * the place of a scheduled one, and who receives or is copied on an invoice. The reminder cases
 * depend on the real date, so they use today's date, a past one and one in 2999.
 */
import { expect, it } from 'vitest';
import type { ApiContact } from '../../companies/company-list';
import { COPY_ON_INVOICES } from '../../companies/company-rules';
import { localToday } from '../../lib/formats/now';
import { BLANK_EMAIL } from '../../records/email/EmailComposeDialog';
import type { InvoiceRecord, InvoiceReminder } from '../invoice-record';
import { startingDraft, usesSchedule, withRecipients } from './invoice-mail';

const step = (send_on: string, fields: Partial<InvoiceReminder> = {}) =>
  ({
    status: 'unsent',
    display_status: 'scheduled',
    message: 'Due in three days.',
    send_on,
    ...fields,
  }) as InvoiceReminder;
const OVERDUE = { timing: 'after_due', message: 'Your invoice is overdue.' } as const;
/**
 * The status stays 'unsent', so display_status alone must make the search pass over this step. If
 * it were picked, its overdue text would show up in the result.
 */
const SKIPPED = { ...OVERDUE, display_status: 'skipped' };
const sent = { status: 'sent', display_status: 'sent' };

// The text and the schedule are judged apart. A step that missed its day still carries the
// reminder but loses its wording, unless that was meant for after the due date. One already sent
// today leaves the wording and rules out the schedule.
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
  ['after a skipped one', [step('2026-01-01', SKIPPED), step('2999-01-01')], 'Please pay this invoice.', true],
  ['without a next step', [step('2026-01-01', { ...sent, sent_on: '2026-01-01' })], 'Please pay this invoice.', false],
])('a reminder %s', (_, reminders, message, isScheduled) => {
  const file = { invoice: { number: 'INV-7' } as InvoiceRecord, sends: [], reminders, balance: 1 };
  expect([startingDraft('reminder', file).message, usesSchedule('reminder', file)]).toEqual([message, isScheduled]);
});

it.each<[string, Partial<ApiContact>]>([
  ['role', { roles: ['Billing'] }],
  ['job', { job_title: 'Accounts payable' }],
])('an invoice without a contact is mailed to the one whose %s is billing, not to the first', (_, fields) => {
  // The billing contact comes second, so falling back to the first one would fail the test.
  const contacts = [{ email: 'owner@x.co' }, { email: 'bills@x.co', ...fields }] as ApiContact[];
  expect(withRecipients(BLANK_EMAIL, 'invoice', {} as InvoiceRecord, contacts).to).toBe('bills@x.co');
});

it.each([
  ['john.smith@x.co', 'smith@x.co'],
  ['Ana <ana@x.co>, Smith@x.co', ''],
])('an invoice to %s copies the contact smith@x.co in "%s"', (to, cc) => {
  // The contact with an empty address also asks for copies and must be left out, or a stray comma
  // would end up in the cc field.
  const contacts = ['smith@x.co', ''].map((email) => ({ email, notes: COPY_ON_INVOICES })) as ApiContact[];
  expect(withRecipients({ ...BLANK_EMAIL, to }, 'invoice', {} as InvoiceRecord, contacts).cc).toBe(cc);
});
