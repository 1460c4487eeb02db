/*
 * Adds the demo's staff as employees of the business that businessOf returns, along with leave
 * requests and offer letters. Managers are hired before the people who report to them, because
 * each report stores its manager's id. An organization that isn't established gets its list back
 * as it is.
 */
import { addEmployee, nameOf } from '../../data/employees.ts';
import { kept } from '../../data/kept.ts';
import type { Organization } from '../../data/people.ts';
import { makePdf } from '../../files/make-pdf.ts';
import { storeFile } from '../../files/store.ts';
import { day } from '../days.ts';
import { businessOf } from '../make-business.ts';
import { teamOf } from '../team.ts';

/**
 * An organization's employees. The demo's are added when People is first opened, which only a pilot organization can do:
 * until then their papers must not turn up among the documents.
 */
export const employeesOf = kept((organization: Organization) => {
  const business = businessOf(organization);
  if (!organization.established) return business.employees;
  const team = teamOf(organization);
  // fields is spread last, so a caller can replace the name or address taken from the person. A
  // one-word name gets an empty last name.
  const hire = ({ name, email }: { name: string; email: string }, fields: Parameters<typeof addEmployee>[2]) => {
    const [first_name, last_name = ''] = name.split(' ');
    const employee = addEmployee(business, team.founder, { first_name, last_name, work_email: email, ...fields });
    // Whoever has started already was added on their first day.
    const { start_date, activity } = employee;
    // Dates in year-month-day form compare correctly as text. A past start moves the activity to
    // noon UTC on that day, while a future one leaves it alone.
    if (start_date && start_date < day(0)) for (const entry of activity) entry.created_at = `${start_date}T12:00:00Z`;
    return employee;
  };
  const head = hire(team.admin, {
    job_title: 'Studio manager',
    department: 'Operations',
    start_date: day(-1400),
    work_state: 'NY',
  });
  // Shared by the studio manager's two reports. It is spread first, so that the design lead's 'CA'
  // can replace 'NY'.
  const below = { manager_employee_id: head.id, work_state: 'NY' };
  hire(team.finance, {
    ...below,
    job_title: 'Bookkeeper',
    department: 'Finance',
    employment_type: 'part_time',
    start_date: day(-700),
  });
  const lead = hire(team.business, {
    ...below,
    job_title: 'Design lead',
    department: 'Design',
    start_date: day(-980),
    work_state: 'CA',
  });
  // The intern is no member of the team, so the name is given here. The start is nine days ahead,
  // and the activity keeps the time it was added.
  const intern = hire(
    { name: 'Tomas Okafor', email: '' },
    {
      job_title: 'Design intern',
      department: 'Design',
      manager_employee_id: lead.id,
      employment_type: 'intern',
      status: 'onboarding',
      start_date: day(9),
    },
  );

  lead.leave.push(
    {
      id: business.nextId(),
      leave_type_name: 'Vacation',
      start_date: day(21),
      end_date: day(30),
      status: 'pending',
      notes: 'Handover on the day before.',
    },
    {
      id: business.nextId(),
      leave_type_name: 'Sick leave',
      start_date: day(-40),
      end_date: day(-37),
      status: 'approved',
      notes: '',
    },
  );
  // Storing these letters puts them among the business's files, which is why they can't be made
  // along with its other documents.
  for (const employee of [lead, intern]) {
    const lines = [
      'Offer letter',
      `Dear ${nameOf(employee)},`,
      `Position: ${employee.job_title}`,
      `Start date: ${employee.start_date}`,
    ];
    storeFile(business, {
      purpose: 'employee_document',
      subject_type: 'employee',
      subject_id: employee.id,
      filename: `Offer letter, ${nameOf(employee)}.pdf`,
      content_type: 'application/pdf',
      bytes: makePdf(lines),
      uploaded_by: team.founder.name,
    });
  }
  return business.employees;
});
