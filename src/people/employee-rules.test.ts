/*
 * Checks employee rules that live in several modules, among them filters, option lists, working
 * days, day labels and compliance checklists. The filter and option cases share the people in
 * PEOPLE, while the tables further down pass plain values and compare a label or a count.
 */
import { expect, it } from 'vitest';
import { complianceChecklist } from './compliance/checklist';
import { type Employee, formatDayLabel } from './employee';
import { departmentOptions, filterEmployees, managerOptions, NO_FILTERS } from './employee-filters';
import { employeeBody, emptyEmployeeForm, withExtraction } from './employee-form';
import { workingDaysLabel } from './time-off/working-days';

const person = (id: number, fields: Partial<Employee>): Employee => ({
  ...emptyEmployeeForm(),
  id,
  manager_name: null,
  ...fields,
});
/**
 * Person 3 has no department, so that the options can show that a blank one is not offered.
 */
const PEOPLE = [
  person(1, { first_name: 'Ida', last_name: 'Roth', department: 'Studio ', status: 'active' }),
  person(2, { department: ' Studio', manager_employee_id: 1, manager_name: 'Ida Berg' }),
  person(3, { employment_type: 'intern', manager_employee_id: 1, manager_name: 'Ida Roth' }),
];

// Each row pairs some filters with the ids that remain. 'unassigned' leaves person 1 alone,
// because the other two report to manager 1.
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
  expect(managerOptions(PEOPLE)).toEqual([{ value: '1', label: 'Ida Roth' }]);
});

it('takes from a file only what is there and known', () => {
  const found = {
    first_name: ' Noor ',
    job_title: '',
    employment_type: 'gig',
    work_state: 'or',
    manager_name: ' ida roth',
  };
  const form = withExtraction({ ...emptyEmployeeForm(), job_title: 'Typed' }, found, [{ id: 1, name: 'Ida Roth' }]);
  expect(employeeBody(form)).toMatchObject({
    first_name: 'Noor',
    job_title: 'Typed',
    employment_type: 'full_time',
    work_state: 'OR',
    manager_employee_id: 1,
  });
});

// Both ends count. 5 March 2027 is a Friday and the 8th a Monday, so the weekend between them
// leaves 2 days. A range of weekend days only, a reversed range and an unreadable date all give
// the dash.
it.each([
  ['2027-03-05', '2027-03-08', '2 working days'],
  ['2027-03-06', '2027-03-07', '—'],
  ['2027-03-08', '2027-03-08T23:00:00Z', '1 working day'],
  ['2027-03-01', '2027-03-31', '23 working days'],
  ['2027-03-20', '2027-03-08', '—'],
  ['soon', '2027-03-08', '—'],
])('counts %s to %s as %s', (start, end, label) => expect(workingDaysLabel(start, end)).toBe(label));

// In UTC this moment is already 6 March, so the expected label shows that the date counts as
// written.
it.each([
  ['2027-03-05T23:59:00-11:00', 'Mar 5, 2027'],
  ['some day next week', 'some day next week'],
])('shows the day of %s', (text, label) => expect(formatDayLabel(text)).toBe(label));

// The ids pass through a Set, so a repeated id would lower the count and fail the case.
it.each([
  ['', 5],
  ['PR', 5],
  ['TX', 10],
  ['NY', 11],
  ['CA', 12],
])('has a checklist for "%s" of %i items', (code, count) => {
  expect(new Set(complianceChecklist(code).map(({ id }) => id)).size).toBe(count);
});
