/*
 * Holds the dialogs in which an invoice is sent for approval, refused or voided. Each keeps its
 * own busy and error state through useSaving and closes once its save is done. Before writing,
 * each has the invoice read again, and the step stops if a colleague has changed it meanwhile.
 * Afterwards the screen is told through the callbacks of the detail object, so that the invoice,
 * the lists and the approvals catch up.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { joinEmailList } from '../../lib/formats/email-list';
import { BLANK_EMAIL, EmailComposeDialog } from '../../records/email/EmailComposeDialog';
import { plainMessage } from '../../records/email/placeholders';
import { formatInvoiceMoney } from '../../state/currencies';
import type { ApprovalRule, TeamMember } from '../../state/data';
import { decideApproval } from '../../team/approval-api';
import { getApprovalChain } from '../../team/approval-chain-list';
import type { InvoiceRecord } from '../invoice-record';
import { type Refusal, refuseInvoice, voidInvoice } from './detail-api';
import {
  type Detail,
  ensurePaymentAccount,
  ensureShown,
  reloadingOnConflict,
  reportMoved,
  submit,
} from './invoice-actions';
import { isProcessing, pendingApproverNames } from './invoice-facts';
import { withFigures } from './invoice-mail';

type Frame = { detail: Detail; onClose: () => void };

/**
 * The {{invoice_total}} placeholder stays in the draft while it is being edited. It is resolved by
 * withFigures on sending, from the invoice as just read.
 */
function approvalRequest({ company_name }: InvoiceRecord) {
  const client = company_name || 'this client';
  return {
    ...BLANK_EMAIL,
    subject: `An invoice for ${client} is waiting on your approval`,
    message: plainMessage(`Please review the invoice for ${client} ({{invoice_total}}) and approve it in Plovrin.`),
  };
}

/** With an approval chain, only its people can decide, whoever gets the e-mail. */
function whoDecides(invoice: InvoiceRecord, { enabled, steps }: ApprovalRule) {
  // A step without a minimum counts from 0, and the limit is inclusive. With a total of 5000 and
  // steps from 0, 5000 and 10000, the first two people are asked.
  const asked = steps.filter(({ minAmount = 0 }) => minAmount <= invoice.total).map(({ approverName }) => approverName);
  // Once the invoice is in review, the people it still waits for take precedence over those the
  // rule would ask.
  const waiting = invoice.status === 'in_review' ? pendingApproverNames(invoice) : [];
  const names = (waiting.length > 0 ? waiting : asked).join(' → ');
  // A rule that is switched off, or that yields no names for this total, gets the general
  // instruction instead.
  return enabled && names
    ? `Approval chain: ${names}. Others get the email only.`
    : 'Choose who should approve this invoice, and write the note they will receive.';
}

export function AskApprovalDialog({ detail, members = [], onClose }: Frame & { members?: TeamMember[] }) {
  const selfEmail = useAuth().me?.user.email.trim() ?? '';
  const [draft, setDraft] = useState(() => approvalRequest(detail.invoice));
  // A chain that fails to load changes only the description; the request can still be sent.
  const { value: chain, error: isChainUnknown } = useLoad(() => getApprovalChain('invoice', detail.getToken), []);
  const { busy, error, setError, save } = useSaving({ onDone: onClose });
  // These are suggestions for To: active members with an address, without the person asking,
  // whatever the case of the letters.
  const others = members.filter(
    ({ status, email }) => status === 'Active' && email && email.toLowerCase() !== selfEmail.toLowerCase(),
  );

  // The order matters: the account step returns the current invoice, the mail's figures are filled
  // in from it, and only then is it submitted. A failure in any of these skips the callbacks and
  // the toast.
  async function sendApprovalRequest() {
    const ready = await ensurePaymentAccount(detail);
    const mail = {
      ...withFigures(draft, ready),
      to: joinEmailList(draft.to),
      cc: joinEmailList(draft.cc),
      send_me_a_copy: draft.copySelf,
    };
    // For an invoice already in review, submit asks for the approval again instead of moving its
    // due date.
    detail.show(await submit(detail, ready, mail));
    detail.onChanged();
    detail.onApprovalsChanged();
    detail.onToast('Asked for approval');
  }

  return (
    <EmailComposeDialog
      draft={draft}
      selfEmail={selfEmail}
      busy={busy}
      error={error}
      title="Ask for approval"
      description={
        isChainUnknown
          ? 'The approval chain could not be loaded. Check who has to approve.'
          : chain && whoDecides(detail.invoice, chain)
      }
      subjectHint="The invoice's total is filled in when the request is sent."
      sendLabel="Send approval request"
      toOptions={others}
      onDraft={(changes) => setDraft((now) => ({ ...now, ...changes }))}
      onCancel={onClose}
      onSend={() => (draft.to.trim() ? save(sendApprovalRequest) : setError('Choose someone to approve this'))}
    />
  );
}

/**
 * The keys are the two values of Refusal, so the dialog picks its texts by indexing. `as const`
 * keeps each tone a literal type instead of a plain string.
 */
const REFUSALS = {
  changes_requested: {
    title: 'Request changes',
    message: 'Tell the requester what should change. They will see this in Plovrin and by email.',
    notePlaceholder: 'What should change?',
    confirmLabel: 'Send back for changes',
    tone: 'accent',
  },
  rejected: {
    title: 'Reject invoice',
    message: 'Tell the requester why this invoice is rejected. They will see this in Plovrin and by email.',
    notePlaceholder: 'Why is this rejected?',
    confirmLabel: 'Reject invoice',
    tone: 'danger',
  },
} as const;

type InvoiceDecisionDialogProps = Frame & { refusal: Refusal; target: 'invoice' | 'milestone' };

export function InvoiceDecisionDialog({ detail, refusal, target, onClose }: InvoiceDecisionDialogProps) {
  const { invoice, getToken } = detail;
  const [note, setNote] = useState('');
  const { busy, error, setError, save } = useSaving({ onDone: onClose });
  // A note of spaces alone becomes empty and is refused on confirming. The trimmed text is also
  // what gets sent.
  const comment = note.trim();

  async function submitInvoiceDecision() {
    // Clears the screen's error line, which is separate from this dialog's own error.
    detail.saving.setError(null);
    await ensureShown(detail);
    if (target === 'milestone') {
      // A milestone is decided through the team's approvals under a key built from the invoice's
      // id: invoice 42 becomes "milestone-42".
      await decideApproval(`milestone-${invoice.id}`, { decision: refusal, comment }, getToken);
    } else {
      await refuseInvoice(invoice.id, refusal, comment, getToken);
    }
    reportMoved(detail, refusal === 'rejected' ? 'Invoice rejected' : 'Changes requested');
  }

  return (
    <ConfirmModal
      {...REFUSALS[refusal]}
      note={note}
      busy={busy}
      error={error}
      noteRequired
      busyLabel="Saving…"
      onNote={setNote}
      onCancel={onClose}
      onConfirm={() => (comment ? save(submitInvoiceDecision) : setError('A message is required'))}
    />
  );
}

export function VoidInvoiceDialog({ detail, onClose }: Frame) {
  const { busy, error, save } = useSaving({ onDone: onClose });
  async function confirmVoidInvoice() {
    await ensureShown(detail);
    // A 409 reloads the screen and is then thrown on, so the error shows here and the lines below
    // don't run.
    await reloadingOnConflict(detail, voidInvoice(detail.invoice.id, detail.getToken));
    // The answer to the void request isn't used, so the new status is set on the copy at hand. The
    // reload in reportMoved then fetches the stored record.
    detail.show({ ...detail.invoice, status: 'voided' });
    reportMoved(detail, 'Invoice voided');
  }
  const { total, balance, currency } = detail.invoice;
  // With a total of 1200 and a balance of 450, 750 has been received. A missing balance counts as
  // the full total, which gives 0 and leaves the sentence about receipts out.
  const received = total - (balance ?? total);
  const receipts = received > 0 ? `${formatInvoiceMoney(received, currency)} has been received on it. ` : '';
  // A payment under way isn't part of the received sum, so both sentences can appear together.
  const arriving = isProcessing(detail.invoice) ? 'A payment by the customer is on its way. ' : '';
  return (
    <ConfirmModal
      busy={busy}
      error={error}
      title={`Void ${detail.invoice.number || 'this invoice'}?`}
      message={`${receipts}${arriving}This cannot be undone.`}
      confirmLabel="Void invoice"
      busyLabel="Voiding…"
      onCancel={onClose}
      onConfirm={() => save(confirmVoidInvoice)}
    />
  );
}
