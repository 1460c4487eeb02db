/*
 * Draws an employee's initials and status pill, with fallbacks for missing names and unknown
 * statuses.
 */
import { StatusPill } from '../kit/StatusPill';
import { EMPLOYEE_STATUS_LABELS, type Employee, employeeStatusTone } from './employee';

/**
 * Spreading splits by code point, so a letter outside the basic plane stays whole. A blank name
 * gives an empty string.
 */
const firstLetter = (name: string) => [...name.trim()][0] ?? '';

export const EmployeeInitials = ({ employee }: { employee: Employee }) => (
  <span
    aria-hidden="true"
    className="inline-flex size-7 shrink-0 items-center justify-center rounded-md bg-press font-semibold text-2xs text-ink-2"
  >
    {(firstLetter(employee.first_name) + firstLetter(employee.last_name)).toUpperCase() || '?'}
  </span>
);

export const EmployeeStatusPill = ({ status }: { status: string }) => (
  <StatusPill tone={employeeStatusTone(status)}>{EMPLOYEE_STATUS_LABELS.get(status) ?? status}</StatusPill>
);
