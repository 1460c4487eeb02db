/*
 * Turns a work's payment plan into billing events, and billing events into draft invoices.
 * `eventsOf` goes through the payments that `paymentsOf` gives, works out cents and dates for
 * each, and builds the events with `newEvent`. `draftInvoice` later stores an invoice and writes
 * its id on the event, and that link is what `invoiceOf` and `waitsForPayment` follow. Events
 * count in whole cents, invoices in units of the currency.
 */
import type { BillWhen, PaymentItem } from '../../src/state/payment-plan.ts';
import type { BillingEvent } from '../../src/work/billing/billing-api.ts';
import type { Business, Invoice, Work } from './business.ts';
import type { Person } from './people.ts';

/** A billing event as stored. Its invoice's status is read from the invoice. */
type KeptEvent = Omit<BillingEvent, 'invoice_status'>;

/** A work's confirmed payment plan. */
export type Schedule = {
  status: 'active' | 'stopped';
  ask_for_approval: boolean;
  pay_before_progress: boolean;
  manager: Person;
  confirmer?: Person;
  confirmed_at: string;
  /**
   * The order matters: `waitsForPayment` takes the events before an invoice's own as those to be
   * paid first.
   */
  events: KeptEvent[];
};

const TRIGGERS = { confirm: 'On approval', start: 'At start', end: 'At end', calendar: 'Recurring' };

export const newEvent = (
  { nextId }: Business,
  bill_when: BillWhen['type'],
  fields: Pick<KeptEvent, 'label' | 'amount_cents'> & Partial<KeptEvent>,
): KeptEvent => ({
  id: nextId(),
  bill_when,
  trigger_type: TRIGGERS[bill_when],
  billing_off: false,
  invoice_id: null,
  percent: null,
  forecast_date: null,
  schedule_approval_status: null,
  bill_on: null,
  day_of_month: null,
  recurrence_end: null,
  occurrence_date: null,
  ...fields,
});

/**
 * The recurring event itself has no `occurrence_date`. A calendar event with one stands for a
 * single date and is not a fee in this sense.
 */
export const isFee = ({ bill_when, occurrence_date }: KeptEvent) => bill_when === 'calendar' && !occurrence_date;

export const invoiceOf = ({ invoices }: Business, { invoice_id }: KeptEvent) =>
  invoices.find(({ id }) => id === invoice_id);

/** Whether an invoice's milestone waits until the invoices before it are paid. */
export function waitsForPayment(business: Business, { work_id, id }: Invoice) {
  const schedule = business.billingSchedules.get(work_id ?? 0);
  if (!schedule?.pay_before_progress) return false;
  const position = schedule.events.findIndex(({ invoice_id }) => invoice_id === id);
  if (position < 0) return false;
  // An earlier event that has no invoice yet counts as paid and holds nothing up. If the first of
  // three invoices is paid and the second is issued, the third waits and the second does not.
  return schedule.events.slice(0, position).some((event) => (invoiceOf(business, event)?.status ?? 'paid') !== 'paid');
}

export function paymentsOf({ payment }: Work): PaymentItem[] {
  if (payment?.kind === 'items') return payment.items;
  if (payment?.kind !== 'milestone') return [];
  // A milestone's forecast date takes the place of an item's end date, so that `datesOf` can treat
  // both kinds of plan alike.
  return payment.milestones.map(({ forecastDate, ...milestone }) => ({ ...milestone, endDate: forecastDate }));
}

function datesOf(item: PaymentItem, when: BillWhen['type'], work: Work): Partial<KeptEvent> {
  const { startDate, endDate = null } = item;
  // An event on approval gets a forecast and no billing date. Without an end date both fields are
  // null, so there is no forecast to approve.
  if (when === 'confirm') return { forecast_date: endDate, schedule_approval_status: endDate && 'pending' };
  if (when === 'start') return { bill_on: startDate ?? work.start_date ?? null };
  // Only 'end' comes this far, because `eventsOf` handles 'calendar' before it asks for dates.
  return { bill_on: endDate ?? work.due_date ?? null };
}

/** One event for each payment of a work's plan, and for each part of a split one. */
export function eventsOf(business: Business, work: Work): KeptEvent[] {
  const isByPercent = work.payment?.kind === 'items' && work.payment.pricing === 'percent';
  return paymentsOf(work).flatMap((item) => {
    const { label, amount, percent, billWhen, endDate = null } = item;
    const when = billWhen?.type ?? 'confirm';
    // A payment without an amount is a share of the work's value. In a plan priced by percent the
    // share also wins over a given amount, except for additional and recurring payments, which
    // keep theirs.
    const isShare = !amount || (isByPercent && !item.additional && when !== 'calendar');
    // The division by 100 for the percent and the multiplication by 100 for cents cancel out: 30
    // percent of a work worth 1000 is 1000 * 30 = 30000 cents, which is 300.
    const cents = Math.round(isShare ? work.value * (percent ?? 0) : amount * 100);
    // A recurring payment stays one event here, whatever its slices. Its end date limits the
    // recurrence and is no billing date.
    if (when === 'calendar') {
      return [
        newEvent(business, when, {
          label,
          amount_cents: cents,
          day_of_month: billWhen?.dayOfMonth ?? 1,
          recurrence_end: endDate,
        }),
      ];
    }
    const dates = datesOf(item, when, work);
    const { slices = [] } = item;
    if (slices.length === 0) {
      return [newEvent(business, when, { label, amount_cents: cents, percent: isShare ? percent : null, ...dates })];
    }
    let rest = cents;
    return slices.map((slice, at) => {
      // The last slice takes what is left, so the parts always add up to the whole. Two halves of
      // 10001 cents become 5001 and 5000, where rounding both would give 10002.
      const amount_cents = at === slices.length - 1 ? rest : Math.round((cents * slice.percent) / 100);
      rest -= amount_cents;
      return newEvent(business, when, {
        label: `${label}: ${slice.label}`,
        percent: slice.percent,
        amount_cents,
        ...dates,
      });
    });
  });
}

/** Drafts the invoice of an event. Its first owner is the one who is asked to approve a milestone. */
export function draftInvoice(business: Business, work: Work, event: KeptEvent, position: number, owners: Person[]) {
  const now = new Date().toISOString();
  const amount = event.amount_cents / 100;
  // An event on approval makes an invoice that is scheduled and already submitted. The others
  // start as plain drafts.
  const isMilestone = event.bill_when === 'confirm';
  const client = business.companies.find(({ id }) => id === work.company_ids[0]);
  // Links the event to its invoice. Call this once for an event, since each call stores another
  // invoice and moves the link to it.
  event.invoice_id = business.nextId();
  business.invoices.push({
    id: event.invoice_id,
    owners,
    creator: work.owners[0],
    guests: work.guests,
    visibility: work.visibility,
    status: isMilestone ? 'scheduled' : 'draft',
    number: null,
    due_date: null,
    terms: client?.payment_terms || 'net_30',
    currency: client?.currency || 'USD',
    company_id: client?.id ?? 0,
    work_id: work.id,
    payments: [],
    approvedBy: [],
    lines: [
      {
        id: business.nextId(),
        sku: '',
        description: event.label,
        qty: 1,
        unit_price: amount,
        amount,
        discount_pct: 0,
        tax_pct: 0,
      },
    ],
    created_at: now,
    updated_at: now,
    last_activity: 'Created',
    last_activity_at: now,
    issued_at: null,
    submitted_at: isMilestone ? now : null,
    ask_for_approval: Boolean(work.ask_for_approval),
    billing_schedule_id: work.id,
    billing_event_id: event.id,
    billing_event_label: event.label,
    billing_event_position: position,
    billing_event_bill_when: event.bill_when,
  });
}
