/*
 * Decides which bills the list shows and what their rows hold. Bills pass a filter whose
 * conditions must all hold, then a sort by column, while a second hook derives the vendor filter's
 * choices from bills. The row hook closes over the caller's callbacks and returns columns, a menu
 * and a card layout. Menu and card share the helpers for the vendor's next step and for deleting,
 * so both offer the same for one bill. No state is kept here: changes go out through the callbacks
 * or the request components.
 */
import { SecondaryButton } from '../../kit/Button';
import { type Column, clampOf, sortByColumns } from '../../kit/list/columns';
import { columnFilterValues, matchesColumnFilter } from '../../kit/list/filters/column-filter';
import { type DateFilters, matchesDateFilters } from '../../kit/list/filters/date-range';
import { DeleteIcon } from '../../kit/list/ListCard';
import type { RowProps } from '../../kit/list/ListRow';
import type { SortState } from '../../kit/list/sort';
import { matchesQuery } from '../../kit/matches-query';
import { RowMenu, RowMenuItem } from '../../kit/pop-ups/RowMenu';
import { formatShortDate } from '../../lib/formats/dates';
import { formatMoneyExact } from '../../lib/formats/money';
import { describeApiError } from '../../lib/requests/api-error';
import type { RecordAction } from '../../records/record-action';
import type { PlatformBill } from '../../state/bill';
import { ownerDisplayLabel } from '../../state/sharing';
import { BillStatusPill } from '../BillStatusPill';
import { type BillScreenProps, hasWork, openBillLink, VendorName, WorkName } from '../bill-screen';
import { isApproved, isBeforeApproval } from '../bill-steps';
import { BillCardResendButton, ResendBillRequestMenuItem } from '../request/resend';

// 'use memo' makes the React compiler memoize these hooks, so that ticking one row does not sort and draw all rows.

export type BillFilters = { statuses: string[]; vendors: string[]; dates: DateFilters; search: string };

const isPending = ({ status }: PlatformBill) => status === 'Pending';
/**
 * A bill without a number goes by its supplier, so that the menu label and the delete icon still
 * name it.
 */
const nameOf = ({ number, supplierName }: PlatformBill) => number || supplierName;
const ownersOf = ({ ownerName, access }: PlatformBill) => ownerDisplayLabel(ownerName, access, '');
/**
 * The dash replaces only the drawn text of a pending bill. The Amount column's value stays the raw
 * amount.
 */
const amountOf = (bill: PlatformBill) => (isPending(bill) ? '—' : formatMoneyExact(bill.amount));

/** "Pay" takes scheduled bills too. */
const filteredAs = (bill: PlatformBill) => (isApproved(bill) ? 'Ready to Pay' : (bill.status ?? ''));

/**
 * An empty status list lets every status through. The status filter compares the label from
 * filteredAs, but the search gets the stored status: an approved bill stored as Scheduled passes
 * the filter Ready to Pay, and the search sees the word Scheduled.
 */
function matches(bill: PlatformBill, { statuses, vendors, dates, search }: BillFilters) {
  const { supplierName, number, relatedPo, workName, description, status } = bill;
  return (
    (statuses.length === 0 || statuses.includes(filteredAs(bill))) &&
    matchesColumnFilter(supplierName, vendors) &&
    matchesDateFilters(bill.dueDate, bill.issuedDate, dates) &&
    matchesQuery(search, supplierName, number, relatedPo, workName, description, status, ownersOf(bill))
  );
}

export function useShownBills(
  bills: PlatformBill[],
  filters: BillFilters,
  sort: SortState,
  columns: readonly Column<PlatformBill>[],
) {
  'use memo';
  // The filter returns a new array, so the caller's bills keep their order whatever the sort does
  // with its input.
  return sortByColumns(
    bills.filter((bill) => matches(bill, filters)),
    sort,
    columns,
  );
}

export function useVendorOptions(bills: PlatformBill[]) {
  'use memo';
  // The id is the name itself, because the chosen vendors are compared with supplierName. Two
  // suppliers of one name therefore cannot be filtered apart.
  return columnFilterValues(bills.map(({ supplierName }) => supplierName)).map((name) => ({ id: name, label: name }));
}

export type BillRowActions = BillScreenProps & {
  onSelect: (id: string) => void;
  onAction: (action: RecordAction) => void;
};

/** The columns, cards and actions of the bill rows. With `onCancel`, a request's menu offers to cancel it. */
export function useBillRows(actions: BillRowActions, onCancel?: (bill: PlatformBill) => void): RowProps<PlatformBill> {
  'use memo';
  const { asVendor, getToken, onToast, onSelect, onAction, onOpenCompany, onOpenWork } = actions;
  // Deletes nothing itself: the caller receives the action and carries it out.
  const remove = ({ id }: PlatformBill) => onAction({ type: 'delete_bill', id });

  /** What a vendor can do next with a row. */
  function vendorStep(bill: PlatformBill) {
    const { id, requestLink, requestExpired } = bill;
    if (!asVendor) return undefined;
    // This check comes before the pending one, so a bill that counts as before approval gets
    // Revise and never Continue.
    if (isBeforeApproval(bill)) return { label: 'Revise', take: () => onSelect(id) };
    // Continue needs a link that still works. A pending bill with a missing or expired link gets
    // no step, in the menu and on the card alike.
    if (!isPending(bill) || !requestLink || requestExpired) return undefined;
    // The click handler does not wait for the promise, so a failure has to be caught here. It
    // would otherwise go unhandled and the vendor would see nothing.
    const take = () => void openBillLink(requestLink).catch((failure) => onToast(describeApiError(failure), 'error'));
    return { label: 'Continue', take };
  }

  function menuEntries(bill: PlatformBill, close: () => void) {
    const entry = (label: string, take: () => void, danger = false) => (
      <RowMenuItem
        danger={danger}
        onClick={() => {
          // The menu is told to close before the action runs, so it does not depend on the action
          // succeeding.
          close();
          take();
        }}
      >
        {label}
      </RowMenuItem>
    );
    const step = vendorStep(bill);
    // Resending and cancelling belong to the side that asked for the bill, so a vendor sees
    // neither entry.
    const isOurRequest = isPending(bill) && !asVendor;
    return (
      <>
        {entry('Open', () => onSelect(bill.id))}
        {step && entry(step.label, step.take)}
        {isOurRequest && <ResendBillRequestMenuItem bill={bill} getToken={getToken} onToast={onToast} close={close} />}
        {isOurRequest && onCancel && entry('Cancel request', () => onCancel(bill), true)}
        {bill.canDelete && entry('Delete', () => remove(bill), true)}
      </>
    );
  }

  return {
    nameOf,
    onOpen: ({ id }) => onSelect(id),
    columns: [
      {
        key: 'vendor',
        label: 'Name',
        value: ({ supplierName }) => supplierName,
        cell: (bill) => <VendorName bill={bill} onOpen={onOpenCompany} className={clampOf(bill.supplierName)} />,
        hasLink: onOpenCompany !== undefined,
        width: 124,
      },
      {
        key: 'number',
        label: 'Bill #',
        value: ({ number }) => number,
        // A pending bill shows what was asked for beneath its number. The line is cut to one row,
        // and the title holds the full text.
        cell: (bill) => (
          <>
            <span className="line-clamp-2">{bill.number}</span>
            {isPending(bill) && (
              <span title={bill.description} className="block truncate text-ink-3 text-xs">
                {bill.description}
              </span>
            )}
          </>
        ),
        width: 80,
      },
      {
        key: 'work',
        label: 'Work',
        value: ({ workName }) => workName,
        cell: (bill) => <WorkName bill={bill} onOpen={onOpenWork} className={clampOf(bill.workName)} />,
        width: 116,
      },
      { key: 'amount', label: 'Amount', value: ({ amount }) => amount, cell: amountOf, align: 'right', width: 108 },
      {
        key: 'due',
        label: 'Due',
        // The value stays the stored date, while the cell draws a short form and keeps the stored
        // one as its title.
        value: ({ dueDate }) => dueDate,
        cell: ({ dueDate }) => <span title={dueDate}>{formatShortDate(dueDate)}</span>,
        width: 72,
      },
      { key: 'owner', label: 'Owner', value: ownersOf, cell: (bill) => ownersOf(bill) || '—', width: 76 },
      {
        key: 'status',
        label: 'Status',
        value: ({ status }) => status,
        cell: (bill) => <BillStatusPill bill={bill} />,
        width: 106,
      },
    ],
    actions: (bill) => (
      <RowMenu label={`More actions for ${nameOf(bill)}`}>{(close) => menuEntries(bill, close)}</RowMenu>
    ),
    card(bill) {
      const step = vendorStep(bill);
      const isOurRequest = isPending(bill) && !asVendor;
      // A pending bill's description wins over the due date. With an empty description and the due
      // date 2026-03-09 the card says "Due 2026-03-09"; with neither, the entry is falsy.
      const last = (isPending(bill) && bill.description) || (bill.dueDate && `Due ${bill.dueDate}`);
      return {
        title: bill.supplierName,
        amount: amountOf(bill),
        status: <BillStatusPill bill={bill} />,
        meta: [bill.number, hasWork(bill) && bill.workName, ownersOf(bill), last],
        actions: bill.canDelete && <DeleteIcon name={nameOf(bill)} onClick={() => remove(bill)} />,
        actionsBelow: (step || isOurRequest) && (
          <>
            {step && (
              <SecondaryButton size="sm" className="tap" onClick={step.take}>
                {step.label}
              </SecondaryButton>
            )}
            {isOurRequest && <BillCardResendButton bill={bill} getToken={getToken} onToast={onToast} />}
          </>
        ),
      };
    },
  };
}
