/*
 * Prepares the invoice list for drawing: which rows are shown, which clients can be picked, and
 * how a row looks as table cells or as a card. The invoices are filtered first and then sorted by
 * the columns' plain values, while the cells and cards draw the formatted ones. What a row lets a
 * person do depends on the callbacks passed in, and a missing callback takes its link or action
 * away.
 */
import { type Column, clampOf } from '../../kit/list/columns';
import { columnFilterValues } from '../../kit/list/filters/column-filter';
import { DeleteIcon } from '../../kit/list/ListCard';
import type { RowProps } from '../../kit/list/ListRow';
import type { SortState } from '../../kit/list/sort';
import { RowActions } from '../../kit/pop-ups/RowActions';
import { formatShortDate } from '../../lib/formats/dates';
import { InvoiceAmount } from '../../records/InvoiceAmount';
import { LinkedRecordName } from '../../records/LinkedRecordName';
import { formatInvoiceMoney } from '../../state/currencies';
import type { PlatformInvoice } from '../../state/invoice';
import { leftToPay } from '../../state/left-to-pay';
import { InvoiceStatusPill } from '../InvoiceStatusPill';
import { filterInvoices, type InvoiceFilters, milestoneOf, ownersOf, sortInvoices } from './invoice-filters';

// 'use memo' makes the React compiler memoize these hooks, so that ticking one row does not sort and draw all rows.

export function useShownInvoices(
  invoices: PlatformInvoice[],
  filters: InvoiceFilters,
  sort: SortState,
  columns: readonly Column<PlatformInvoice>[],
) {
  'use memo';
  // The chosen statuses are passed on to the sorting too, because a list narrowed to drafts has an
  // order of its own.
  return sortInvoices(filterInvoices(invoices, filters), sort, filters.statuses, columns);
}

export function useClientOptions(invoices: PlatformInvoice[]) {
  'use memo';
  // The name serves as the id as well, because the client filter is matched against the company
  // name and not the company's id.
  return columnFilterValues(invoices.map(({ companyName }) => companyName)).map((name) => ({ id: name, label: name }));
}

/**
 * Only onSelect is required. Without onDelete no row can be deleted, whatever canManage says, and
 * without the other two the names are shown with nothing to open.
 */
export type InvoiceRowActions = {
  canManage: boolean;
  onSelect: (id: string) => void;
  onDelete?: (id: string) => void;
  onOpenCompany?: (id: string) => void;
  onOpenWork?: (id: string) => void;
};

/**
 * An invoice that has no number yet goes by its customer, so that its actions still have a name.
 */
const nameOf = ({ number, companyName }: PlatformInvoice) => number || companyName;
/**
 * The dash stands for "no value" in a table cell. On a card it would be noise, so this gives false
 * instead.
 */
const unlessDash = (text?: string) => text !== '—' && text;

/**
 * Both the width of the customer column and the measure for clamping names in linkTo, so the two
 * stay in step.
 */
const NAME_WIDTH = 124;

/**
 * An empty id leaves onOpen undefined, as there is no record to go to.
 */
const linkTo = (label: string, id: string, onOpen?: (id: string) => void) => (
  <LinkedRecordName
    label={label}
    onOpen={id && onOpen ? () => onOpen(id) : undefined}
    className={clampOf(label, NAME_WIDTH)}
  />
);

/** The columns, cards and actions of the invoice rows. */
export function useInvoiceRows(actions: InvoiceRowActions): RowProps<PlatformInvoice> {
  'use memo';
  const { canManage, onSelect, onDelete, onOpenCompany, onOpenWork } = actions;
  // Gives the delete handler, or undefined where deleting isn't offered. A Void or Closed invoice
  // can be deleted even without canDelete, but a Paid one needs it. Row and card both ask here, so
  // they offer the same.
  const deleterOf = ({ id, canDelete, status }: PlatformInvoice) =>
    canManage && onDelete && (canDelete || status === 'Void' || status === 'Closed') ? () => onDelete(id) : undefined;
  return {
    nameOf,
    onOpen: ({ id }) => onSelect(id),
    columns: [
      {
        key: 'customer',
        label: 'Customer',
        value: ({ companyName }) => companyName,
        cell: ({ companyName, companyId }) => linkTo(companyName, companyId, onOpenCompany),
        hasLink: true,
        width: NAME_WIDTH,
      },
      { key: 'reference', label: 'Reference', value: ({ number }) => number, width: 80 },
      {
        key: 'milestone',
        label: 'Milestone name',
        value: milestoneOf,
        // Opens the work even when the label is the milestone's own name.
        cell: (invoice) => linkTo(milestoneOf(invoice), invoice.workId, onOpenWork),
        width: 136,
      },
      {
        key: 'amount',
        label: 'Amount',
        value: ({ amount }) => amount,
        cell: (invoice) => <InvoiceAmount invoice={invoice} />,
        align: 'right',
        width: 108,
      },
      {
        key: 'due',
        label: 'Due',
        // sortInvoices looks for the key "due" by name, so renaming it here alone would lose the
        // billing order of drafts. Sorting uses the full date, not the shortened one in the cell.
        value: ({ dueDate }) => dueDate,
        cell: ({ dueDate }) => <span title={dueDate}>{formatShortDate(dueDate)}</span>,
        width: 72,
      },
      { key: 'owner', label: 'Owner', value: ownersOf, cell: (row) => ownersOf(row) || '—', width: 76 },
      {
        key: 'status',
        label: 'Status',
        value: ({ status }) => status,
        cell: (invoice) => <InvoiceStatusPill inv={invoice} />,
        width: 86,
      },
    ],
    actions(invoice) {
      const remove = deleterOf(invoice);
      return (
        <RowActions
          name={nameOf(invoice)}
          onOpen={() => onSelect(invoice.id)}
          actions={[remove && { label: 'Delete', onClick: remove, danger: true }]}
        />
      );
    },
    // Holds the same invoice as the columns, but puts what is left to pay and the last activity
    // into its meta line.
    card(invoice) {
      const { companyName, amount, currency, number, milestoneName, dueDate, lastActivity } = invoice;
      const remove = deleterOf(invoice);
      return {
        title: companyName,
        amount: formatInvoiceMoney(amount, currency),
        status: <InvoiceStatusPill inv={invoice} />,
        meta: [
          leftToPay(invoice),
          number,
          unlessDash(milestoneName),
          unlessDash(ownersOf(invoice)),
          dueDate && `Due ${dueDate}`,
          lastActivity,
        ],
        actions: remove && <DeleteIcon name={nameOf(invoice)} onClick={remove} />,
      };
    },
  };
}
