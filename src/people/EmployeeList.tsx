/*
 * Shows the employees as a list, with a search box and four dropdown filters above it. It holds no
 * state of its own: `filters` comes from the parent, each change goes back through `onFilters`,
 * and the next render derives the visible rows from `employees` again. Those rows feed both the
 * columns and the cards, and opening, editing and deleting are likewise only reported to the
 * parent. When nothing matches, a hint takes the place of the list while the filter bar stays, so
 * the filters can still be cleared.
 */
import { DeleteButton, SecondaryButton } from '../kit/Button';
import { AppSelect, type SelectOption } from '../kit/fields/AppSelect';
import type { Column } from '../kit/list/columns';
import { ListFilterBar } from '../kit/list/filters/ListFilterBar';
import { List } from '../kit/list/List';
import { RowActions } from '../kit/pop-ups/RowActions';
import { EmptyState } from '../kit/states';
import { formatShortDate } from '../lib/formats/dates';
import { pluralize } from '../lib/formats/plural';
import { EmployeeInitials, EmployeeStatusPill } from './EmployeeMarks';
import {
  EMPLOYEE_STATUSES,
  EMPLOYMENT_TYPE_LABELS,
  EMPLOYMENT_TYPES,
  type Employee,
  employeeFullName,
} from './employee';
import {
  departmentOptions,
  type EmployeeFilters,
  filterEmployees,
  isFiltering,
  managerOptions,
  NO_FILTERS,
} from './employee-filters';

/**
 * `id` is the employee's number turned into a string for the list; callbacks take the number
 * itself from `employee`.
 */
type Row = { id: string; name: string; employee: Employee };

/**
 * Stands outside the component because no column depends on its props. The text fallbacks use
 * `||`, so an empty string gives the dash or “No email” just as null does.
 */
const COLUMNS: Column<Row>[] = [
  {
    key: 'name',
    label: 'Employee',
    width: 172,
    cell: ({ name, employee }) => (
      <span className="flex items-center gap-2.5">
        <EmployeeInitials employee={employee} />
        <span className="min-w-0">
          <span className="block truncate">{name}</span>
          <span className="block truncate font-normal text-ink-3 text-xs">{employee.work_email || 'No email'}</span>
        </span>
      </span>
    ),
  },
  { key: 'title', label: 'Job title', width: 104, value: ({ employee }) => employee.job_title || '—' },
  { key: 'department', label: 'Department', width: 104, value: ({ employee }) => employee.department || '—' },
  { key: 'manager', label: 'Manager', width: 96, value: ({ employee }) => employee.manager_name || 'Unassigned' },
  {
    key: 'type',
    label: 'Type',
    width: 80,
    // A type that has no label is shown as its raw value, not as a blank cell.
    value: ({ employee: { employment_type: type } }) => EMPLOYMENT_TYPE_LABELS.get(type) ?? type,
  },
  {
    key: 'status',
    label: 'Status',
    width: 84,
    cell: ({ employee }) => <EmployeeStatusPill status={employee.status} />,
  },
  { key: 'start', label: 'Start date', width: 84, value: ({ employee }) => formatShortDate(employee.start_date) },
];

type EmployeeListProps = {
  employees: Employee[];
  filters: EmployeeFilters;
  /**
   * Receives the complete set of filters, not just the one that changed.
   */
  onFilters: (filters: EmployeeFilters) => void;
  /**
   * When false, the row menu loses Edit and Delete, and the cards lose their buttons below.
   */
  canManage: boolean;
  onOpen: (id: number) => void;
  onEdit: (employee: Employee) => void;
  onDelete: (employee: Employee) => void;
};

export function EmployeeList({
  employees,
  filters,
  onFilters,
  canManage,
  onOpen,
  onEdit,
  onDelete,
}: EmployeeListProps) {
  // The full name is worked out once here, because the name cell, the row menu and the card title
  // all need it.
  const rows = filterEmployees(employees, filters).map((employee) => ({
    id: String(employee.id),
    name: employeeFullName(employee),
    employee,
  }));
  // Counted before filtering, so 3 matches among 12 read “3 of 12 employees”. When both numbers
  // agree, the bar gives the plain total, even with a filter set.
  const total = employees.length;
  // Builds one dropdown, with `all` as its first choice. A pick is merged over a copy of the other
  // filters: with the department on Kitchen, choosing a manager keeps Kitchen. The department and
  // manager choices are drawn from `employees`, not from `rows`, so that narrowing the list does
  // not remove the options needed to switch to another one.
  const select = (filter: keyof EmployeeFilters, name: string, all: string, options: SelectOption[]) => (
    <AppSelect
      size="sm"
      aria-label={name}
      value={filters[filter]}
      options={[{ value: 'all', label: all }, ...options]}
      onChange={(value) => onFilters({ ...filters, [filter]: value })}
    />
  );
  return (
    <>
      <ListFilterBar
        inline
        search={filters.search}
        onSearch={(search) => onFilters({ ...filters, search })}
        searchLabel="Search people"
        searchPlaceholder="Search name, email, role, or department"
        filtersActive={isFiltering(filters)}
        onClear={() => onFilters(NO_FILTERS)}
        resultLabel={rows.length === total ? pluralize(total, 'employee') : `${rows.length} of ${total} employees`}
      >
        {select('status', 'Filter by status', 'All statuses', EMPLOYEE_STATUSES)}
        {select('department', 'Filter by department', 'All departments', departmentOptions(employees))}
        {select('type', 'Filter by employment type', 'All types', EMPLOYMENT_TYPES)}
        {select('manager', 'Filter by manager', 'All managers', [
          { value: 'unassigned', label: 'Unassigned' },
          ...managerOptions(employees),
        ])}
      </ListFilterBar>
      {rows.length === 0 ? (
        <EmptyState title="No employees match" detail="Try a different search or clear the filters." />
      ) : (
        <List
          label="Employees"
          rows={rows}
          columns={COLUMNS}
          nameOf={({ name }) => name}
          onOpen={({ employee }) => onOpen(employee.id)}
          actions={({ name, employee }) => (
            <RowActions
              name={name}
              onOpen={() => onOpen(employee.id)}
              actions={[
                canManage && { label: 'Edit', onClick: () => onEdit(employee) },
                canManage && { label: 'Delete', danger: true, onClick: () => onDelete(employee) },
              ]}
            />
          )}
          card={({ name, employee }) => ({
            title: name,
            status: <EmployeeStatusPill status={employee.status} />,
            meta: [
              employee.job_title || 'No title',
              employee.department,
              employee.work_email || 'No email',
              employee.manager_name || 'Unassigned',
              employee.start_date && formatShortDate(employee.start_date),
            ],
            actionsBelow: canManage && (
              <>
                <SecondaryButton size="sm" className="tap" onClick={() => onEdit(employee)}>
                  Edit
                </SecondaryButton>
                <DeleteButton size="sm" className="tap" onClick={() => onDelete(employee)} />
              </>
            ),
          })}
        />
      )}
    </>
  );
}
