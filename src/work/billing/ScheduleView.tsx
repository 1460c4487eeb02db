/*
 * Lists the payments of a confirmed schedule in the order of its events, under the names of the
 * people who follow them up. Each event is matched by id with an invoice from the list passed in,
 * and what is known of that invoice takes precedence over the event's own figures. The wording
 * comes from billing-texts, which gets the same current day for each row. Changing a recurring fee
 * is left to whatever feeControl returns.
 */
import type { ReactNode } from 'react';
import { LinkButton } from '../../kit/Button';
import { StatusPill } from '../../kit/StatusPill';
import { InvoiceAmount } from '../../records/InvoiceAmount';
import { liveId } from '../../state/ids';
import type { PlatformInvoice } from '../../state/invoice';
import type { BillingEvent, BillingSchedule } from './billing-api';
import { eventFacts, eventNote, eventPill, formatCents, isRecurringFee, waitsForEarlier } from './billing-texts';

type ScheduleViewProps = {
  schedule: BillingSchedule;
  /** The currency of the payments that have no invoice yet. */
  currency?: string;
  /**
   * May lack an invoice that an event names, for instance while the invoices are loading. The row
   * then falls back to the event's amount and calls its link "Draft".
   */
  invoices: PlatformInvoice[];
  viewerId?: number;
  /** Says when a payment is billed that waits for an approval: "After Ana approves". */
  approverLabelOf: (invoice?: PlatformInvoice) => string;
  /** The person who approves each invoice has left, so that nobody is asked. */
  hasConfirmerLeft: boolean;
  today: string;
  onOpenInvoice?: (id: string) => void;
  /**
   * Called for recurring fees only. It may return false to show nothing, as it does for a person
   * who may not change invoices.
   */
  feeControl: (fee: BillingEvent) => ReactNode;
};

/**
 * The order of the checks matters: a viewer who is the approver is told to approve here, even if
 * they also count as having left.
 */
function whoIsEmailed(isViewer: boolean, hasLeft: boolean) {
  if (isViewer) return "That's you, so nothing is emailed. Approve it here.";
  if (hasLeft) return 'They have left, so nobody gets an email. Give the waiting drafts another owner.';
  return 'They get an email when an invoice is waiting.';
}

/** The people and the payments of a confirmed plan. */
export function ScheduleView(props: ScheduleViewProps) {
  const { schedule, currency, invoices, viewerId, approverLabelOf, today, onOpenInvoice, feeControl } = props;
  return (
    <div className="grid gap-3">
      <div className="grid gap-0.5 text-ink-2 text-xs empty:hidden">
        {schedule.project_manager_name && (
          <p>
            Project manager for progress: <span className="font-medium text-ink">{schedule.project_manager_name}</span>
          </p>
        )}
        {schedule.ask_for_approval && schedule.confirmer_name && (
          <p>
            Approves each invoice: <span className="font-medium text-ink">{schedule.confirmer_name}</span>.{' '}
            {whoIsEmailed(schedule.confirmer_user_id === viewerId, props.hasConfirmerLeft)}
          </p>
        )}
      </div>
      <ul aria-label="Payments" className="-mb-3 divide-y divide-line border-line border-t">
        {schedule.events.map((event, position) => {
          // Takes the position as well as the schedule, because whether a payment waits depends on
          // the ones before it. The result also feeds eventFacts, so that the facts and the hint
          // below them agree.
          const waits = waitsForEarlier(schedule, position);
          const [status, tone] = eventPill(event, today);
          // Converted with liveId, because that is the form in which the invoice list and
          // onOpenInvoice hold ids. An event without an invoice gets null, which equals no
          // invoice's id, so the search below finds nothing.
          const invoiceId = event.invoice_id ? liveId(event.invoice_id) : null;
          const invoice = invoices.find(({ id }) => id === invoiceId);
          // The link needs only the id and a handler, while the amount needs the invoice itself.
          // An event whose invoice is not in the list can therefore still be opened.
          return (
            <li key={event.id} className="grid gap-0.5 py-3">
              <div className="flex items-start gap-3">
                <div className="flex min-w-0 flex-1 flex-wrap items-baseline gap-x-2.5">
                  <p className="font-medium">{event.label}</p>
                  {invoiceId && onOpenInvoice && (
                    <LinkButton className="tap figures text-xs" onClick={() => onOpenInvoice(invoiceId)}>
                      {invoice?.number || 'Draft'}
                    </LinkButton>
                  )}
                </div>
                <span className="figures shrink-0 text-right font-medium">
                  {invoice ? <InvoiceAmount invoice={invoice} /> : formatCents(event.amount_cents, currency)}
                </span>
                <span className="flex shrink-0 justify-end sm:min-w-18">
                  <StatusPill tone={tone}>{status}</StatusPill>
                </span>
              </div>
              <p className="figures text-ink-2 text-xs">{eventFacts(event, waits)}</p>
              {waits && <p className="text-ink-3 text-xs">Ask for approval after the previous milestone is paid.</p>}
              <p className="text-ink-3 text-xs empty:hidden">
                {eventNote(event, schedule, approverLabelOf(invoice), today)}
              </p>
              {isRecurringFee(event) && feeControl(event)}
            </li>
          );
        })}
      </ul>
    </div>
  );
}
