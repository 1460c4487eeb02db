import { ArPanel } from '../../invoices/ArPanel';
import { invoiceRowFromApi } from '../../invoices/invoice-list';
import { takeCompany } from '../actions/companies';
import { reload, showAndReload, withSaved } from '../lists/loader';
import { invoicesShown, isArriving } from '../lists/shown';
import { showNotice } from '../notice';
import { personMay } from '../person';
import { openInvoiceFromRecord } from '../place/way-back';
import { useHandle, useWorkspace } from '../workspace';
import { useDirectory } from './use-directory';

/** Mounts the invoice editor or a drawer of the simulated ledger. */
export function InvoicePanel() {
  const w = useHandle();
  const panel = useWorkspace(({ invoicePanel }) => invoicePanel);
  const data = useWorkspace((state) => state.data);
  const { companies } = useDirectory();
  const works = useWorkspace(({ lists }) => lists.works.value);
  const invoices = useWorkspace((state) => (isArriving(state, 'invoices') ? undefined : invoicesShown(state)));
  const maySee = useWorkspace((state) => personMay(state, 'view_companies'));
  const mayManage = useWorkspace((state) => personMay(state, 'manage_companies'));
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
        invoices={invoices}
        customerRights={{ maySee, mayManage }}
        onClose={close}
        onApply={(applied, message) => {
          w.setState({ data: applied });
          showNotice(w, message);
        }}
        onToast={(message) => showNotice(w, message)}
        onLiveChanged={(saved = []) => {
          showAndReload(w, 'invoices', (invoices) => withSaved(invoices, saved.map(invoiceRowFromApi)));
          // A new invoice may have brought a new contact.
          reload(w, 'directory');
        }}
        onCompanyCreated={(company) => takeCompany(w, company)}
        onOpenInvoice={(id) => openInvoiceFromRecord(w, id)}
      />
    )
  );
}
