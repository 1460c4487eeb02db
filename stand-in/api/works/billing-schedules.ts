/*
 * Turns a work's payment plan into a billing schedule and lets people stop and resume its billing.
 * Schedules are kept in a Map by work id, and activating is the one step here that adds to it; the
 * stop and resume routes answer 409 until that has happened. One-time payments get a draft invoice
 * on activation, while recurring fees are switched on and off through their billing_off flag. The
 * answers go through shown, which replaces people with ids and names and adds the state of each
 * invoice.
 */
import { Hono } from 'hono';
import type { BillingSchedule } from '../../../src/work/billing/billing-api.ts';
import type { ActiveBillingRow } from '../../../src/work/billing-list.ts';
import { draftInvoice, eventsOf, invoiceOf, isFee, paymentsOf, type Schedule } from '../../data/billing.ts';
import { nameOf } from '../../data/business.ts';
import { demand, may } from '../../data/rights.ts';
import { day } from '../../demo-data/days.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { findWork, listedWorks, memberOf } from './works.ts';

const PATH = '/works/:id{\\d+}/billing-schedule';

function shown(c: Call, { manager, confirmer, confirmed_at, events, ...schedule }: Schedule): BillingSchedule {
  const business = businessOf(c.var.organization);
  return {
    ...schedule,
    project_manager_user_id: manager.id,
    project_manager_name: manager.name,
    confirmer_user_id: confirmer?.id ?? null,
    confirmer_name: confirmer?.name,
    events: events.map((event) => {
      // The invoice is looked up for each answer, not copied into the schedule, so its status is
      // the current one. An event without an invoice gets null for both fields.
      const invoice = invoiceOf(business, event);
      return { ...event, invoice_id: invoice?.id ?? null, invoice_status: invoice?.status ?? null };
    }),
  };
}

/**
 * The work is looked up before the right is checked, and the schedule last, so the 409 reaches
 * just those who may change it.
 */
function scheduleToChange(c: Call) {
  const { id } = findWork(c);
  demand(c, 'manage_invoices', 'change billing plans');
  return businessOf(c.var.organization).billingSchedules.get(id) ?? refuse(409, 'Confirm the billing plan first.');
}

/**
 * An id that belongs to a one-time payment is not found here, since just recurring fees can be
 * stopped and resumed. Text that is not a number becomes NaN, which equals no id.
 */
const feeIn = (c: Call, { events }: Schedule) =>
  events.find((event) => isFee(event) && event.id === Number(c.req.param('event'))) ??
  refuse(404, 'This recurring fee does not exist any more.');

export const billingSchedules = new Hono<Env>()
  .get('/works/active-billing', (c) => {
    const business = businessOf(c.var.organization);
    // The workspace requests this for everybody, so a person without the right gets an empty list instead of a 403.
    const billed = (may(c, 'view_works') ? listedWorks(c) : []).filter(({ id }) => {
      const schedule = business.billingSchedules.get(id);
      return (
        schedule?.status === 'active' &&
        schedule.events.some((event) =>
          isFee(event) ? !event.billing_off : invoiceOf(business, event)?.status === 'scheduled',
        )
      );
    });
    return c.json(
      billed.map(
        (work): ActiveBillingRow => ({
          id: work.id,
          work_id: work.id,
          work_name: work.name,
          fees: paymentsOf(work),
          company_name: nameOf(business.companies, work.company_ids[0]),
        }),
      ),
    );
  })
  .get(PATH, (c) => {
    const schedule = businessOf(c.var.organization).billingSchedules.get(findWork(c).id);
    return c.json(schedule ? shown(c, schedule) : null);
  })
  .post(`${PATH}/activate`, async (c) => {
    const work = findWork(c);
    demand(c, 'manage_works', 'confirm billing plans');
    const optional = {
      project_manager_user_id: 'number',
      ask_for_approval: 'boolean',
      confirmer_user_id: 'number',
    } as const;
    // The request's own choice comes first, then the work's setting, and a work without one counts
    // as false.
    const { ask_for_approval = Boolean(work.ask_for_approval), ...people } = await read(c, {}, optional);
    const business = businessOf(c.var.organization);
    // A second activation would draft the invoices again, so this check must come before the loop
    // below.
    if (business.billingSchedules.has(work.id)) refuse(409, 'This billing plan is already confirmed.');
    if (work.company_ids.length === 0) refuse(409, 'Choose a client for this work first: its invoices need one.');
    const manager = memberOf(c, people.project_manager_user_id, 'project_manager_user_id') ?? c.var.person;
    const confirmer = memberOf(c, people.confirmer_user_id, 'confirmer_user_id');
    const events = eventsOf(business, work);
    if (events.length === 0) refuse(409, 'This work has no payments to bill.');

    // For another kind of payment this is false, and for text that is not a number it is NaN.
    // Neither matches a member's id.
    const approverId = work.payment?.kind === 'items' && Number(work.payment.approverUserId);
    const approver = confirmer ?? [...c.var.organization.members.keys()].find(({ id }) => id === approverId);
    // The approver comes first and is not repeated: approver Ana with owners Finn and Ana gives
    // Ana, Finn.
    const owners = [...new Set(approver ? [approver, ...work.owners] : work.owners)];
    // The position counts the fees too. With a fee first and a milestone second, the milestone's
    // invoice is drafted with position 1.
    for (const [position, event] of events.entries()) {
      if (!isFee(event)) draftInvoice(business, work, event, position, owners);
    }
    const schedule: Schedule = {
      status: 'active',
      ask_for_approval,
      pay_before_progress: ask_for_approval,
      manager,
      confirmer,
      events,
      confirmed_at: new Date().toISOString(),
    };
    business.billingSchedules.set(work.id, schedule);
    return c.json(shown(c, schedule));
  })
  .post(`${PATH}/stop`, (c) => {
    const schedule = scheduleToChange(c);
    schedule.status = 'stopped';
    // The fees are switched off one by one as well, so making the schedule active again does not
    // restart them all.
    for (const fee of schedule.events.filter(isFee)) fee.billing_off = true;
    return c.json(shown(c, schedule));
  })
  .post(`${PATH}/events/:event/stop`, (c) => {
    const schedule = scheduleToChange(c);
    feeIn(c, schedule).billing_off = true;
    return c.json(shown(c, schedule));
  })
  .post(`${PATH}/events/:event/resume`, async (c) => {
    const schedule = scheduleToChange(c);
    const fee = feeIn(c, schedule);
    const { recurrence_end = fee.recurrence_end } = await read(c, {}, { recurrence_end: 'string' });
    // Dates written as year-month-day sort correctly as text. An end date already stored is
    // checked too, so a fee whose end has passed needs a new one.
    if (recurrence_end && recurrence_end < day(0)) refuse(409, 'Choose an end date of today or later.');
    Object.assign(fee, { billing_off: false, recurrence_end });
    // Resuming one fee makes a stopped schedule active again, but the other fees stay off until
    // each is resumed.
    schedule.status = 'active';
    return c.json(shown(c, schedule));
  });
