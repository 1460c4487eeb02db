import { ProcessingPill } from '../invoices/InvoiceStatusPill';
import { type PillTone, StatusPill } from '../kit/StatusPill';
import type { BillStatus, PlatformBill } from '../state/bill';

const TONES: Partial<Record<BillStatus, PillTone>> = {
  Pending: 'warning',
  'Needs Review': 'warning',
  'Needs Approval': 'warning',
  'Ready to Pay': 'accent',
  Scheduled: 'accent',
  'Payment Processing': 'info',
  Paid: 'success',
};

export const billStatusTone = (status?: BillStatus) => (status && TONES[status]) ?? 'neutral';

export function BillStatusPill({ bill: { status, paymentExpectedOn } }: { bill: PlatformBill }) {
  if (status === 'Payment Processing') return <ProcessingPill expectedOn={paymentExpectedOn} />;
  return status && <StatusPill tone={billStatusTone(status)}>{status}</StatusPill>;
}
