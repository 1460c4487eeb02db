import { listBills } from '../../bills/bill-list';
import { deleteCompany, patchCompany, putCompanyAccess } from '../../companies/company-api';
import type { CompanyRecords } from '../../company-screens/detail/company-records';
import { listInvoices } from '../../invoices/invoice-list';
import { forgetTyped } from '../../kit/use-typed';
import { isolate } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError, emptyIfForbidden } from '../../lib/requests/api-error';
import { asShown } from '../../lib/requests/same-record';
import { addComment, deleteComment, editComment } from '../../records/comments/comment-api';
import type { PlatformCompany, PlatformContact } from '../../state/company';
import { isLiveId, liveId, liveNumber } from '../../state/ids';
import type { ArProfile } from '../../state/ledger';
import { type AccessPatch, canSeeShared, withAccess } from '../../state/sharing';
import { listWorks, toPlatformWork } from '../../work/work-list';
import { LISTS_WITH_COMPANY_NAMES, reload, showAndReload, withSaved } from '../lists/loader';
import { viewer } from '../lists/shown';
import { showNotice } from '../notice';
import { correct } from '../place/go';
import { closeCompany } from '../place/steps';
import type { Workspace } from '../state';
import { settleRecordChat } from './record-chats';
import { mentionsIn } from './requests';

type Change = (company: PlatformCompany) => PlatformCompany;

const changeSample = (w: Workspace, id: string, changed: Change) =>
  w.setState(({ data }) => {
    const companies = data.companies.map((company) => (company.id === id ? changed(company) : company));
    return { data: { ...data, companies } };
  });

/** Replaces a company in the directory. Does nothing if the directory was reloaded and no longer holds `before`. */
function replace(w: Workspace, before: PlatformCompany | undefined, after: PlatformCompany | undefined) {
  w.setState(({ lists }) => {
    const { directory } = lists;
    const companies = directory.value.companies.map((company) => (company === before && after ? after : company));
    return { lists: { ...lists, directory: { ...directory, value: { ...directory.value, companies } } } };
  });
}

const find = (w: Workspace, id: string) =>
  w.getState().lists.directory.value.companies.find((company) => company.id === id);

/**
 * Applies a change optimistically and rolls it back if the server refuses. Does not reload the list: bulk changes call
 * this once per company, and the caller reloads at the end.
 */
async function change(
  w: Workspace,
  id: string,
  changed: Change,
  send: (id: number, getToken: TokenGetter) => Promise<unknown>,
) {
  const { server } = w.getState();
  if (!server || !isLiveId(id)) return changeSample(w, id, changed);
  const before = find(w, id);
  const after = before && changed(before);
  replace(w, before, after);
  try {
    await send(liveNumber(id), server.getToken);
  } catch (failure) {
    replace(w, after, before);
    throw failure;
  }
}

/** Shows a refused change as a notice if the person has left the screen that would have shown the error. */
async function withLateFailureNotice(
  w: Workspace,
  answer: Promise<unknown>,
  companyId = w.getState().place.openCompanyId,
) {
  const { nav, openCompanyId } = w.getState().place;
  try {
    await answer;
  } catch (failure) {
    const now = w.getState().place;
    if (now.nav !== nav || now.openCompanyId !== openCompanyId) {
      const name = find(w, companyId ?? '')?.name ?? 'Not saved';
      showNotice(w, `${isolate(name)}: ${describeApiError(failure)}`, 'error');
    }
    throw failure;
  }
}

export const saveCompanyActive = (w: Workspace, id: string, active: boolean) =>
  change(
    w,
    id,
    (company) => ({ ...company, active }),
    (number, getToken) => patchCompany(number, { active }, getToken),
  );

export const saveContractor = (w: Workspace, id: string, isContractor: boolean) =>
  change(
    w,
    id,
    (company) => ({ ...company, isContractor }),
    (number, getToken) => patchCompany(number, { track_1099: isContractor }, getToken),
  );

export async function saveCompanyAccess(w: Workspace, id: string, patch: AccessPatch) {
  const shared = (company: PlatformCompany) => withAccess(company, patch, w.getState().data.teamMembers);
  const send = async (number: number, getToken: TokenGetter) => {
    await putCompanyAccess(number, patch, getToken);
    void settleRecordChat(w, 'company', id, find(w, id)?.name);
  };
  await withLateFailureNotice(w, change(w, id, shared, send), id);
}

/** Shows a new company at the head of the directory, before the directory has loaded again. */
export const putCompanyFirst = (w: Workspace, company: PlatformCompany) =>
  w.setState(({ lists, lists: { directory } }) => {
    const companies = [company, ...directory.value.companies.filter(({ id }) => id !== company.id)];
    return { lists: { ...lists, directory: { ...directory, value: { ...directory.value, companies } } } };
  });

/** Stores a company that the server has just returned, and reloads the directory. */
export function takeCompany(w: Workspace, company?: PlatformCompany) {
  if (!company) return reload(w, 'directory');
  const before = find(w, company.id);
  showAndReload(w, 'directory', ({ companies, contacts }) => ({
    companies: withSaved(companies, [company]),
    contacts,
  }));
  if (before && before.name !== company.name) reload(w, ...LISTS_WITH_COMPANY_NAMES);
}

/** Stores a contact that the server has just returned, and reloads the directory. */
export function takeContact(w: Workspace, contact: PlatformContact) {
  showAndReload(w, 'directory', ({ companies, contacts }) => {
    const isNew = contacts.every(({ id }) => id !== contact.id);
    // The first contact of a vendor is proposed for its login, so a new one goes last.
    return { companies, contacts: isNew ? [...contacts, contact] : withSaved(contacts, [contact]) };
  });
}

/** Whether a colleague has given a company something since it was shown, which would be deleted with it. */
async function hasMoreToLose(w: Workspace, id: string, { works, invoices, bills }: CompanyRecords) {
  const state = w.getState();
  const { getToken } = serverOf(w);
  const companyId = liveNumber(id);
  const isNewIn = (list: CompanyRecords['works' | 'invoices' | 'bills'], rowId: number) =>
    list.status === 'ready' && list.rows.every((one) => one.id !== liveId(rowId));
  const [worksNow, invoicesNow, billsNow] = await Promise.all([
    listWorks(getToken).catch(emptyIfForbidden),
    listInvoices(getToken).catch(emptyIfForbidden),
    listBills(getToken).catch(emptyIfForbidden),
  ]);
  const worksOfCompany = worksNow.filter((row) => row.company_id === companyId);
  const worksInSight = worksOfCompany.filter((row) => canSeeShared(toPlatformWork(row), viewer(state)));
  const invoicesOfCompany = invoicesNow.filter((row) => row.company_id === companyId);
  const billsOfCompany = billsNow.filter((row) => row.supplier_id === companyId);
  return (
    worksInSight.some((row) => isNewIn(works, row.id)) ||
    invoicesOfCompany.some((row) => isNewIn(invoices, row.id)) ||
    billsOfCompany.some((row) => isNewIn(bills, row.id))
  );
}

async function deleteAsShown(w: Workspace, id: string, shown: CompanyRecords) {
  await asShown({
    shown: false,
    read: () => hasMoreToLose(w, id, shown),
    sees: (hasMore) => hasMore,
    show: () => reload(w, ...LISTS_WITH_COMPANY_NAMES),
    what: 'This company',
  });
  await deleteCompany(liveNumber(id), serverOf(w).getToken);
}

export async function removeCompany(w: Workspace, id: string, shown: CompanyRecords) {
  await withLateFailureNotice(w, deleteAsShown(w, id, shown), id);
  // Replaces the history entry, so that Back does not lead to the deleted company.
  if (w.getState().place.openCompanyId === id) correct(w, closeCompany);
  forgetTyped(`company ${id}`);
  showAndReload(w, 'directory', ({ companies, contacts }) => ({
    companies: companies.filter((company) => company.id !== id),
    contacts,
  }));
  // Its projects, invoices and bills went with it.
  reload(w, ...LISTS_WITH_COMPANY_NAMES);
}

/** Changes a company of the sample workspace, and its name on its projects. */
export function saveSampleCompany(w: Workspace, id: string, changes: Partial<PlatformCompany>) {
  changeSample(w, id, (company) => ({ ...company, ...changes }));
  const { name } = changes;
  if (name === undefined) return;
  w.setState(({ data }) => {
    const works = data.works.map((work) => (work.companyId === id ? { ...work, companyName: name } : work));
    return { data: { ...data, works } };
  });
}

export async function addCompanyComment(w: Workspace, companyId: string, body: string) {
  await withLateFailureNotice(
    w,
    addComment('company', liveNumber(companyId), body, serverOf(w).getToken, mentionsIn(w, body)),
  );
  reload(w, 'companyComments');
  showNotice(w, 'Comment posted', 'success');
}

// A company's page also shows the comments on its projects.

export async function editCompanyComment(w: Workspace, id: number, body: string) {
  await withLateFailureNotice(w, editComment(id, body, serverOf(w).getToken, mentionsIn(w, body)));
  reload(w, 'companyComments', 'works');
}

export async function deleteCompanyComment(w: Workspace, id: number) {
  await withLateFailureNotice(w, deleteComment(id, serverOf(w).getToken));
  reload(w, 'companyComments', 'works');
}

function serverOf(w: Workspace) {
  const { server } = w.getState();
  if (!server) throw new Error('The sample workspace has no server');
  return server;
}

/** Saves a client's billing defaults in the simulated ledger, whose code loads only now. */
export async function saveCompanyArProfile(w: Workspace, profile: ArProfile) {
  const { saveArProfile } = await import('../../sample-ledger/profile');
  const { data, message } = saveArProfile(w.getState().data, profile);
  w.setState({ data });
  showNotice(w, message);
}
