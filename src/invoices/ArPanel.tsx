/*
 * Picks the editor or one of four drawers by the mode of the request, and gives each the same
 * runner for its actions. When a run succeeds, its data and message are handed up first, then the
 * invoice it names is opened, and then the panel closes.
 */
import { ExceptionPanel } from '../sample-ledger/drawers/ExceptionPanel';
import { RecordPaymentPanel } from '../sample-ledger/drawers/RecordPaymentPanel';
import { ReminderPanel } from '../sample-ledger/drawers/ReminderPanel';
import { SendInvoicePanel } from '../sample-ledger/drawers/SendInvoicePanel';
import type { ArPanelRequest } from './ar-panel-request';
import type { InvoiceEditorProps } from './editor/editor';
import { InvoiceEditor } from './editor/InvoiceEditor';
import { useLedgerRun } from './use-ledger-run';

const DRAWERS = { send: SendInvoicePanel, remind: ReminderPanel, pay: RecordPaymentPanel, exception: ExceptionPanel };

/**
 * Leaves out the editor props that are set here, either from the request or from the ledger run.
 */
type ArPanelProps = Omit<InvoiceEditorProps, 'seed' | 'editingInvoiceId' | 'busy' | 'error' | 'onRun'> & {
  panel: ArPanelRequest;
};

/** Shows the panel that a request asks for, and runs that panel's actions on the simulated ledger. */
export function ArPanel({ panel, ...inputs }: ArPanelProps) {
  const { data, onClose, onApply, onOpenInvoice } = inputs;
  const run = useLedgerRun((result) => {
    onApply(result.data, result.message);
    if (result.invoiceId) onOpenInvoice(result.invoiceId);
    onClose();
  });
  if (panel.mode === 'create') return <InvoiceEditor {...inputs} {...run} seed={panel} />;
  if (panel.mode === 'edit')
    return <InvoiceEditor key={panel.invoiceId} {...inputs} {...run} editingInvoiceId={panel.invoiceId} />;
  // With create and edit handled above, the mode can only be a key of DRAWERS, and the request has
  // an invoiceId. The key remounts the drawer for another invoice, so that no input is carried
  // over.
  const Drawer = DRAWERS[panel.mode];
  return <Drawer key={panel.invoiceId} data={data} invoiceId={panel.invoiceId} onClose={onClose} {...run} />;
}
