import { expect, it } from 'vitest';
import { employeeBody, emptyEmployeeForm, withExtraction } from './employee-form';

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
