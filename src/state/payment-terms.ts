import { clockFormat } from '../lib/formats/dates';
import type { InvoiceTemplate } from './invoice-template';

type Terms = Pick<InvoiceTemplate, 'paymentTerms' | 'customDueDays' | 'customDueUnit'>;

const PRESET_DAYS = new Map([
  ['due_on_receipt', 0],
  ['net_7', 7],
  ['net_15', 15],
  ['net_30', 30],
  ['net_45', 45],
  ['net_60', 60],
]);

/** The local calendar day `days` after a date, at midnight. */
export const addCalendarDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

export function computeDueDate(
  invoiceDate: Date,
  { paymentTerms, customDueDays = 20, customDueUnit }: Pick<Terms, 'paymentTerms'> & Partial<Terms>,
): Date {
  const custom = Math.max(0, customDueDays) * (customDueUnit === 'weeks' ? 7 : 1);
  return addCalendarDays(invoiceDate, paymentTerms === 'custom' ? custom : (PRESET_DAYS.get(paymentTerms) ?? 30));
}

/** "30 days", "thirty (30) days", "30 (thirty) calendar days" or "2 weeks", unless an earlier word asks for payment at once. */
const DAYS_OR_RECEIPT =
  /(?<!\d)(\d+)\)?(?:\s*\([a-z -]+\))?[\s-]*(?:calendar\s+)?(day|week)|\bon receipt|upon receipt|immediate/i;

/** Reads the days until payment out of free text, such as "Net 45" or "2 weeks after invoice date". */
export function paymentTermsOffsetFromLabel(label: string, fallback = 30): number {
  const net = /\bnet[\s-]*(?:[a-z]+(?:-[a-z]+)?\s*\()?(\d+)(?!\d|\s*week)/i.exec(label);
  if (net) return Number(net[1]) || fallback;
  const [found, count, unit] = DAYS_OR_RECEIPT.exec(label) ?? [];
  if (!found) return fallback;
  if (!count) return 0;
  return unit?.toLowerCase() === 'week' ? 7 * Number(count) : Number(count) || fallback;
}

export function paymentTermsFromOffsetDays(offset: number): Terms {
  const days = Math.max(0, Math.round(offset));
  const [paymentTerms = 'custom'] = [...PRESET_DAYS].find(([, preset]) => preset === days) ?? [];
  return { paymentTerms, customDueDays: days || 20, customDueUnit: 'days' };
}

/** A date as invoices print it in every locale: "Jan 5, 2026". */
export const formatInvoiceDateDisplay = clockFormat('en-US', { dateStyle: 'medium' });

/** The days that an invoice can take as its date. */
export const INVOICE_DATE_OPTIONS = [
  { value: 'date_created', label: 'Date created' },
  { value: 'date_sent', label: 'Date sent' },
] as const;
