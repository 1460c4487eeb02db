import { deleteFile } from '../../files/file-api';
import { DOCUMENTS_MAY_GO } from '../../files/stored-file';
import { confirmDelete } from '../../kit/pop-ups/ask';
import { forgetTyped } from '../../kit/use-typed';
import { isolate } from '../../lib/formats/names';
import { localToday } from '../../lib/formats/now';
import type { TokenGetter } from '../../lib/requests/api';
import { asShown } from '../../lib/requests/same-record';
import { ifThere } from '../../lib/requests/writes';
import { addComment, deleteComment, editComment } from '../../records/comments/comment-api';
import { liveNumber } from '../../state/ids';
import { can, normalizeRole, roleName } from '../../state/roles';
import { type AccessPatch, withAccess } from '../../state/sharing';
import { updateWork } from '../../state/updates';
import type { PlatformWork } from '../../state/work';
import { billingNote, mayChangeBilling } from '../../work/billing/after-edit';
import { getBillingSchedule } from '../../work/billing/billing-api';
import { changedWorkBody } from '../../work/edited-body';
import type { WorkSaving } from '../../work/page/work-form';
import { addSampleComment } from '../../work/sample-steps';
import { deleteWork, getWork, patchWork, putWorkAccess, type WorkBody } from '../../work/work-api';
import { currencyOf } from '../../work/work-facts';
import { toPlatformWork } from '../../work/work-list';
import { showFound } from '../lists/change-list';
import { refreshRow, reload, showAndReload, withSaved } from '../lists/loader';
import { showNotice } from '../notice';
import { personMay } from '../person';
import { correct, go } from '../place/go';
import { openMoneyTab } from '../place/steps';
import type { State, Workspace } from '../state';
import { settleRecordChat } from './record-chats';
import { changeSample, mentionsIn, succeeds, tokenFor, withFailureNotice } from './requests';

export const mayManageWorks = (state: State) =>
  state.server ? personMay(state, 'manage_works') : can(normalizeRole(state.data.user.role), 'manage_works');

/** Whether the person may change a work. If not, a notice tells them so. */
export function checkWorkRole(w: Workspace, work: PlatformWork) {
  const state = w.getState();
  if (work.visibility !== 'private' || mayManageWorks(state)) return true;
  showNotice(w, `Your role (${roleName(state.data.user.role)}) can view this work, not change it.`);
  return false;
}

const findWork = (w: Workspace, id: string) => w.getState().lists.works.value.find((work) => work.id === id);

/** Shows a work that the server has just returned, and reloads the others behind it. */
export const takeWork = (w: Workspace, work: PlatformWork) =>
  showAndReload(w, 'works', (works) => withSaved(works, [work]));

/** Shows what has been added to a work or taken out of it, and reloads the others behind it. */
export async function refreshWork(w: Workspace, id: string | null) {
  const getToken = id && tokenFor(w, id);
  if (!getToken) return reload(w, 'works');
  await refreshRow(w, 'works', id, async () => toPlatformWork(await getWork(liveNumber(id), getToken)));
}

export async function sendWorkChanges(w: Workspace, id: string, body: WorkBody, getToken: TokenGetter) {
  takeWork(w, toPlatformWork(await patchWork(liveNumber(id), body, getToken)));
}

/** Reads and saves the details of the open work. */
export const workSaving = (w: Workspace, work: PlatformWork): WorkSaving => ({
  async read() {
    const getToken = tokenFor(w, work.id);
    return getToken ? toPlatformWork(await getWork(liveNumber(work.id), getToken)) : work;
  },
  async send(changes, stored) {
    const getToken = tokenFor(w, work.id);
    if (!getToken) return changeSample(w, (data) => updateWork(data, work.id, (now) => ({ ...now, ...changes })));
    if (Object.keys(changes).length === 0) return;
    // The project is saved whether or not its schedule can be read.
    const readSchedule = async () =>
      mayChangeBilling(changes) ? getBillingSchedule(liveNumber(work.id), getToken).catch(() => null) : null;
    const before = await readSchedule();
    await sendWorkChanges(w, work.id, changedWorkBody(changes, stored), getToken);
    const after = (await readSchedule()) ?? before;
    const currency = currencyOf(work.companyId, w.getState().lists.directory.value.companies);
    const note = after && billingNote({ changes, stored }, before ?? after, after, localToday(), currency);
    if (note) showNotice(w, note);
  },
});

/** Rejects when the server refuses, so that a change of many works can count its failures. */
export async function saveWorkAccess(w: Workspace, id: string, patch: AccessPatch) {
  const shared = (work: PlatformWork) => withAccess(work, patch, w.getState().data.teamMembers);
  const getToken = tokenFor(w, id);
  if (!getToken) return changeSample(w, (data) => updateWork(data, id, shared));
  await withFailureNotice(w, putWorkAccess(liveNumber(id), patch, getToken));
  showAndReload(w, 'works', (works) => works.map((work) => (work.id === id ? shared(work) : work)));
  void settleRecordChat(w, 'work', id, findWork(w, id)?.name);
}

export async function saveOpenWorkAccess(w: Workspace, patch: AccessPatch) {
  const { openWorkId } = w.getState().place;
  // The failure has been shown as a notice.
  if (openWorkId) await saveWorkAccess(w, openWorkId, patch).catch(() => {});
}

export async function addWorkComment(w: Workspace, work: PlatformWork, text: string) {
  if (!checkWorkRole(w, work)) throw new Error('The role may not change this work');
  const getToken = tokenFor(w, work.id);
  if (!getToken) return changeSample(w, (data) => addSampleComment(data, work.id, text));
  await withFailureNotice(w, addComment('work', liveNumber(work.id), text, getToken, mentionsIn(w, text)));
  void refreshWork(w, work.id);
}

export const workComments = (w: Workspace, workId: string, getToken: TokenGetter) => ({
  async onEditComment(id: number, text: string) {
    await withFailureNotice(w, editComment(id, text, getToken, mentionsIn(w, text)));
    void refreshWork(w, workId);
  },
  async onDeleteComment(id: number) {
    await withFailureNotice(w, deleteComment(id, getToken));
    void refreshWork(w, workId);
  },
});

/** What goes with a deleted work. */
const contentOf = ({ name, stage, value, payment, documents, comments }: PlatformWork) => [
  name,
  stage,
  value,
  payment,
  documents.map(({ id }) => id),
  comments.map(({ id }) => id),
];

async function deleteAsShown(w: Workspace, shown: PlatformWork, getToken: TokenGetter) {
  const id = liveNumber(shown.id);
  await asShown({
    shown,
    read: () => ifThere(getWork(id, getToken).then(toPlatformWork)),
    sees: contentOf,
    show: (now) => showFound(w, 'works', shown.id, now),
    what: 'This work',
  });
  await deleteWork(id, getToken);
}

export async function deleteWorkWithConfirm(w: Workspace, id: string) {
  const getToken = tokenFor(w, id);
  const shown = findWork(w, id);
  if (!getToken || !shown) return;
  const name = shown.name ? isolate(shown.name) : 'this work';
  if (!(await confirmDelete(name, shown.documents.length > 0 ? DOCUMENTS_MAY_GO : ''))) return;
  if (!(await succeeds(w, deleteAsShown(w, shown, getToken)))) return;
  // Replaces the history entry, so that Back does not lead to the deleted work.
  if (w.getState().place.openWorkId === id) correct(w, { openWorkId: null });
  forgetTyped(`work ${id}`);
  showAndReload(w, 'works', (works) => works.filter((work) => work.id !== id));
  showNotice(w, 'Work deleted', 'success');
}

export async function deleteWorkDocument(w: Workspace, work: PlatformWork, documentId: string) {
  const getToken = w.getState().server?.getToken;
  const name = work.documents.find(({ id }) => id === documentId)?.name;
  if (!getToken || !(await confirmDelete(name ? isolate(name) : 'this document'))) return;
  const isDeleted = await succeeds(w, deleteFile(Number(documentId), getToken));
  void refreshWork(w, work.id);
  if (isDeleted) showNotice(w, 'Document deleted', 'success');
}

export function createInvoiceForWork(w: Workspace, workId: string) {
  const companyId = findWork(w, workId)?.companyId;
  go(w, openMoneyTab('receivables'));
  w.setState({ invoicePanel: { mode: 'create', companyId, workId } });
}
