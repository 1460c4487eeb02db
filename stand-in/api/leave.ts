import { Hono } from 'hono';
import type { LeaveAnswer } from '../../src/people/time-off/leave-api.ts';
import { type KeptEmployee, LEAVE_TYPES, type Leave, nameOf } from '../data/employees.ts';
import { demand, may } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { type Env, invalid, read, refuse } from '../routing/answers.ts';
import type { Call } from '../routing/records.ts';
import { findEmployee, listedEmployees, noteActivity } from './employees.ts';

const show = (c: Call, employee: KeptEmployee, request: Leave): LeaveAnswer => ({
  ...request,
  notes: request.notes || null,
  employee_name: nameOf(employee),
  can_decide: request.status === 'pending' && may(c, 'manage_employees'),
});

/** Sets the final status of the pending leave request named in the path. */
function settle(c: Call, status: string) {
  const isIt = ({ id }: Leave) => id === Number(c.req.param('id'));
  const employee = listedEmployees(c).find((one) => one.leave.some(isIt));
  const request = employee?.leave.find(isIt);
  if (!employee || !request) return refuse(404, 'This request does not exist any more.');
  if (request.status !== 'pending') refuse(409, `This request is ${request.status} already.`);
  request.status = status;
  noteActivity(c, employee, `Time off ${status}`, request.leave_type_name);
  return c.json(show(c, employee, request));
}

export const leave = new Hono<Env>()
  .get('/leave/types', (c) => c.json(LEAVE_TYPES))
  .get('/leave/requests', (c) => {
    const employee = findEmployee(c, Number(c.req.query('employee_id')));
    return c.json(employee.leave.map((request) => show(c, employee, request)));
  })
  .post('/leave/requests', async (c) => {
    const {
      employee_id,
      leave_type_id,
      notes = '',
      ...dates
    } = await read(
      c,
      { employee_id: 'number', leave_type_id: 'number', start_date: 'string', end_date: 'string' },
      { notes: 'string' },
    );
    const employee = findEmployee(c, employee_id);
    const type = LEAVE_TYPES.find(({ id }) => id === leave_type_id) ?? invalid('leave_type_id', 'Unknown leave type');
    if (dates.end_date < dates.start_date) refuse(422, 'The end date must not be before the start date.');
    const request = {
      id: businessOf(c.var.organization).nextId(),
      leave_type_name: type.name,
      status: 'pending',
      notes,
      ...dates,
    };
    employee.leave.unshift(request);
    noteActivity(c, employee, 'Time off requested', type.name);
    return c.json(show(c, employee, request), 201);
  })
  .post('/leave/requests/:id{\\d+}/decide', async (c) => {
    demand(c, 'manage_employees', 'decide on time off');
    const { decision } = await read(c, { decision: 'string' });
    if (decision !== 'approved' && decision !== 'rejected')
      invalid('decision', "Input should be 'approved' or 'rejected'");
    return settle(c, decision);
  })
  .post('/leave/requests/:id{\\d+}/cancel', (c) => settle(c, 'cancelled'));
