/*
 * Shows the state of an invoice as a coloured pill. A payment under way takes the place of the
 * status, except on an invoice that is already paid, and then shows its expected day below when
 * one is known.
 */
import { type PillTone, StatusPill } from '../kit/StatusPill';
import { monthDayLabel } from '../state/day-labels';
import type { InvoiceStatus, PlatformInvoice } from '../state/invoice';

/**
 * Typed as a full Record, so a new status does not compile until it has a tone here.
 */
const TONES: Record<InvoiceStatus, PillTone> = {
  Overdue: 'danger',
  Rejected: 'danger',
  'Due Soon': 'warning',
  'Needs Invoice': 'warning',
  'Changes requested': 'warning',
  'In review': 'warning',
  Paid: 'success',
  Approved: 'success',
  Draft: 'neutral',
  Void: 'neutral',
  Closed: 'neutral',
  Scheduled: 'info',
  Sent: 'accent',
  Viewed: 'accent',
  'Partially Paid': 'accent',
};

type Shown = Pick<PlatformInvoice, 'status' | 'paymentProcessing' | 'paymentExpectedOn'>;

export function InvoiceStatusPill({ inv: { status, paymentProcessing, paymentExpectedOn } }: { inv: Shown }) {
  // An overdue invoice with a payment under way therefore reads 'Processing' and not 'Overdue'. An
  // empty status shows nothing once this check is passed.
  if (paymentProcessing && status !== 'Paid') return <ProcessingPill expectedOn={paymentExpectedOn} />;
  return status && <StatusPill tone={TONES[status]}>{status}</StatusPill>;
}

/** Says that a card or bank payment is under way, and when the money is expected. */
export const ProcessingPill = ({ expectedOn }: { expectedOn?: string | null }) => (
  <span className="inline-flex shrink-0 flex-col items-start align-middle">
    <StatusPill tone="info">Processing</StatusPill>
    {expectedOn && (
      <span title="Estimated. The bank decides the actual day." className="whitespace-nowrap text-2xs text-ink-3">
        est. {monthDayLabel(expectedOn)}
      </span>
    )}
  </span>
);
