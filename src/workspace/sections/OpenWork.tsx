/*
 * Connects the page of one project to the workspace. It picks the invoices and bills that belong
 * to the project out of the shared lists, and turns the user's permissions into handlers that are
 * either passed or left undefined. Changes go through the work actions, and after an upload or a
 * start of billing the project is read again. A notice above the page tells when invoices or bills
 * failed to load.
 */
import { isLiveId } from '../../state/ids';
import { roleName } from '../../state/roles';
import type { PlatformWork } from '../../state/work';
import { WorkDetailPage } from '../../work/page/WorkDetailPage';
import { invoicesOfWork } from '../../work/work-facts';
import {
  addWorkComment,
  deleteWorkDocument,
  deleteWorkWithConfirm,
  mayManageWorks,
  refreshWork,
  saveOpenWorkAccess,
  workComments,
  workSaving,
} from '../actions/works';
import { FailedLists } from '../lists/FailedLists';
import { reload } from '../lists/loader';
import { companyRows, isArriving } from '../lists/shown';
import { showNotice } from '../notice';
import { openRequestBill } from '../overlays/open-request-bill';
import { personMay } from '../person';
import { go } from '../place/go';
import { openBillFromRecord, openDocumentFromRecord, openInvoiceFromRecord } from '../place/way-back';
import type { State } from '../state';
import { useHandle, useWorkspace } from '../workspace';

/**
 * Makes a selector that says why a figure can't be given: the role may not see the list, or the
 * list is still arriving or has failed, which gives a dash. Undefined means that the list can be
 * relied on, even when it is empty. For bills the permission asked for is view_bills, and it is
 * checked first, so a role without it reads the reason and not a dash.
 */
const unknown = (name: 'invoices' | 'bills') => (state: State) => {
  if (!personMay(state, `view_${name}`)) return `Your role cannot see ${name}.`;
  return isArriving(state, name) || state.lists[name].state === 'failed' ? '—' : undefined;
};

/** Connects the page of the open work. */
export function OpenWork({ work }: { work: PlatformWork }) {
  const w = useHandle();
  const { user, teamMembers } = useWorkspace(({ data }) => data);
  const getToken = useWorkspace(({ server }) => server?.getToken);
  const works = useWorkspace(({ lists }) => lists.works.value);
  const invoices = useWorkspace(({ lists }) => lists.invoices.value);
  const bills = useWorkspace(({ lists }) => lists.bills.value);
  const companies = useWorkspace(companyRows);
  const canManage = useWorkspace(mayManageWorks);
  const canSeeInvoices = useWorkspace((state) => personMay(state, 'view_invoices'));
  // Both conditions are needed: the project must have a live id, and the person must be allowed to
  // request bills.
  const canRequestBill = useWorkspace((state) => isLiveId(work.id) && personMay(state, 'request_bills'));
  // The key gives each project a page of its own, so state held inside the page does not pass from
  // one project to the next. The role is named on private projects alone. Without a token getter
  // the spread of workComments adds no props.
  return (
    <>
      <FailedLists
        lists={['invoices', 'bills']}
        title="Invoices or bills may be missing here"
        className="max-md:m-4 max-md:mb-0 md:mb-4"
      />
      <WorkDetailPage
        key={work.id}
        work={work}
        detailTab={useWorkspace(({ place }) => place.detailTab)}
        onDetailTab={(detailTab) => go(w, { detailTab })}
        onBack={() => go(w, { openWorkId: null })}
        onToast={(message) => showNotice(w, message, 'success')}
        accessRole={work.visibility === 'private' ? roleName(user.role) : undefined}
        accessUser={user}
        teamMembers={teamMembers}
        companies={companies}
        invoices={invoicesOfWork(work, invoices, works)}
        bills={bills.filter(({ workId }) => workId === work.id)}
        unknown={{ invoices: useWorkspace(unknown('invoices')), bills: useWorkspace(unknown('bills')) }}
        onOpenInvoice={canSeeInvoices ? (id) => openInvoiceFromRecord(w, id) : undefined}
        onOpenBill={(id) => openBillFromRecord(w, id)}
        onRequestBill={canRequestBill ? () => openRequestBill(w, { workId: work.id }) : undefined}
        onBillingActivated={() => {
          // Neither call is awaited, so the lists and the project are read side by side.
          reload(w, 'invoices', 'approvals');
          void refreshWork(w, work.id);
        }}
        onSaveAccess={(patch) => saveOpenWorkAccess(w, patch)}
        saving={canManage ? workSaving(w, work) : undefined}
        onDelete={() => deleteWorkWithConfirm(w, work.id)}
        onAddComment={(text) => addWorkComment(w, work, text)}
        {...(getToken && workComments(w, work.id, getToken))}
        onOpenDocument={(id) => openDocumentFromRecord(w, id)}
        onDeleteDocument={(id) => deleteWorkDocument(w, work, id)}
        onDocumentUploaded={({ isComplete }) => {
          // Reads the project again even when the upload was incomplete, because some of its files
          // may have been stored. The success notice waits for a complete one.
          void refreshWork(w, work.id);
          if (isComplete) showNotice(w, 'Document uploaded', 'success');
        }}
      />
    </>
  );
}
