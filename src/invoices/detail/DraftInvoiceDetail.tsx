/*
 * Shows an invoice before it is issued and offers the steps that its status and the user's rights
 * allow. In review, those are deciding, asking again and deleting; otherwise they are sending or
 * asking for approval, approving a milestone, editing and deleting. The shared detail object
 * carries the invoice, the rights, the saving state and the function that opens dialogs, so the
 * parts below hold no state of their own. Refusals and requests open a dialog first, while the
 * approve buttons call their action directly.
 */
import type { ReactNode } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { BellIcon } from '../../kit/icons';
import { Note } from '../../kit/Note';
import type { PillTone } from '../../kit/StatusPill';
import type { InvoiceRecord, InvoiceRecordStatus } from '../invoice-record';
import { ActionGrid, DeleteInvoiceButton, InvoicePage, type ViewProps } from './InvoicePage';
import { approve, approveMilestone, type Detail, openSubmission } from './invoice-actions';
import { approvalSentTo, approveButtonLabel, isMilestone, needsApproval, pendingApproverNames } from './invoice-facts';

/**
 * Statuses without an entry are shown in the neutral tone.
 */
const TONES: Partial<Record<InvoiceRecordStatus, PillTone>> = { rejected: 'danger', changes_requested: 'warning' };

type DraftActionsProps = { detail: Detail; onEdit?: () => void; onApproveMilestone?: () => unknown };
type DraftInvoiceDetailProps = ViewProps & DraftActionsProps & { ownerRow: ReactNode; canApprove: boolean };

/** An invoice that is being prepared or approved. */
export function DraftInvoiceDetail({ canApprove, onEdit, onApproveMilestone, ...page }: DraftInvoiceDetailProps) {
  // Read from page instead of being split off, because page is passed on whole and must still
  // contain detail.
  const { detail } = page;
  const { invoice } = detail;
  // The invoice's own can_decide comes first: a false there hides the decision even if canApprove
  // is true. canApprove counts only when can_decide is null or absent.
  return (
    <InvoicePage
      {...page}
      title={invoice.number || 'Draft'}
      tone={TONES[invoice.status] ?? 'neutral'}
      actions={
        invoice.status === 'in_review' ? (
          <ReviewActions detail={detail} mayDecide={invoice.can_decide ?? canApprove} />
        ) : (
          <DraftActions detail={detail} onEdit={onEdit} onApproveMilestone={onApproveMilestone} />
        )
      }
      activityFooter={
        <p className="flex gap-2 text-ink-3 text-xs">
          <BellIcon size={14} className="mt-0.5 shrink-0" />
          The reminders of its template are added when the invoice is issued.
        </p>
      }
    />
  );
}

/**
 * Deciding and managing are separate rights. Someone who manages but may not decide can ask again,
 * while someone who may decide gets the decision buttons instead. Deleting depends on can_delete
 * alone, so it can appear for either.
 */
function ReviewActions({ detail, mayDecide }: { detail: Detail; mayDecide: boolean }) {
  const { invoice, canManage, saving, open } = detail;
  return (
    <div className="grid grid-cols-1 gap-2">
      {mayDecide && (
        <>
          <PrimaryButton
            className="h-auto! min-h-8 py-1.5 max-md:min-h-10"
            disabled={saving.busy}
            onClick={() => approve(detail)}
          >
            <span className="whitespace-normal [overflow-wrap:anywhere]">{approveButtonLabel(invoice)}</span>
          </PrimaryButton>
          <ActionGrid>
            <RefusalButtons detail={detail} target="invoice" />
          </ActionGrid>
        </>
      )}
      <ApprovalWaitingNote invoice={invoice} />
      <ActionGrid>
        {canManage && !mayDecide && (
          <SecondaryButton disabled={saving.busy} onClick={() => open({ is: 'ask-approval' })}>
            Ask again
          </SecondaryButton>
        )}
        {invoice.can_delete && <DeleteInvoiceButton detail={detail} />}
      </ActionGrid>
    </div>
  );
}

function ApprovalWaitingNote({ invoice }: { invoice: InvoiceRecord }) {
  // Also stands in for the list of addressees below when that list is empty, so both sentences
  // name somebody.
  const waiting = pendingApproverNames(invoice).join(', ') || 'someone';
  return (
    <Note>
      <span className="block">Waiting on {waiting}.</span>
      <span className="block text-ink-2">Submitted to {approvalSentTo(invoice).join(', ') || waiting}.</span>
    </Note>
  );
}

/**
 * Both buttons only open the decision dialog. The target tells it whether an invoice in review or
 * a milestone is being refused.
 */
const RefusalButtons = ({ detail: { saving, open }, target }: { detail: Detail; target: 'invoice' | 'milestone' }) => (
  <>
    <SecondaryButton
      disabled={saving.busy}
      onClick={() => open({ is: 'decision', refusal: 'changes_requested', target })}
    >
      Request changes
    </SecondaryButton>
    <SecondaryButton disabled={saving.busy} onClick={() => open({ is: 'decision', refusal: 'rejected', target })}>
      Reject
    </SecondaryButton>
  </>
);

function DraftActions({ detail, onEdit, onApproveMilestone }: DraftActionsProps) {
  const { invoice, canManage, saving } = detail;
  const { me } = useAuth();
  // Only the user named on the milestone counts as its approver; while nobody is known to be
  // signed in, there is none.
  const isApprover = me && isMilestone(invoice) && invoice.milestone_approver_user_id === me.user.id;
  // Stays undefined without a handler from the parent, and the button below then falls back to
  // sending or asking for approval.
  const decide = isApprover ? onApproveMilestone : undefined;
  function edit() {
    // What was refused is about to be corrected.
    saving.setError(null);
    onEdit?.();
  }
  // Past this point a user who may not manage must be able to decide. The refusal buttons below
  // rely on that: they test only for the missing right to manage. An approver who also manages
  // gets Approve and, given a handler, Edit, but no refusal buttons.
  if (!canManage && !decide) return null;
  // Sets both the label and the dialog of the main button, so that the two agree.
  const isAsking = needsApproval(invoice);
  return (
    <div className="grid grid-cols-1 gap-2">
      <ActionGrid>
        {decide ? (
          <PrimaryButton disabled={saving.busy} onClick={() => approveMilestone(detail, decide)}>
            Approve
          </PrimaryButton>
        ) : (
          <PrimaryButton
            disabled={saving.busy}
            onClick={() => openSubmission(detail, isAsking ? { is: 'ask-approval' } : { is: 'mail', kind: 'invoice' })}
          >
            {isAsking ? 'Ask for approval' : 'Send'}
          </PrimaryButton>
        )}
        {!canManage && <RefusalButtons detail={detail} target="milestone" />}
        {canManage && onEdit && <SecondaryButton onClick={edit}>Edit</SecondaryButton>}
      </ActionGrid>
      {isMilestone(invoice) && (
        <Note>
          {decide
            ? 'This milestone waits for your approval. It is not emailed to the client from here.'
            : 'This milestone waits for approval. It is not emailed to the client from here.'}
        </Note>
      )}
      {canManage && invoice.can_delete && <DeleteInvoiceButton detail={detail} />}
    </div>
  );
}
