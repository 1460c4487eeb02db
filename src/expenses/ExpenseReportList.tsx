import type { ReactNode } from 'react';
import { IconButton } from '../kit/Button';
import { FilterChips } from '../kit/fields/choices';
import { Trash2Icon } from '../kit/icons';
import type { Column } from '../kit/list/columns';
import { ListFilterBar } from '../kit/list/filters/ListFilterBar';
import { List } from '../kit/list/List';
import { matchesQuery } from '../kit/matches-query';
import type { ShowNotice } from '../kit/pop-ups/Notice';
import { RowActions } from '../kit/pop-ups/RowActions';
import { EmptyState, FailedState, LoadingState } from '../kit/states';
import { formatDate, formatShortDate } from '../lib/formats/dates';
import { formatMoneyExact } from '../lib/formats/money';
import type { TokenGetter } from '../lib/requests/api';
import { BulkAccessBar } from '../records/sharing/BulkAccessBar';
import type { TeamMember, WorkspaceUser } from '../state/data';
import { ExpenseStatusPill } from './ExpenseStatusPill';
import { putExpenseReportAccess } from './expense-api';
import { type ExpenseReport, expenseStatusLabel, totalOf } from './expense-report';
import type { ExpenseFilters } from './use-expense-filters';
import type { ExpenseList } from './use-expense-list';

type ExpenseReportListProps = {
  list: ExpenseList;
  filters: ExpenseFilters;
  /** Without `getToken`, access can't be changed from the list. */
  getToken: TokenGetter | null;
  accessUser: WorkspaceUser;
  teamMembers: TeamMember[];
  /** The button that the empty list offers. */
  newButton: ReactNode;
  onSelect: (id: number) => void;
  onToast: ShowNotice;
};

type Row = { id: string; report: ExpenseReport };

const CHIPS = [
  { id: 'all', label: 'All' },
  { id: 'draft', label: 'Draft' },
  { id: 'review', label: 'Review' },
  { id: 'awaiting_approval', label: 'Awaiting' },
  { id: 'approved', label: 'Approved' },
  { id: 'paid', label: 'Paid' },
];

const amountOf = ({ report }: Row) => formatMoneyExact(totalOf(report));
const statusOf = ({ report }: Row) => <ExpenseStatusPill status={report.status} />;
const numberOf = ({ report }: Row) => report.number;

const COLUMNS: Column<Row>[] = [
  { key: 'report', label: 'Report', cell: numberOf, width: 120 },
  { key: 'claimant', label: 'Claimant', cell: ({ report }) => report.claimant_name, width: 140 },
  { key: 'amount', label: 'Amount', cell: amountOf, align: 'right', width: 100 },
  { key: 'status', label: 'Status', cell: statusOf, width: 136 },
  { key: 'created', label: 'Created', cell: ({ report }) => formatShortDate(report.created_at), width: 88 },
];

/** The expense reports, with search, status chips, a change of access for many, and deleting. */
export function ExpenseReportList(props: ExpenseReportListProps) {
  const { list, getToken, onSelect, onToast } = props;
  const { reports, deletingId, deleteExpenseReport } = list;
  const { search, setSearch, status, setStatus, selected, setSelected } = props.filters;
  const all = (reports.value ?? []).map((report): Row => ({ id: String(report.id), report }));

  if (all.length === 0) {
    if (reports.loading) return <LoadingState label="Loading expense reports…" />;
    return reports.error ? (
      <FailedState title="The expense reports could not be loaded" why={reports.error} onRetry={reports.reload} />
    ) : (
      <EmptyState
        title="No expense reports yet"
        detail="Upload receipts to create an expense report. We'll extract them, you confirm, and we write the Excel form."
        action={props.newButton}
      />
    );
  }

  const shown = all.filter(
    ({ report }) =>
      (status === 'all' || report.status === status) &&
      matchesQuery(search, report.number, report.claimant_name, expenseStatusLabel(report.status)),
  );
  const noun = all.length === 1 ? 'report' : 'reports';
  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-3">
      <ListFilterBar
        inline
        search={search}
        onSearch={setSearch}
        searchPlaceholder="Search report #, claimant…"
        searchLabel="Search expense reports"
        filtersActive={status !== 'all' || search.trim() !== ''}
        onClear={() => {
          setSearch('');
          setStatus('all');
        }}
        trailing={
          <span role="status">
            {shown.length < all.length ? `${shown.length} of ${all.length}` : `${all.length} ${noun}`}
          </span>
        }
      >
        <FilterChips options={CHIPS} value={status} onChange={setStatus} />
      </ListFilterBar>
      {getToken && (
        <BulkAccessBar
          selectedIds={all.map(({ id }) => id).filter((id) => selected.has(id))}
          onSelect={setSelected}
          noun="expense"
          user={props.accessUser}
          teamMembers={props.teamMembers}
          applyOne={(id, patch) => putExpenseReportAccess(Number(id), patch, getToken)}
          onResult={(summary, { updated, failed }) => {
            onToast(summary, failed.length > 0 ? 'error' : 'info');
            if (updated > 0) reports.reload();
          }}
        />
      )}
      {shown.length === 0 ? (
        <EmptyState title="No expense reports match" detail="Try a different search or clear the status filter." />
      ) : (
        <List
          label="Expense reports"
          rows={shown}
          columns={COLUMNS}
          nameOf={numberOf}
          onOpen={({ report }) => onSelect(report.id)}
          selected={selected}
          onSelect={getToken ? setSelected : undefined}
          actions={({ report }) => (
            <RowActions
              name={report.number}
              onOpen={() => onSelect(report.id)}
              actions={[
                report.can_delete && {
                  label: deletingId === report.id ? 'Deleting…' : 'Delete',
                  disabled: deletingId === report.id,
                  danger: true,
                  onClick: () => deleteExpenseReport(report),
                },
              ]}
            />
          )}
          card={(row) => ({
            title: numberOf(row),
            amount: amountOf(row),
            status: statusOf(row),
            meta: [row.report.claimant_name, formatDate(row.report.created_at)],
            actions: row.report.can_delete && (
              <IconButton
                name={`Delete ${numberOf(row)}`}
                disabled={deletingId === row.report.id}
                onClick={() => deleteExpenseReport(row.report)}
                className="-my-1 -mr-1.5 -ml-3 size-7"
              >
                <Trash2Icon size={14} />
              </IconButton>
            ),
          })}
        />
      )}
    </div>
  );
}
