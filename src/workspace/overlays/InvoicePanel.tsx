import { ArPanel } from '../../invoices/ArPanel';
import { showNotice } from '../notice';
import { openInvoiceFromRecord } from '../place/way-back';
import { useHandle, useWorkspace } from '../workspace';

/** Mounts the invoice editor or a drawer of the simulated ledger. */
export function InvoicePanel() {
  const w = useHandle();
  const panel = useWorkspace(({ invoicePanel }) => invoicePanel);
  const data = useWorkspace((state) => state.data);
  function close() {
    // An action can end after its panel was closed, and must not close a panel that was opened since.
    if (w.getState().invoicePanel === panel) w.setState({ invoicePanel: null });
  }
  return (
    panel && (
      <ArPanel
        data={data}
        panel={panel}
        onClose={close}
        onApply={(applied, message) => {
          w.setState({ data: applied });
          showNotice(w, message);
        }}
        onOpenInvoice={(id) => openInvoiceFromRecord(w, id)}
      />
    )
  );
}
