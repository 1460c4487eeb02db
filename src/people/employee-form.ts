import { type FilledIn, fillIn, namesAnother, takeOut } from '../lib/filled-in';
import { matchParty } from '../lib/parties';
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
  work_email: given.work_email.trim(),
  job_title: given.job_title.trim(),
  department: given.department.trim(),
  manager_employee_id: given.manager_employee_id ?? null,
  employment_type: given.employment_type || 'full_time',
  start_date: given.start_date || null,
  status: given.status || 'active',
  work_state: given.work_state.trim().toUpperCase(),
});

type ManagerChoice = { id: number; name: string };

/** Everybody but the employee being edited, by name. */
export const managerChoices = (employees: Employee[], editedId?: number): ManagerChoice[] =>
  employees
    .filter(({ id }) => id !== editedId)
    .map((employee) => ({ id: employee.id, name: employeeFullName(employee) }))
    .sort((a, b) => a.name.localeCompare(b.name));

const TEXTS = ['first_name', 'last_name', 'work_email', 'job_title', 'department', 'start_date', 'work_state'] as const;

/** The form, and what the files of one person have filled in. */
export type FilledForm = { form: EmployeeForm; filledIn?: FilledIn<EmployeeForm> };

const nameOf = ({ first_name = '', last_name = '' }: Partial<EmployeeForm>) => `${first_name} ${last_name}`;

/**
 * Puts what was read from a file into the form. Whatever the file does not say stays as it is, but what an earlier file
 * has filled in for another person is taken out first.
 */
export function withExtraction(
  { form, filledIn: earlier }: FilledForm,
  found: EmployeeExtraction,
  managers: ManagerChoice[],
): FilledForm {
  const read: Partial<EmployeeForm> = {};
  for (const field of TEXTS) if (found[field]) read[field] = found[field];
  const { employment_type: type, status } = found;
  if (type && EMPLOYMENT_TYPE_LABELS.has(type)) read.employment_type = type;
  if (status && EMPLOYEE_STATUS_LABELS.has(status)) read.status = status;
  const { match: manager } = matchParty(managers, found.manager_name ?? '');
  if (manager) read.manager_employee_id = manager.id;
  const isOther =
    earlier && namesAnother(nameOf({ ...form, ...earlier.values }), nameOf({ ...earlier.values, ...read }));
  return isOther ? fillIn(takeOut(form, earlier), read) : fillIn(form, read, earlier);
}
