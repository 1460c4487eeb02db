/*
 * Checks the filters and option lists against three people, two of whom have departments that
 * differ only in outer spaces.
 */
import { expect, it } from 'vitest';
import type { Employee } from './employee';
import { departmentOptions, filterEmployees, managerOptions, NO_FILTERS } from './employee-filters';
import { emptyEmployeeForm } from './employee-form';

/**
 * The empty form makes a person onboarding and full time without a manager, unless the fields say
 * otherwise.
 */
const person = (id: number, fields: Partial<Employee>): Employee => ({
  ...emptyEmployeeForm(),
  id,
  manager_name: null,
  ...fields,
});
const PEOPLE = [
  person(1, { first_name: 'Ida', last_name: 'Roth', department: 'Studio ', status: 'active' }),
  person(2, { department: ' Studio', manager_employee_id: 1, manager_name: 'Ida Berg' }),
  person(3, { employment_type: 'intern', manager_employee_id: 1, manager_name: 'Ida Roth' }),
];

// In the last case person 1 has the name but is active, and person 3 matches through the manager's
// name.
it.each([
  [{ department: 'Studio' }, [1, 2]],
  [{ manager: 'unassigned' }, [1]],
  [{ manager: '1', type: 'intern' }, [3]],
  [{ status: 'onboarding', search: ' IDA ROTH ' }, [3]],
])('filters by %j', (filters, ids) => {
  expect(filterEmployees(PEOPLE, { ...NO_FILTERS, ...filters }).map(({ id }) => id)).toEqual(ids);
});

it('offers each department and manager once', () => {
  expect(departmentOptions(PEOPLE)).toEqual([{ value: 'Studio', label: 'Studio' }]);
  // Manager 1 is 'Ida Berg' on person 2 and 'Ida Roth' on person 3; the later name wins.
  expect(managerOptions(PEOPLE)).toEqual([{ value: '1', label: 'Ida Roth' }]);
});
