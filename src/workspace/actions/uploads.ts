import type { ContinueFlowRequest } from '../../documents/new/NewDocumentAssistant';
import { isolate } from '../../lib/formats/names';
import type { PermissionKey } from '../../state/roles';
import { derived } from '../derived';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { openNewCompany } from '../overlays/open-new-company';
import { openRequestBill } from '../overlays/open-request-bill';
import { personMay } from '../person';
import { go } from '../place/go';
import { openClients, openMoneyDirectory, openVendors } from '../place/steps';
import type { Workspace } from '../state';
import { openExpenseWizard } from './expenses';

/** Reloads what the new-document assistant may have created: documents, and a company or project for them. */
export function reloadAfterUpload(w: Workspace) {
  w.setState(({ documentsReload }) => ({ documentsReload: documentsReload + 1 }));
  reload(w, 'directory', 'works');
}

/** A company is created from one contract. The notice says so when there are more files. */
function createFromContract(w: Workspace, audience: 'clients' | 'vendors', [contract, another]: File[]) {
  const isVendor = audience === 'vendors';
  const kind = isVendor ? 'vendor' : 'client';
  if (personMay(w.getState(), isVendor ? 'view_bills' : 'view_invoices')) {
    go(w, openMoneyDirectory(isVendor ? 'bills' : 'receivables', audience));
  } else {
    go(w, isVendor ? openVendors : openClients);
  }
  openNewCompany(w, { audience, seedContractFile: contract });
  const notice = `Opening ${kind} create from contract`;
  const only = `Only ${isolate(contract?.name ?? '')} is taken along: add the other files to the ${kind} afterwards.`;
  showNotice(w, another ? `${notice}. ${only}` : notice);
}

type Flow = { right?: PermissionKey; start: (w: Workspace, files: File[]) => void };

/** The dialogs that take over from the new-document assistant, and the right that their request needs. */
const FLOWS: Record<ContinueFlowRequest['type'], Flow> = {
  ar_contract: { right: 'manage_companies', start: (w, files) => createFromContract(w, 'clients', files) },
  ap_contract: { right: 'manage_companies', start: (w, files) => createFromContract(w, 'vendors', files) },
  receipt: {
    right: 'manage_bills',
    start(w, seedFiles) {
      go(w, openExpenseWizard({ seedFiles }));
      showNotice(w, 'Opening expense report from receipt');
    },
  },
  bill: {
    right: 'request_bills',
    start(w, seedFiles) {
      go(w, openMoneyDirectory('bills', null));
      openRequestBill(w, { openBills: true, seedFiles });
    },
  },
};

/** The types that another dialog takes over. Whoever lacks the right for one stores the file as a document. */
export const continuedTypes = derived([({ server }) => server], (server) =>
  Object.entries(FLOWS).flatMap(([type, { right }]) => (!right || personMay({ server }, right) ? [type] : [])),
);

export const continueAfterUpload = (w: Workspace, { type, files }: ContinueFlowRequest) => FLOWS[type].start(w, files);
