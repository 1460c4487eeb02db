/*
 * Serves an organization's employees: reading, adding, changing and removing them, drawing form
 * fields from an offer letter, and noting the start of onboarding. Lookups go through
 * listedEmployees, so finding an employee takes the right to view them, and the routes that change
 * something ask for the right to manage them as well. The answers for an employee's details are
 * shaped by show, which holds back the internal fields.
 */
import { Hono } from 'hono';
import type { Employee, EmployeeAnswer } from '../../src/people/employee.ts';
import type { EmployeeExtraction } from '../../src/people/employee-api.ts';
import { forget } from '../data/business.ts';
import { addEmployee, type KeptEmployee, logEmployee, nameOf } from '../data/employees.ts';
import { demand } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { employeesOf } from '../demo-data/steps/add-employees.ts';
import { type Env, invalid, read, refuse } from '../routing/answers.ts';
import { readChanges } from '../routing/changes.ts';
import type { Call } from '../routing/records.ts';
import { demandText, uploadedText } from './works/contracts.ts';

export function listedEmployees(c: Call) {
  demand(c, 'view_employees', 'see employees');
  return employeesOf(c.var.organization);
}
export const findEmployee = (c: Call, id = Number(c.req.param('id'))) =>
  listedEmployees(c).find((one) => one.id === id) ?? refuse(404, 'This employee does not exist any more.');
export const noteActivity = (c: Call, employee: KeptEmployee, label: string, detail?: string) =>
  logEmployee(businessOf(c.var.organization), employee, c.var.person, label, detail);
const demandManager = (c: Call) => demand(c, 'manage_employees', 'manage employees');

/**
 * Drops the fields that only the server uses and looks the manager up at answer time. If the
 * stored id matches no listed employee, both the manager's id and name are null. Empty work_email
 * and work_state also become null.
 */
function show(c: Call, { owners, guests, visibility, leave, activity, ...fields }: KeptEmployee): EmployeeAnswer {
  const manager = listedEmployees(c).find(({ id }) => id === fields.manager_employee_id);
  return {
    ...fields,
    work_email: fields.work_email || null,
    work_state: fields.work_state || null,
    manager_employee_id: manager?.id ?? null,
    manager_name: manager ? nameOf(manager) : null,
  };
}

/**
 * Shared by adding and changing, so no field is required here. The right is checked before the
 * body is read.
 */
async function readEmployee(c: Call) {
  demandManager(c);
  const changes = await readChanges<Omit<Employee, 'id' | 'manager_name'>>(c, {
    first_name: 'string',
    last_name: 'string',
    work_email: 'string',
    job_title: 'string',
    department: 'string',
    manager_employee_id: 'id',
    employment_type: 'string',
    start_date: 'string',
    status: 'string',
    work_state: 'string',
  });
  // An empty address passes, which lets it be cleared. Otherwise the text needs something on both
  // sides of an @ and no spaces.
  if (changes.work_email && !/^\S+@\S+$/.test(changes.work_email))
    invalid('work_email', 'value is not a valid email address');
  return changes;
}

/** Reads the greeting of an offer letter and its lines of the form "Label: value". */
function readOffer(text: string): EmployeeExtraction {
  // Looks for the label at the start of any line, in any case, and the first match wins. A bar in
  // the label separates alternatives, so both "Position: Designer" and "Job title: Designer" give
  // Designer.
  const labelled = (label: string) => new RegExp(`^(?:${label}): *(.+)`, 'im').exec(text)?.[1]?.trim();
  const name = labelled('name') ?? /^Dear (.+?),/m.exec(text)?.[1];
  // The first word is the first name and the rest the last name: "Dear Ana Maria Silva," gives Ana
  // and Maria Silva. Without a name, first_name is undefined and last_name is empty.
  const [first_name, ...others] = name?.split(' ') ?? [];
  const job_title = labelled('position|job title');
  // Only a date written in digits is taken: "2026-12-01 (Tuesday)" gives 2026-12-01, while "1
  // December 2026" leaves the field undefined.
  const start_date = labelled('start date')?.match(/\d{4}-\d\d-\d\d/)?.[0];
  const summary = [name && `Name ${name}`, job_title && `Position ${job_title}`, start_date && `Starts ${start_date}`];
  // The employment type is the first such word anywhere in the letter, made to fit the form's
  // values: "Full-time" is lowercased and its hyphen replaced, giving full_time.
  return {
    first_name,
    last_name: others.join(' '),
    job_title,
    start_date,
    work_email: labelled('e-?mail'),
    department: labelled('department'),
    manager_name: labelled('reports to|manager'),
    work_state: labelled('work state'),
    employment_type: /full.time|part.time|contractor|intern\b|temporary/i
      .exec(text)?.[0]
      .toLowerCase()
      .replace(/\W/, '_'),
    summary: summary.flatMap((line) => line || []),
  };
}

export const employees = new Hono<Env>()
  .get('/employees', (c) => c.json(listedEmployees(c).map((employee) => show(c, employee))))
  .get('/employees/:id{\\d+}', (c) => c.json(show(c, findEmployee(c))))
  .get('/employees/:id{\\d+}/activity', (c) => c.json(findEmployee(c).activity))
  .post('/employees', async (c) => {
    const fields = await readEmployee(c);
    // Only a new employee must have both names, which is why this check isn't in readEmployee.
    for (const field of ['first_name', 'last_name'] as const) if (!fields[field]) invalid(field, 'Field required');
    return c.json(show(c, addEmployee(businessOf(c.var.organization), c.var.person, fields)), 201);
  })
  .patch('/employees/:id{\\d+}', async (c) => {
    // The employee is looked up before the body is read, and assigned to only after it has passed.
    // An unknown id is a 404 whatever the body holds, and a bad body changes nothing.
    const employee = Object.assign(findEmployee(c), await readEmployee(c));
    noteActivity(c, employee, 'Details changed');
    return c.json(show(c, employee));
  })
  .delete('/employees/:id{\\d+}', (c) => {
    // findEmployee asks only for the right to view, so removing needs this check of its own.
    demandManager(c);
    forget(businessOf(c.var.organization), findEmployee(c).id);
    return c.body(null, 204);
  })
  .post('/employees/extract-file', async (c) => {
    demandManager(c);
    // Saves nothing: the fields found in the letter go back to the client.
    return c.json(readOffer(demandText(await uploadedText(c))));
  })
  .post('/onboarding/runs', async (c) => {
    demandManager(c);
    const { employee_id } = await read(c, { employee_id: 'number' });
    // The activity entry is the only trace of the run that this route leaves.
    noteActivity(c, findEmployee(c, employee_id), 'Onboarding started', 'Default checklist');
    return c.json({ employee_id }, 201);
  });
