/*
 * Lists the expense reports that belong to one employee, with approval and reimbursement shown as
 * separate columns. Reports are loaded with the token alone, matched to the employee here by name
 * or work email, and turned into rows that keep the original report for the cells. Both states are
 * read from the same status field of the report. Opening a report and submitting a new one are
 * left to the parent through optional callbacks, and without them the controls are not shown.
 */
import { useAuth } from '../../auth/AuthProvider';
import type { MeRecord } from '../../auth/me';
import { listExpenseReports } from '../../expenses/expense-api';
import { type ExpenseReport, expenseStatusLabel, expenseStatusTone, totalOf } from '../../expenses/expense-report';
import { LinkButton } from '../../kit/Button';
import type { Column } from '../../kit/list/columns';
import { List } from '../../kit/list/List';
import { type PillTone, StatusPill } from '../../kit/StatusPill';
import { EmptyState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { formatMoneyExact } from '../../lib/formats/money';
import { type Employee, employeeFullName, formatDayLabel } from '../employee';
import { TabHeading, type TabProps, TabRows } from './tab-parts';

/**
 * Makes comparisons ignore case and outer spaces. Null and undefined become an empty string, which
 * callers must treat as "unknown" rather than as a value to match.
 */
const plain = (text?: string | null) => (text ?? '').trim().toLowerCase();

/** An expense report belongs to whoever submits it, so a colleague's page is no place to start one. */
const isOwnPage = (employee: Employee, user?: MeRecord['user']) =>
  plain(employee.work_email)
    ? plain(employee.work_email) === plain(user?.email)
    : plain(employeeFullName(employee)) === plain(user?.display_name);

/**
 * Title, claimant and amount are ready for display; the report stays attached because dates, pills
 * and the open action need its raw fields.
 */
type Row = { id: string; title: string; claimant: string; amount: string; report: ExpenseReport };

/** A report names its claimant only as text, which is either the person's name or their address. */
function rowsOf(reports: ExpenseReport[], employee: Employee): Row[] {
  const name = employeeFullName(employee);
  // The filter removes blanks. Without it, an employee with no work email would put an empty
  // string in the list and be given the reports whose claimant is blank. With the name "Jane Doe"
  // and no email the list is ["jane doe"], which also matches " JANE DOE ".
  const known = [name, employee.work_email].map(plain).filter(Boolean);
  return reports
    .filter(({ claimant_name }) => known.includes(plain(claimant_name)))
    .map((report) => ({
      id: String(report.id),
      title: `Expense ${report.number}`,
      claimant: report.claimant_name || name,
      amount: `${formatMoneyExact(totalOf(report))} USD`,
      report,
    }));
}

function approvalLabel({ status }: ExpenseReport) {
  // Three stages of waiting share one word here, but the pill takes its tone from the raw status,
  // so the tones are not merged by this line.
  if (['awaiting_approval', 'submitted', 'in_review'].includes(status)) return 'Pending';
  return status === 'draft' ? 'Draft' : expenseStatusLabel(status);
}
const approvalPill = (report: ExpenseReport) => (
  <StatusPill tone={expenseStatusTone(report.status)}>{approvalLabel(report)}</StatusPill>
);

/**
 * Only statuses from approval onwards are listed. An approved report is thus settled in the
 * approval column but still a warning in this one, since the money has not been paid.
 */
const REIMBURSEMENTS = new Map<string, [string, PillTone]>([
  ['paid', ['Paid', 'success']],
  ['paying', ['Paying', 'success']],
  ['approved', ['Approved · unpaid', 'warning']],
]);
/**
 * Any other status, such as a draft or a submitted report, counts as not scheduled. Table and card
 * both read this pair, label first and tone second, so they show the same text.
 */
const reimbursementOf = ({ status }: ExpenseReport) =>
  REIMBURSEMENTS.get(status) ?? (['Not scheduled', 'neutral'] as const);

/**
 * Kept outside the component because these columns depend on the row alone. The open column needs
 * a callback and is added during rendering.
 */
const COLUMNS: Column<Row>[] = [
  {
    key: 'expense',
    label: 'Expense',
    width: 160,
    cell: ({ title, report }) => (
      <>
        {title}
        <span className="block font-normal text-ink-3 text-xs">{report.number} · Report</span>
      </>
    ),
  },
  { key: 'employee', label: 'Employee', value: ({ claimant }) => claimant },
  { key: 'date', label: 'Date', value: ({ report }) => formatDayLabel(report.created_at) },
  { key: 'amount', label: 'Amount', align: 'right', value: ({ amount }) => amount },
  { key: 'approval', label: 'Approval', cell: ({ report }) => approvalPill(report) },
  {
    key: 'reimbursement',
    label: 'Reimbursement',
    width: 140,
    cell({ report }) {
      const [label, tone] = reimbursementOf(report);
      return <StatusPill tone={tone}>{label}</StatusPill>;
    },
  },
  { key: 'approver', label: 'Approver', width: 150, value: () => 'Pending assignment' },
];

type ExpensesProps = TabProps & { onOpenExpense?: (reportId: number) => void; onSubmitExpense?: () => void };

export function EmployeeExpensesTab({ employee, getToken, onOpenExpense, onSubmitExpense }: ExpensesProps) {
  const { me } = useAuth();
  // Matching happens inside the loader, so a person without matching reports gives an empty result
  // and the empty state is shown. The whole employee is a dependency, not just the id, because a
  // changed name or work email changes which reports match.
  const reports = useLoad(async () => rowsOf(await listExpenseReports(getToken), employee), [employee, getToken]);
  // Undefined when the parent gives no callback. The open column and the row action of the list
  // both follow from this one value, so they appear or vanish together.
  const open = onOpenExpense && (({ report }: Row) => onOpenExpense(report.id));
  const openColumn: Column<Row> | undefined = open && {
    key: 'open',
    label: 'Open',
    width: 84,
    align: 'right',
    cell: (row) => <LinkButton onClick={() => open(row)}>Open →</LinkButton>,
  };
  // The submit link needs the callback and the viewer's own page. If the employee has a work
  // email, it alone decides, and an equal name does not help; names are compared only when the
  // email is blank. The callback is wrapped so that it gets no click event as an argument.
  return (
    <>
      <TabHeading
        title="Employee expenses"
        detail="Shared Finance records · approval and reimbursement are separate states"
      >
        {onSubmitExpense && isOwnPage(employee, me?.user) && (
          <LinkButton className="tap text-sm" onClick={() => onSubmitExpense()}>
            Submit expense
          </LinkButton>
        )}
      </TabHeading>
      <TabRows
        load={reports}
        loadingLabel="Loading expenses…"
        empty={<EmptyState title="No expenses" detail="Expense reports matched to this person will show up here." />}
      >
        {(rows) => (
          <List
            label="Employee expenses"
            rows={rows}
            columns={openColumn ? [...COLUMNS, openColumn] : COLUMNS}
            nameOf={({ title }) => title}
            onOpen={open}
            card={({ title, amount, report }) => ({
              title,
              status: approvalPill(report),
              meta: [amount, formatDayLabel(report.created_at), reimbursementOf(report)[0]],
            })}
          />
        )}
      </TabRows>
    </>
  );
}
