import {
  EMPLOYEE_STATUS_LABELS,
  EMPLOYMENT_TYPE_LABELS,
  type Employee,
  type EmployeeForm,
  employeeFullName,
} from './employee';
import type { EmployeeExtraction } from './employee-api';

export const emptyEmployeeForm = (start_date: string | null = null): EmployeeForm => ({
  first_name: '',
  last_name: '',
  work_email: '',
  job_title: '',
  department: '',
  manager_employee_id: null,
  employment_type: 'full_time',
  start_date,
  status: 'onboarding',
  work_state: '',
});

/** The editable fields of an employee or of a form, as they are saved. */
export const employeeBody = (given: Employee | EmployeeForm): EmployeeForm => ({
  first_name: given.first_name.trim(),
  last_name: given.last_name.trim(),
  work_email: (given.work_email ?? '').trim(),
  job_title: (given.job_title ?? '').trim(),
  department: (given.department ?? '').trim(),
  manager_employee_id: given.manager_employee_id ?? null,
  employment_type: given.employment_type || 'full_time',
  start_date: given.start_date || null,
  status: given.status || 'active',
  work_state: (given.work_state ?? '').trim().toUpperCase(),
});

type ManagerChoice = { id: number; name: string };

/** Everybody but the employee being edited, by name. */
export const managerChoices = (employees: Employee[], editedId?: number): ManagerChoice[] =>
  employees
    .filter(({ id }) => id !== editedId)
    .map((employee) => ({ id: employee.id, name: employeeFullName(employee) }))
    .sort((a, b) => a.name.localeCompare(b.name));

const TEXTS = ['first_name', 'last_name', 'work_email', 'job_title', 'department', 'start_date', 'work_state'] as const;

/** Puts what was read from a file into the form. Whatever the file does not say stays as it is. */
export function withExtraction(form: EmployeeForm, found: EmployeeExtraction, managers: ManagerChoice[]) {
  const next = { ...form };
  for (const field of TEXTS) if (found[field]) next[field] = found[field];
  const { employment_type: type, status } = found;
  if (type && EMPLOYMENT_TYPE_LABELS.has(type)) next.employment_type = type;
  if (status && EMPLOYEE_STATUS_LABELS.has(status)) next.status = status;
  const managerName = found.manager_name?.trim().toLowerCase();
  const manager = managerName && managers.find(({ name }) => name.toLowerCase() === managerName);
  if (manager) next.manager_employee_id = manager.id;
  return next;
}
