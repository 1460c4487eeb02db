/*
 * Gives each work that has invoices an active billing schedule with one event per invoice.
 * Invoices and milestones are paired by position, so a work's invoices must already be stored, in
 * the order of its milestones. Invoice and event then point at each other by id. A work with a
 * monthly fee also gets new payment terms and a recurring event ahead of the others.
 */
import { newEvent } from '../../data/billing.ts';
import { type Business, sumOf, type Work } from '../../data/business.ts';
import { COMPANIES } from '../companies.ts';
import { day, moment } from '../days.ts';
import { entries, type Team } from '../team.ts';
import { WORKS, type WorkKey } from '../works.ts';

/** Adds the confirmed billing plan behind the invoices of each work. */
export function addSchedules(business: Business, team: Team, works: Record<WorkKey, Work>) {
  for (const [key, work] of entries(works)) {
    const { client, owner, milestones, monthlyFee } = WORKS[key];
    const invoices = business.invoices.filter(({ work_id }) => work_id === work.id);
    if (invoices.length === 0) continue;
    const events = invoices.map((invoice, position) => {
      const [label = '', , , due = 0, more] = milestones[position] ?? [];
      // The due date less the client's payment term is the day of billing: due 12 with a term of
      // 30 gives 18 days ago.
      const date = day(due - COMPANIES[client].net);
      // Rounding keeps the cents whole when a sum such as 4115.25 is multiplied as a
      // floating-point number.
      const fields = { label, amount_cents: Math.round(sumOf(invoice.lines) * 100), invoice_id: invoice.id };
      // The kind of event decides which field holds the date. A monthly fee comes first, so
      // `confirm` on one of its milestones would have no effect. A milestone to be confirmed has
      // only a forecast, the others a fixed billing day.
      const newInvoiceEvent = () => {
        if (monthlyFee) return newEvent(business, 'calendar', { ...fields, occurrence_date: date });
        if (!more?.confirm) return newEvent(business, 'end', { ...fields, bill_on: date });
        return newEvent(business, 'confirm', { ...fields, forecast_date: date, schedule_approval_status: 'approved' });
      };
      const event = newInvoiceEvent();
      invoice.billing_event_id = event.id;
      return event;
    });
    if (monthlyFee) {
      const [label, amount] = monthlyFee;
      const endDate = day(WORKS[key].due);
      const billWhen = { type: 'calendar', dayOfMonth: 1, frequency: 'monthly' } as const;
      const fee = { label, amount, billWhen, additional: 'retainer', hasEndDate: true, endDate } as const;
      // Replaces the one-item-per-milestone terms that the work was created with.
      work.payment = { kind: 'items', pricing: 'fee', items: [fee] };
      // This event stands for the fee itself and has no `invoice_id`; the events after it are its
      // occurrences. A fee of 1200 is stored as 120000 cents.
      events.unshift(
        newEvent(business, 'calendar', { label, amount_cents: amount * 100, day_of_month: 1, recurrence_end: endDate }),
      );
    }
    business.billingSchedules.set(work.id, {
      status: 'active',
      ask_for_approval: false,
      pay_before_progress: false,
      manager: team[owner],
      confirmed_at: moment(-30),
      events,
    });
  }
}
