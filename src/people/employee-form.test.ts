/*
 * Checks how values read from files enter the form, for one file and for several in a row. The
 * result of one reading is the input of the next, since it carries the record of what was filled
 * in along with the form.
 */
import { expect, it } from 'vitest';
import type { EmployeeExtraction } from './employee-api';
import { employeeBody, emptyEmployeeForm, type FilledForm, withExtraction } from './employee-form';

it('takes from a file only what is there and known', () => {
  // 'gig' is not a known employment type, so 'full_time' stays, and the empty job title leaves
  // 'Typed' in place.
  const found = {
    first_name: ' Noor ',
    job_title: '',
    employment_type: 'gig',
    work_state: 'or',
    manager_name: ' ida roth',
  };
  const typed = { form: { ...emptyEmployeeForm(), job_title: 'Typed' } };
  const { form } = withExtraction(typed, found, [{ id: 1, name: 'Ida Roth' }]);
  expect(employeeBody(form)).toMatchObject({
    first_name: 'Noor',
    job_title: 'Typed',
    employment_type: 'full_time',
    work_state: 'OR',
    manager_employee_id: 1,
  });
});

it('takes the first person out again when a file of another one is read', () => {
  const noor = {
    first_name: 'Noor',
    last_name: 'Lund',
    work_email: 'noor@x.co',
    manager_name: 'Ida Roth',
    work_state: 'OR',
  };
  const start = { form: { ...emptyEmployeeForm('2031-01-01'), department: 'Typed' } };
  const read = (before: FilledForm, found: EmployeeExtraction) =>
    withExtraction(before, found, [{ id: 1, name: 'Ida Roth' }]);
  // The second file gives no name, so it counts as the same person and adds to the first.
  const both = read(read(start, noor), { job_title: 'Baker' });
  expect(both.form).toMatchObject({ work_email: 'noor@x.co', job_title: 'Baker', manager_employee_id: 1 });
  const letter = { first_name: 'Noor A.', last_name: 'Lund', department: 'Kitchen', manager_name: 'Ida B. Roth' };
  expect(read(both, letter).form).toMatchObject({ work_email: 'noor@x.co', manager_employee_id: 1 });
  // The state was edited after the file had filled it, so 'WA' survives the switch to Jo Berg,
  // while the email and manager return to their starting values.
  const edited = { ...both, form: { ...both.form, work_state: 'WA' } };
  expect(read(edited, { first_name: 'Jo', last_name: 'Berg' }).form).toEqual({
    ...start.form,
    first_name: 'Jo',
    last_name: 'Berg',
    work_state: 'WA',
  });
});
