/*
 * Narrows a list of employees by search text and selects, and derives the department and manager
 * options from such a list. Departments are trimmed both when offered and when compared, so a
 * chosen option finds its people despite stray spaces.
 */
import { matchesQuery } from '../kit/matches-query';
import { type Employee, employeeFullName } from './employee';

/**
 * 'all' switches a select off. A select added here counts in isFiltering by itself, but
 * filterEmployees needs a line for it.
 */
export const NO_FILTERS = { search: '', status: 'all', department: 'all', type: 'all', manager: 'all' };
export type EmployeeFilters = typeof NO_FILTERS;

export const isFiltering = ({ search, ...selects }: EmployeeFilters) =>
  search.trim() !== '' || Object.values(selects).some((value) => value !== 'all');

const departmentOf = ({ department }: Employee) => department.trim();
const byLabel = (a: { label: string }, b: { label: string }) => a.label.localeCompare(b.label);

export const departmentOptions = (employees: Employee[]) =>
  [...new Set(employees.map(departmentOf))]
    .filter(Boolean)
    .map((name) => ({ value: name, label: name }))
    .sort(byLabel);

export function managerOptions(employees: Employee[]) {
  const names = new Map<number, string>();
  for (const { manager_employee_id: id, manager_name: name } of employees) {
    // Comparing with null lets an id of 0 through. A repeated id overwrites the earlier name.
    if (id != null && name) names.set(id, name);
  }
  return [...names].map(([id, label]) => ({ value: String(id), label })).sort(byLabel);
}

export function filterEmployees(employees: Employee[], filters: EmployeeFilters) {
  // Compares exact text, which is why a manager id becomes a string and a missing one
  // 'unassigned'.
  const passes = (filter: string, value: string) => filter === 'all' || filter === value;
  return employees.filter((one) => {
    const texts = [employeeFullName(one), one.work_email, one.job_title, one.department, one.manager_name];
    return (
      passes(filters.status, one.status) &&
      passes(filters.department, departmentOf(one)) &&
      passes(filters.type, one.employment_type) &&
      passes(filters.manager, String(one.manager_employee_id ?? 'unassigned')) &&
      matchesQuery(filters.search, ...texts)
    );
  });
}
