import { canSubmitBillFor } from '../../bills/bill-rules';
import { RequestBillDialog } from '../../bills/request/RequestBillDialog';
import { isVendor } from '../../companies/company-rules';
import { useIsMounted } from '../../kit/use-saving';
import { reload } from '../lists/loader';
import { worksShown } from '../lists/shown';
import { isMember, personMay } from '../person';
import { go } from '../place/go';
import { closeCompany, openMoneyDirectory } from '../place/steps';
import { useHandle, useWorkspace } from '../workspace';
import { useDirectory } from './use-directory';

/** Mounts the dialog that requests or logs a bill. */
export function RequestBill() {
  const w = useHandle();
  const isOpen = useIsMounted();
  const request = useWorkspace((state) => state.billRequestDialog);
  const server = useWorkspace((state) => state.server);
  const works = useWorkspace(worksShown);
  const { companies, contacts } = useDirectory();
  const mayAddVendor = useWorkspace((state) => personMay(state, 'manage_companies'));
  const hidesVendors = useWorkspace((state) => isMember(state) && !personMay(state, 'view_companies'));
  if (!request || !server) return null;
  const { openBills, ...preset } = request;
  const vendors = companies
    .filter((company) => isVendor(company) && (!preset.own || canSubmitBillFor(server.me.user, company.id, contacts)))
    .map(({ id, name, billingAddress }) => ({
      id,
      name,
      billingAddress,
      emails: contacts.flatMap(({ companyId, email }) => (companyId === id && email.trim() ? email : [])),
    }));
  return (
    <RequestBillDialog
      {...preset}
      vendors={vendors}
      hidesVendors={hidesVendors}
      mayAddVendor={mayAddVendor}
      works={works}
      getToken={server.getToken}
      onVendorCreated={() => reload(w, 'directory')}
      onSent={() => {
        reload(w, 'bills');
        // Whoever cancelled the dialog while it was sending is doing something else by now.
        if (openBills && isOpen.current) go(w, closeCompany, openMoneyDirectory('bills', null));
      }}
      onClose={() => {
        w.setState({ billRequestDialog: null });
        // A try that failed halfway has left its request, without `onSent`.
        reload(w, 'bills');
      }}
    />
  );
}
