import { ArPanel } from '../../invoices/ArPanel';
import { putCompanyFirst } from '../actions/companies';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { openInvoiceFromRecord } from '../place/way-back';
import { useHandle, useWorkspace } from '../workspace';

/** Mounts the invoice editor or a drawer of the simulated ledger. */
export function InvoicePanel() {
  const w = useHandle();
  const panel = useWorkspace(({ invoicePanel }) => invoicePanel);
  const data = useWorkspace((state) => state.data);
  const companies = useWorkspace(({ lists }) => lists.directory.value.companies);
  const works = useWorkspace(({ lists }) => lists.works.value);
  function close() {
    // An action can end after its panel was closed, and must not close a panel that was opened since.
    if (w.getState().invoicePanel === panel) w.setState({ invoicePanel: null });
  }
  return (
    panel && (
      <ArPanel
        data={data}
        panel={panel}
        liveCompanies={companies}
        liveWorks={works}
        onClose={close}
        onApply={(applied, message) => {
          w.setState({ data: applied });
          showNotice(w, message);
        }}
        onToast={(message) => showNotice(w, message)}
        onLiveChanged={() => reload(w, 'invoices', 'directory')}
        onCompanyCreated={(company) => {
          putCompanyFirst(w, company);
          reload(w, 'directory');
        }}
        onOpenInvoice={(id) => openInvoiceFromRecord(w, id)}
      />
    )
  );
}
