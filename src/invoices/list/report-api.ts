import { presetForRange } from '../../kit/list/filters/date-range';
import { fetchAuthedBlob, saveBlobToDevice } from '../../lib/device/save-file';
import { localToday } from '../../lib/formats/now';
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiChange, ifThere } from '../../lib/requests/writes';
import type { Sparse } from '../../lib/sparse';
import { fullDayLabel } from '../../state/day-labels';
import type { InvoiceFilter, InvoiceFilters } from './invoice-filters';

const INVOICE_REPORT_COLUMNS = [
  { id: 'customer', label: 'Customer', defaultOn: true },
  { id: 'reference', label: 'Reference', defaultOn: true },
  { id: 'milestone', label: 'Milestone', defaultOn: true },
  { id: 'amount', label: 'Amount', defaultOn: true },
  { id: 'due', label: 'Due', defaultOn: true },
  { id: 'status', label: 'Status', defaultOn: true },
  { id: 'owner', label: 'Owner', defaultOn: false },
  { id: 'invoice_date', label: 'Invoice date', defaultOn: true },
] as const;
export type ReportColumn = (typeof INVOICE_REPORT_COLUMNS)[number]['id'];

export const SHOWN_COLUMNS = INVOICE_REPORT_COLUMNS.filter(({ defaultOn }) => defaultOn);
const columns = SHOWN_COLUMNS.map(({ id }) => id);

export type ReportFormat = 'pdf' | 'xlsx';

export type InvoiceReportFilters = {
  statuses: InvoiceFilter[];
  clients: string[];
  due_from?: string;
  due_to?: string;
  document_from?: string;
  document_to?: string;
  search?: string;
};

export type ReportSchedule = {
  enabled: boolean;
  interval_days: number;
  format: ReportFormat;
  filters: InvoiceReportFilters;
  columns: ReportColumn[];
};

function filtersToApi({ statuses, clients, dates, search }: InvoiceFilters): InvoiceReportFilters {
  // No invoice is dated later, and a server that counts days in UTC can have this evening's under tomorrow.
  const lastDay = dates.document.to === localToday() ? '' : dates.document.to;
  return {
    statuses,
    clients,
    due_from: dates.due.from || undefined,
    due_to: dates.due.to || undefined,
    document_from: dates.document.from || undefined,
    document_to: lastDay || undefined,
    search: search.trim() || undefined,
  };
}

/** Has the server make the report, and saves it on the device. Resolves to null when saving was cancelled. */
export async function downloadStatusReport(format: ReportFormat, filters: InvoiceFilters, getToken: TokenGetter) {
  const file = await fetchAuthedBlob('/invoices/status-report/generate', getToken, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Accept: '*/*' },
    body: JSON.stringify({ format, filters: filtersToApi(filters), columns, keep_for_review: false }),
  });
  return saveBlobToDevice(file, `invoice-status-${new Date().toISOString().slice(0, 10)}.${format}`);
}

const SCHEDULE = '/invoices/status-report/schedule';

const DEFAULT_INTERVAL = 30;
/** The server takes a whole number of days from 1 to 365. */
export const intervalOf = (days?: number | null) => Math.min(365, Math.max(1, Math.round(days || DEFAULT_INTERVAL)));

/** While nothing is scheduled, the automatic report is off. */
export const NO_SCHEDULE: ReportSchedule = {
  enabled: false,
  interval_days: DEFAULT_INTERVAL,
  format: 'xlsx',
  filters: { statuses: [], clients: [] },
  columns,
};

/** The filters as later reports need them. "Last month" goes on too, or no new invoice would ever be in the report. */
export function scheduledFilters(filters: InvoiceFilters): InvoiceReportFilters {
  const goesOn = presetForRange(filters.dates.document) !== null;
  return { ...filtersToApi(filters), ...(goesOn && { document_to: undefined }) };
}

function daysBetween(from?: string, to?: string) {
  if (from && to) return `from ${fullDayLabel(from)} to ${fullDayLabel(to)}`;
  if (from) return `from ${fullDayLabel(from)} on`;
  return to ? `to ${fullDayLabel(to)}` : '';
}

/** Says of which days the invoices are that a scheduled report counts. */
export function countedInvoices({ due_from, due_to, document_from, document_to }: InvoiceReportFilters) {
  const due = daysBetween(due_from, due_to);
  const days = [daysBetween(document_from, document_to), due && `due ${due}`].filter(Boolean);
  return days.length > 0 ? `Counts invoices ${days.join(', ')}.` : '';
}

const readSchedule = (getToken: TokenGetter) =>
  ifThere(apiGet<Sparse<ReportSchedule, keyof ReportSchedule> | null | undefined>(SCHEDULE, getToken));

export async function getReportSchedule(getToken: TokenGetter): Promise<ReportSchedule> {
  const stored = await readSchedule(getToken);
  return {
    enabled: Boolean(stored?.enabled),
    interval_days: intervalOf(stored?.interval_days),
    format: stored?.format ?? NO_SCHEDULE.format,
    filters: stored?.filters ?? NO_SCHEDULE.filters,
    columns: stored?.columns ?? NO_SCHEDULE.columns,
  };
}

export async function saveReportSchedule(schedule: ReportSchedule, getToken: TokenGetter) {
  await apiChange('PUT', SCHEDULE, schedule, getToken, { read: () => readSchedule(getToken) });
  return schedule;
}
