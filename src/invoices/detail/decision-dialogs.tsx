import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import { useSaving } from '../../kit/use-saving';
import { BLANK_EMAIL, EmailComposeDialog } from '../../records/email/EmailComposeDialog';
import { plainMessage } from '../../records/email/placeholders';
import { formatInvoiceMoney } from '../../state/currencies';
import type { TeamMember } from '../../state/data';
import { decideApproval } from '../../team/approval-api';
import { submitInvoice } from '../invoice-api';
import type { InvoiceRecord } from '../invoice-record';
import { type Refusal, refuseInvoice, voidInvoice } from './detail-api';
import { type Detail, ensurePaymentAccount, reloadingOnConflict, reportMoved } from './invoice-actions';

type Frame = { detail: Detail; onClose: () => void };

function approvalRequest({ company_name, total, currency }: InvoiceRecord) {
  const client = company_name || 'this client';
  return {
    ...BLANK_EMAIL,
    subject: `An invoice for ${client} is waiting on your approval`,
    message: plainMessage(
      `Please review the invoice for ${client} (${formatInvoiceMoney(total, currency)}) and approve it in Plovrin.`,
    ),
  };
}

export function AskApprovalDialog({ detail, members = [], onClose }: Frame & { members?: TeamMember[] }) {
  const selfEmail = useAuth().me?.user.email.trim() ?? '';
  const [draft, setDraft] = useState(() => approvalRequest(detail.invoice));
  const { busy, error, setError, save } = useSaving({ onDone: onClose });
  const others = members.filter(
    ({ status, email }) => status === 'Active' && email && email.toLowerCase() !== selfEmail.toLowerCase(),
  );

  async function sendApprovalRequest() {
    const { to, subject, message, cc, copySelf } = draft;
    const mail = { to: to.trim(), subject: subject.trim(), message, cc: cc.trim(), send_me_a_copy: copySelf };
    const { id, status, updated_at } = await ensurePaymentAccount(detail);
    detail.show(await submitInvoice(id, detail.getToken, mail, status === 'in_review' ? updated_at : undefined));
    detail.onChanged();
    detail.onApprovalsChanged();
    detail.onToast('Asked for approval');
  }

  return (
    <EmailComposeDialog
      {...{ draft, selfEmail, busy, error }}
      title="Ask for approval"
      description="Choose who should approve this invoice, and write the note they will receive."
      sendLabel="Send approval request"
      toOptions={others}
      onDraft={(changes) => setDraft((now) => ({ ...now, ...changes }))}
      onCancel={onClose}
      onSend={() => (draft.to.trim() ? save(sendApprovalRequest) : setError('Choose someone to approve this'))}
    />
  );
}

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
  const comment = note.trim();

  async function submitInvoiceDecision() {
    detail.saving.setError(null);
    if (target === 'milestone') await decideApproval(`milestone-${invoice.id}`, refusal, comment, getToken);
    else await refuseInvoice(invoice.id, refusal, comment, getToken);
    reportMoved(detail, refusal === 'rejected' ? 'Invoice rejected' : 'Changes requested');
  }

  return (
    <ConfirmModal
      {...REFUSALS[refusal]}
      {...{ note, busy, error }}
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
    await reloadingOnConflict(detail, voidInvoice(detail.invoice.id, detail.getToken));
    detail.show({ ...detail.invoice, status: 'voided' });
    reportMoved(detail, 'Invoice voided');
  }
  return (
    <ConfirmModal
      {...{ busy, error }}
      title={`Void ${detail.invoice.number || 'this invoice'}?`}
      message="This cannot be undone."
      confirmLabel="Void invoice"
      busyLabel="Voiding…"
      onCancel={onClose}
      onConfirm={() => save(confirmVoidInvoice)}
    />
  );
}
