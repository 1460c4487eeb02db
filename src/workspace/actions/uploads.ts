import type { ContinueFlowRequest } from '../../documents/new/NewDocumentAssistant';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { openNewCompany } from '../overlays/open-new-company';
import { openRequestBill } from '../overlays/open-request-bill';
import { may } from '../person';
import { go } from '../place/go';
import { openClients, openMoneyDirectory, openVendors } from '../place/steps';
import type { State, Workspace } from '../state';
import { openExpenseWizard } from './expenses';

/** Reloads what the new-document assistant may have created: documents, and a company or project for them. */
export function reloadAfterUpload(w: Workspace) {
  w.setState(({ documentsReload }) => ({ documentsReload: documentsReload + 1 }));
  reload(w, 'directory', 'works');
}

function createFromContract(w: Workspace, audience: 'clients' | 'vendors', seedContractFile?: File) {
  const isVendor = audience === 'vendors';
  if (may(w.getState(), isVendor ? 'view_vendors' : 'view_invoices')) {
    go(w, openMoneyDirectory(isVendor ? 'bills' : 'receivables', audience));
  } else {
    go(w, isVendor ? openVendors : openClients);
  }
  openNewCompany(w, { audience, seedContractFile });
  showNotice(w, isVendor ? 'Opening vendor create from contract' : 'Opening client create from contract');
}

/** The dialogs that take over from the new-document assistant. */
const FLOWS: Record<ContinueFlowRequest['type'], (w: Workspace, files: File[]) => void> = {
  ar_contract: (w, [contract]) => createFromContract(w, 'clients', contract),
  ap_contract: (w, [contract]) => createFromContract(w, 'vendors', contract),
  receipt(w, seedFiles) {
    go(w, openExpenseWizard({ seedFiles }));
    showNotice(w, 'Opening expense report from receipt');
  },
  bill(w, seedFiles) {
    go(w, openMoneyDirectory('bills', null));
    openRequestBill(w, { openBills: true, seedFiles });
  },
};

const ALL_TYPES = Object.keys(FLOWS);
const WITHOUT_CONTRACTS = ALL_TYPES.filter((type) => !type.endsWith('_contract'));

/** The types that another dialog takes over. A person who may not create companies stores a contract as a document. */
export const continuedTypes = (state: State) => (may(state, 'manage_companies') ? ALL_TYPES : WITHOUT_CONTRACTS);

export const continueAfterUpload = (w: Workspace, { type, files }: ContinueFlowRequest) => FLOWS[type](w, files);
