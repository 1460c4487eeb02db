/*
 * Decides which invoices the list shows and in what order. A row has to pass the status, client,
 * date and search filters together, and a filter with nothing chosen lets every row through. The
 * status filters are coarser than the statuses of an invoice, and one table maps between the two.
 * Sorting is left to the columns, except for a list of drafts alone.
 */
import { type Column, sortByColumns } from '../../kit/list/columns';
import { matchesColumnFilter } from '../../kit/list/filters/column-filter';
import { type DateFilters, hasDateFilters, matchesDateFilters } from '../../kit/list/filters/date-range';
import type { SortState } from '../../kit/list/sort';
import { matchesQuery } from '../../kit/matches-query';
import type { InvoiceStatus, PlatformInvoice } from '../../state/invoice';
import { ownerDisplayLabel } from '../../state/sharing';

export const INVOICE_STATUS_FILTERS = ['Draft', 'Rejected', 'Approved', 'Sent', 'Processing', 'Paid', 'Void'] as const;
export type InvoiceFilter = (typeof INVOICE_STATUS_FILTERS)[number];

export type InvoiceFilters = { statuses: InvoiceFilter[]; clients: string[]; dates: DateFilters; search: string };

/**
 * An invoice without a status matches none of the given ones.
 */
const isAnyOf =
  (...statuses: InvoiceStatus[]) =>
  ({ status }: PlatformInvoice) =>
    status !== undefined && statuses.includes(status);
const isSent = isAnyOf('Sent', 'Partially Paid');

const ADMITS: Record<InvoiceFilter, (invoice: PlatformInvoice) => boolean> = {
  Draft: isAnyOf('Draft', 'Scheduled', 'In review', 'Changes requested'),
  Rejected: isAnyOf('Rejected'),
  Approved: isAnyOf('Approved'),
  Sent: (invoice) => isSent(invoice) && !invoice.paymentProcessing,
  // Looks at the payment flag first, so an invoice marked Sent moves here from the Sent filter
  // while its payment is under way. Once it is Paid, the flag no longer counts.
  Processing: ({ status, paymentProcessing }) => Boolean(paymentProcessing) && status !== 'Paid',
  Paid: isAnyOf('Paid'),
  Void: isAnyOf('Void', 'Closed'),
};

export const ownersOf = ({ owner, access }: PlatformInvoice) => ownerDisplayLabel(owner, access, '');
export const milestoneOf = ({ milestoneName, workName }: PlatformInvoice) => milestoneName || workName;

/**
 * Trims the search just as filterInvoices does, so that spaces alone don't count as narrowing the
 * list.
 */
export const isNarrowed = ({ statuses, clients, dates, search }: InvoiceFilters) =>
  statuses.length > 0 || clients.length > 0 || hasDateFilters(dates) || search.trim() !== '';

export function filterInvoices(invoices: readonly PlatformInvoice[], filters: InvoiceFilters) {
  const { statuses, clients, dates, search } = filters;
  const isSearching = search.trim() !== '';
  return invoices.filter(
    (row) =>
      (statuses.length === 0 || statuses.some((status) => ADMITS[status](row))) &&
      matchesColumnFilter(row.companyName, clients) &&
      matchesDateFilters(row.dueDate, row.sentDate, dates) &&
      (!isSearching ||
        matchesQuery(search, row.companyName, row.number, row.milestoneName, row.workName, row.status, ownersOf(row))),
  );
}

/**
 * Stands in for a missing position, so that such a draft comes after the placed ones of its
 * schedule.
 */
const LAST_POSITION = 9999;

/**
 * Each comparison counts only if the one before it gives 0. A missing schedule id is taken as 0
 * and so goes before schedule 4, while a missing position goes last.
 */
const inBillingOrder = (a: PlatformInvoice, b: PlatformInvoice) =>
  a.workId.localeCompare(b.workId) ||
  (a.billingScheduleId ?? 0) - (b.billingScheduleId ?? 0) ||
  (a.billingEventPosition ?? LAST_POSITION) - (b.billingEventPosition ?? LAST_POSITION);

/** Drafts seldom have a due date, so a list of drafts alone stands in the order in which they will be billed. */
export function sortInvoices(
  invoices: readonly PlatformInvoice[],
  sort: SortState,
  statuses: InvoiceFilter[],
  columns: readonly Column<PlatformInvoice>[],
) {
  // Sorts a copy, since sort() would reorder the caller's array. The direction of the sort is
  // ignored here.
  if (sort.key === 'due' && statuses.length === 1 && statuses[0] === 'Draft') return [...invoices].sort(inBillingOrder);
  return sortByColumns(invoices, sort, columns);
}
