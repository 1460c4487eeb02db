/*
 * Creates employee records for a business and keeps a history on each of them. A new record goes
 * to the end of the business's list, while a history entry goes to the front of the record's own
 * list. Both take their id from the business's `nextId`.
 */
import type { Employee } from '../../src/people/employee.ts';
import type { EmployeeActivityEntry } from '../../src/people/employee-api.ts';
import type { LeaveRequest } from '../../src/people/time-off/leave-api.ts';
import type { Business, Owned } from './business.ts';
import type { Person } from './people.ts';

export type Leave = Omit<LeaveRequest, 'employee_name' | 'can_decide'>;
type Fields = Omit<Employee, 'id' | 'manager_name'>;
/** Leave and activity are kept newest first. */
export type KeptEmployee = Owned & Fields & { leave: Leave[]; activity: EmployeeActivityEntry[] };

/**
 * The id is the position plus one, so Vacation is 1 and Personal day is 3. Reordering the names
 * would change the ids.
 */
export const LEAVE_TYPES = ['Vacation', 'Sick leave', 'Personal day'].map((name, at) => ({ id: at + 1, name }));

export const nameOf = ({ first_name, last_name }: Fields) => `${first_name} ${last_name}`;

export function logEmployee({ nextId }: Business, { activity }: KeptEmployee, by: Person, label: string, detail = '') {
  activity.unshift({ id: nextId(), label, detail, actor: by.name, created_at: new Date().toISOString() });
}

export function addEmployee(business: Business, by: Person, fields: Partial<Fields>) {
  // `fields` is spread last, so its values replace the defaults above it.
  const employee: KeptEmployee = {
    id: business.nextId(),
    owners: [by],
    guests: [],
    visibility: 'public',
    leave: [],
    activity: [],
    first_name: '',
    last_name: '',
    work_email: '',
    job_title: '',
    department: '',
    manager_employee_id: null,
    employment_type: 'full_time',
    start_date: null,
    status: 'active',
    work_state: '',
    ...fields,
  };
  business.employees.push(employee);
  logEmployee(business, employee, by, 'Employee added');
  return employee;
}
