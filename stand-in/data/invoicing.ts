import type { InvoiceReminder, InvoiceSend } from '../../src/invoices/invoice-record.ts';
import { day } from '../demo-data/days.ts';
import { invoiceOf } from './billing.ts';
import type { Business, Invoice } from './business.ts';
import { kept } from './kept.ts';
import type { Person } from './people.ts';
import { settingsOf } from './templates.ts';

/** An invoice's e-mail log, oldest first, and its reminders. */
export const mailOf = kept((_: Invoice) => ({
  sends: [] as InvoiceSend[],
  reminders: [] as Omit<InvoiceReminder, 'display_status'>[],
}));

export const isPayable = ({ status }: Invoice) => ['issued', 'sent', 'partially_paid'].includes(status);

/** Marks an invoice as changed, and brings the day of its next reminder up to date. */
export function touch(invoice: Invoice, last_activity: string) {
  const now = new Date().toISOString();
  Object.assign(invoice, { updated_at: now, last_activity, last_activity_at: now });
  const next = mailOf(invoice).reminders.find(({ status, send_on }) => status === 'unsent' && send_on >= day(0));
  invoice.next_reminder_on = isPayable(invoice) ? (next?.send_on ?? null) : null;
}

/** Adds a line to an invoice's history. */
export function logActivity({ nextId }: Business, invoice: Invoice, by: Person, label: string, detail = '') {
  touch(invoice, label);
  const entry = { id: nextId(), label, detail, actor: by.name, via: '', created_at: invoice.updated_at };
  invoice.activity = [...(invoice.activity ?? []), entry];
}

const STANDARD_REMINDERS = [
  { timing: 'before_due', days: 3, message: 'This invoice is due in three days.' },
  { timing: 'on_due', days: 0, message: 'This invoice is due today.' },
  { timing: 'after_due', days: 7, message: 'This invoice is past due. Let us know if anything is in the way.' },
] as const;

export function scheduleReminders(business: Business, invoice: Invoice) {
  const { nextId } = business;
  const template = settingsOf(business, invoice.template_id);
  if (!template.automatic_reminders || !invoice.due_date) return;
  const steps = template.reminder_schedule === 'custom' ? (template.custom_reminders ?? []) : STANDARD_REMINDERS;
  mailOf(invoice).reminders = steps.map(({ timing, days, message }) => {
    const date = new Date(`${invoice.due_date}T00:00:00Z`);
    date.setUTCDate(date.getUTCDate() + { before_due: -days, on_due: 0, after_due: days }[timing]);
    return { id: nextId(), timing, days, message, send_on: date.toISOString().slice(0, 10), status: 'unsent' };
  });
}

/** Gives an invoice its number, its due date and its reminders. */
export function issue(business: Business, invoice: Invoice) {
  const template = settingsOf(business, invoice.template_id);
  invoice.status = 'issued';
  while (!invoice.number) {
    // A copy of a template starts at the same number as its original.
    const number = `${template.number_prefix}${template.next_number++}`;
    if (!business.invoices.some((other) => other.number === number)) invoice.number = number;
  }
  invoice.due_date ??= day(Number(/\d+/.exec(invoice.terms)?.[0] ?? 0));
  scheduleReminders(business, invoice);
  touch(invoice, 'Issued');
  invoice.issued_at = invoice.updated_at;
}

/** After a payment in full, the next milestone of the schedule is put before its approver, or becomes a draft. */
export function unlockNext(business: Business, paid: Invoice) {
  const events = business.billingSchedules.get(paid.work_id ?? 0)?.events ?? [];
  const position = events.findIndex(({ invoice_id }) => invoice_id === paid.id);
  const event = position < 0 ? undefined : events[position + 1];
  const next = event && invoiceOf(business, event);
  if (next?.status !== 'scheduled' || event?.occurrence_date) return;
  touch(next, 'Unlocked');
  if (next.billing_event_bill_when === 'confirm') next.submitted_at ??= next.updated_at;
  else next.status = 'draft';
}
