import { ExceptionPanel } from '../receivables/drawers/ExceptionPanel';
import { RecordPaymentPanel } from '../receivables/drawers/RecordPaymentPanel';
import { ReminderPanel } from '../receivables/drawers/ReminderPanel';
import { SendInvoicePanel } from '../receivables/drawers/SendInvoicePanel';
import type { PlatformData } from '../state/data';
import type { ArPanelRequest } from './ar-panel-request';
import { useLedgerRun } from './use-ledger-run';

const DRAWERS = { send: SendInvoicePanel, remind: ReminderPanel, pay: RecordPaymentPanel, exception: ExceptionPanel };

type ArPanelProps = {
  data: PlatformData;
  panel: ArPanelRequest;
  onClose: () => void;
  onApply: (data: PlatformData, message: string) => void;
  onOpenInvoice: (invoiceId: string) => void;
};

/** Shows the panel that a request asks for, and runs that panel's actions on the simulated ledger. */
export function ArPanel({ panel, ...inputs }: ArPanelProps) {
  const { data, onClose, onApply, onOpenInvoice } = inputs;
  const run = useLedgerRun((result) => {
    onApply(result.data, result.message);
    if (result.invoiceId) onOpenInvoice(result.invoiceId);
    onClose();
  });
  if (panel.mode === 'create' || panel.mode === 'edit') return null;
  const Drawer = DRAWERS[panel.mode];
  return <Drawer key={panel.invoiceId} data={data} invoiceId={panel.invoiceId} onClose={onClose} {...run} />;
}
