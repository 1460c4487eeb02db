/*
 * Defines the employee record, the labels and tones of its codes, and the helpers that show names
 * and days. The label maps also serve as the lists of known codes: the option lists are built from
 * them, and the form checks values read from a file against them.
 */
import type { PillTone } from '../kit/StatusPill';
import { type Sparse, withDefaults } from '../lib/sparse';
import { fullDayLabel } from '../state/day-labels';

/** The fields that the dialog edits. */
export type EmployeeForm = {
  first_name: string;
  last_name: string;
  work_email: string;
  job_title: string;
  department: string;
  manager_employee_id: number | null;
  employment_type: string;
  start_date: string | null;
  status: string;
  /** The code of the state in which the person physically works. */
  work_state: string;
};

export type Employee = EmployeeForm & { id: number; manager_name: string | null };

/**
 * The keys also feed the EmployeeAnswer type, so the type and the defaults stay in step. The
 * manager and the start date are left out, as null is a valid value for them.
 */
const NO_TEXTS = {
  first_name: '',
  last_name: '',
  work_email: '',
  job_title: '',
  department: '',
  employment_type: '',
  status: '',
  work_state: '',
};
export type EmployeeAnswer = Sparse<Employee, keyof typeof NO_TEXTS>;
export const employeeOf = (answer: EmployeeAnswer): Employee => withDefaults(answer, NO_TEXTS);

export const EMPLOYMENT_TYPE_LABELS = new Map([
  ['full_time', 'Full-time'],
  ['part_time', 'Part-time'],
  ['contractor', 'Contractor'],
  ['intern', 'Intern'],
  ['temporary', 'Temporary'],
]);
export const EMPLOYEE_STATUS_LABELS = new Map([
  ['active', 'Active'],
  ['onboarding', 'Onboarding'],
  ['on_leave', 'On leave'],
  ['terminated', 'Terminated'],
]);
const STATUS_TONES = new Map<string, PillTone>([
  ['active', 'success'],
  ['onboarding', 'info'],
  ['on_leave', 'warning'],
  ['terminated', 'danger'],
]);

/**
 * A Map keeps its insertion order, so the options follow the order written above.
 */
const optionsOf = (labels: Map<string, string>) => [...labels].map(([value, label]) => ({ value, label }));
export const EMPLOYMENT_TYPES = optionsOf(EMPLOYMENT_TYPE_LABELS);
export const EMPLOYEE_STATUSES = optionsOf(EMPLOYEE_STATUS_LABELS);

export const employeeStatusTone = (status: string) => STATUS_TONES.get(status) ?? 'neutral';

/**
 * The trim matters when one name is empty: '' and 'Roth' give 'Roth' without a leading space.
 */
export const employeeFullName = ({ first_name, last_name }: Pick<Employee, 'first_name' | 'last_name'>) =>
  `${first_name} ${last_name}`.trim();

/** Formats the day that a date or timestamp begins with, whatever the time zone: "Oct 1, 2026". */
export function formatDayLabel(text: string | null | undefined) {
  if (!text) return '—';
  const day = text.slice(0, 10);
  const label = fullDayLabel(day);
  // A label equal to its input means that the day was not recognised. The full text is then
  // returned, as 'some day next week' would otherwise be cut to 'some day n'.
  return label === day ? text : label;
}
