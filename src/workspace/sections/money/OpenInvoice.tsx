/*
 * Joins the invoice detail page to the workspace: state goes in as props, and the page's events
 * come back as moves, reloads, notices or decisions. The page gets its invoice by id, while the
 * workspace list supplies the status and the reload token.
 */
import { InvoiceDetail } from '../../../invoices/detail/InvoiceDetail';
import { liveNumber } from '../../../state/ids';
import { decideApprovalFromShell } from '../../actions/approvals';
import { editInvoice, mayManageInvoices } from '../../actions/invoices';
import { reload } from '../../lists/loader';
import { openInvoiceShown } from '../../lists/shown';
import { showNotice } from '../../notice';
import { personMay } from '../../person';
import { takeEntry } from '../../place/entry';
import { go } from '../../place/go';
import { openCompany, openWork } from '../../place/steps';
import { goBackFromPreview } from '../../place/way-back';
import { useHandle, useWorkspace } from '../../workspace';

/** Connects the page of the open invoice. */
export function OpenInvoice({ id }: { id: string }) {
  const w = useHandle();
  const { user, teamMembers } = useWorkspace(({ data }) => data);
  // When set, it supplies the label of the back button and sends Back through goBackFromPreview.
  // Otherwise Back clears the selection, which returns to the list.
  const previewBack = useWorkspace(({ place }) => place.previewBack);
  // True only for the invoice named in the entry, so another invoice opened meanwhile gets no
  // takeFinishPayingRequest and cannot use up the request.
  const isAskedToRemind = useWorkspace(({ entry }) => entry.finishPayingInvoiceId === id);
  // The detail page and the milestone key use this form, while editInvoice and the entry
  // comparison use the string id. An invoiceId of 12 gives the approval key "milestone-12".
  const invoiceId = liveNumber(id);
  // hasPaper is false only for status "Approved". An invoice missing from the list has an
  // undefined status and so counts as having paper.
  return (
    <InvoiceDetail
      invoiceId={invoiceId}
      reloadToken={useWorkspace(({ lists }) => lists.invoices.asked)}
      hasPaper={useWorkspace((state) => openInvoiceShown(state)?.status !== 'Approved')}
      backLabel={previewBack?.label}
      onBack={() => (previewBack ? goBackFromPreview(w) : go(w, { selectedInvoiceId: null }))}
      onChanged={() => reload(w, 'invoices')}
      onApprovalsChanged={() => reload(w, 'approvals')}
      onEdit={() => editInvoice(w, id)}
      onToast={(message) => showNotice(w, message)}
      canManage={useWorkspace(mayManageInvoices)}
      canApprove={useWorkspace((state) => personMay(state, 'approve_invoices'))}
      teamMembers={teamMembers}
      accessUser={user}
      accessMembers={teamMembers}
      onApproveMilestone={() => decideApprovalFromShell(w, `milestone-${invoiceId}`, 'approved')}
      onOpenCompany={(companyId) => go(w, openCompany(companyId))}
      onOpenWork={(workId) => go(w, openWork(workId))}
      takeFinishPayingRequest={isAskedToRemind ? () => takeEntry(w, 'finishPayingInvoiceId') : undefined}
    />
  );
}
