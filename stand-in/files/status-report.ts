/*
 * Turns invoice records into a status report, as a spreadsheet or a PDF, and decides which
 * invoices belong in one. The filter and both formats share the same helpers for status, date and
 * milestone, so a search matches the words that the report prints. The report writes its rows as
 * given, without filtering or sorting, so a caller applies isInReport first.
 */
import type { Context } from 'hono';
import type { InvoiceRecord, InvoiceRecordStatus } from '../../src/invoices/invoice-record.ts';
import type { InvoiceReportFilters } from '../../src/invoices/list/report-api.ts';
import { formatInvoiceMoney } from '../../src/state/currencies.ts';
import { pdf, sendBytes } from './make-pdf.ts';
import { XLSX, xlsx } from './make-xlsx.ts';

/**
 * Several states share a label, and a state that is not listed here shows as "Draft".
 */
const STATUSES: Partial<Record<InvoiceRecordStatus, string>> = {
  rejected: 'Rejected',
  approved: 'Approved',
  issued: 'Approved',
  sent: 'Sent',
  partially_paid: 'Sent',
  paid: 'Paid',
  voided: 'Void',
};

function statusOf({ status, stripe_payment_processing }: InvoiceRecord) {
  // A payment under way hides any other state until the invoice is paid.
  return stripe_payment_processing && status !== 'paid' ? 'Processing' : (STATUSES[status] ?? 'Draft');
}
/** The local day, as the list shows it: "sv" writes dates as YYYY-MM-DD. */
const dateOf = ({ issued_at, created_at }: InvoiceRecord) => new Date(issued_at ?? created_at).toLocaleDateString('sv');
const milestoneOf = (row: InvoiceRecord) =>
  row.billing_event_label || row.lines?.[0]?.description || row.work_name || '';

/**
 * Both ends count as inside, and days compare as YYYY-MM-DD strings. From "2025-03-01" with no
 * end, "2025-03-01" passes and "2025-02-28" does not. An invoice without a day passes only when
 * neither end is set.
 */
const isWithin = (day: string | null, from = '', to = '') =>
  (!from && !to) || (day !== null && day >= from && (!to || day <= to));

export function isInReport(row: InvoiceRecord, filters: Partial<InvoiceReportFilters>) {
  const { statuses = [], clients = [], search = '' } = filters;
  const texts = [row.company_name, row.number, milestoneOf(row), row.work_name, statusOf(row), row.owner_name];
  return (
    (statuses.length === 0 || statuses.some((status) => status === statusOf(row))) &&
    (clients.length === 0 || clients.includes(row.company_name ?? '')) &&
    isWithin(row.due_date, filters.due_from, filters.due_to) &&
    isWithin(dateOf(row), filters.document_from, filters.document_to) &&
    texts.some((text) => text?.toLowerCase().includes(search.toLowerCase()))
  );
}

/** Responds with the status report of these invoices. */
export function statusReportFile(c: Context, format: string, rows: InvoiceRecord[]) {
  // Any other format falls through to the PDF.
  if (format === 'xlsx') {
    const head = ['Customer', 'Reference', 'Milestone', 'Amount', 'Due', 'Status', 'Invoice date'];
    const cells = rows.map((row) => [
      row.company_name ?? '',
      row.number ?? '',
      milestoneOf(row),
      row.total,
      row.due_date ?? '',
      statusOf(row),
      dateOf(row),
    ]);
    return sendBytes(c, xlsx([head, ...cells]), XLSX);
  }
  // Seven columns do not fit the page, so each invoice takes two lines.
  const lines = rows.flatMap((row) => [
    `## ${row.company_name} · ${milestoneOf(row)}`,
    [
      `${row.number ?? '—'} · ${dateOf(row)}`,
      formatInvoiceMoney(row.total, row.currency),
      `Due ${row.due_date ?? '—'}`,
      statusOf(row),
    ].join('\t'),
  ]);
  // The empty string leaves a blank line under the title, and the tabs in the lines make table
  // rows.
  return pdf(c, ['# Invoice status report', '', ...lines]);
}
