import { liveId } from '../../state/ids';
import type { State, Workspace } from '../state';
import { go } from './go';
import type { BackTarget } from './place';
import { closeCompany, openBill, openCompany, openDocument, openInvoice, openWork, type Step } from './steps';

// Jumps from one record to another, and the way back from a document, invoice or bill to where it was opened.

/** The step that remembers the open company or project as the way back. It goes after the step that leaves it. */
const rememberBackTarget = (state: State): Step => ({ previewBack: backTargetOf(state) });

function backTargetOf({ place, lists, data }: State): BackTarget | null {
  const { nav, openCompanyId: companyId, openWorkId: workId } = place;
  // A company or project stays selected after its section is left. Only the one on the screen is a way back.
  if (companyId && (nav === 'companies' || (nav === 'money' && place.moneyDirectory))) {
    const company = [...lists.directory.value.companies, ...data.companies].find(({ id }) => id === companyId);
    const directory = nav === 'money' ? place.moneyDirectory : place.companyType;
    return {
      nav: directory === 'vendors' ? 'vendors' : 'companies',
      label: company?.name ?? 'Client',
      companyId,
      tab: place.companyTab,
    };
  }
  if (!workId || nav !== 'orders') return null;
  const work = [...lists.works.value, ...data.works].find(({ id }) => id === workId);
  return { nav: 'orders', label: work?.name ?? 'Project', workId, tab: place.detailTab };
}

export function goBackFromPreview(w: Workspace) {
  const { previewBack: target, companyType } = w.getState().place;
  if (!target) return;
  const close: Step = { previewBack: null, selectedInvoiceId: null, selectedBillId: null, openDocId: null };
  if (target.nav === 'orders') return go(w, close, openWork(target.workId, target.tab ?? 'documents'));
  go(w, close, openCompany(target.companyId), {
    openWorkId: null,
    companyTab: target.tab ?? 'documents',
    companyType: target.nav === 'vendors' ? 'vendors' : companyType,
  });
}

/** Opens a document from the page of a company or project. */
export const openDocumentFromRecord = (w: Workspace, id: number) =>
  go(w, openDocument(id), rememberBackTarget(w.getState()));

const leaveRecordFor = (w: Workspace, step: Step) =>
  go(w, closeCompany, { openWorkId: null }, step, rememberBackTarget(w.getState()));

export function openInvoiceFromRecord(w: Workspace, id: string) {
  const { nav, selectedInvoiceId } = w.getState().place;
  // The editor opens the invoice that it has saved. If that is open already, its way back stays.
  if (nav !== 'money' || selectedInvoiceId !== id) leaveRecordFor(w, openInvoice(id));
}

export const openBillFromRecord = (w: Workspace, id: string) => leaveRecordFor(w, openBill(id));

/** Opens a record that the server names by its type and number. An unknown type is taken for a company. */
export function openRecordBySubject(w: Workspace, type: string, serverId: number) {
  const id = liveId(serverId);
  if (type === 'bill') return go(w, openBill(id));
  if (type === 'invoice') return go(w, openInvoice(id));
  if (type === 'work') return go(w, openWork(id));
  go(w, openCompany(id), { companyType: w.getState().place.companyType === 'vendors' ? 'vendors' : 'clients' });
}
