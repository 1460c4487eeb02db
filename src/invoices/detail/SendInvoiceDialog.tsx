import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { currentOrganization } from '../../auth/me';
import { Note } from '../../kit/Note';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { DEFAULT_SENDER_ADDRESS } from '../../lib/build-settings';
import { parseEmailList, threadReplyTo } from '../../lib/formats/email-list';
import { ApiError, describeApiError } from '../../lib/requests/api-error';
import { EmailComposeDialog, type EmailDraft } from '../../records/email/EmailComposeDialog';
import { MailFailure } from '../../records/email/MailFailure';
import { type Detail, ensurePaymentAccount, submit } from './invoice-actions';
import { viewOf } from './invoice-facts';
import {
  loadMailAddresses,
  loadMailTemplate,
  type MailKind,
  sendInvoiceEmail,
  sendReminderEmail,
  startingDraft,
  withRecipient,
  withTemplate,
} from './invoice-mail';

const FIRST = {
  title: 'Send invoice',
  description: "The client's contact is filled in. Edit the note, or add people on Cc, before it goes out.",
  sendLabel: 'Send invoice',
};
const AGAIN = {
  title: 'Resend invoice',
  description: 'Send the invoice again with the same PDF. Edit the note or recipients if you need to.',
  sendLabel: 'Send invoice',
};
const REMINDER = {
  title: 'Send reminder',
  description:
    'Review the reminder before it goes out. The next scheduled step is used when you leave the note as it is.',
  sendLabel: 'Send reminder',
};

/** A draft is submitted first, and goes out only if that issues it. */
async function sendOrSubmit(detail: Detail, draft: EmailDraft) {
  let invoice = await ensurePaymentAccount(detail);
  if (['draft', 'scheduled', 'changes_requested'].includes(invoice.status)) {
    invoice = await submit(detail, invoice);
    detail.show(invoice);
    detail.onChanged();
    if (invoice.status !== 'issued' && invoice.status !== 'sent') {
      detail.onApprovalsChanged();
      return detail.saving.setError('This invoice still needs approval before it can be emailed.');
    }
  }
  const { recipients } = await sendInvoiceEmail(invoice, draft, detail.getToken).finally(detail.reload);
  detail.onChanged();
  detail.onToast(`Invoice sent to ${(recipients ?? []).join(', ')}`);
}

async function remind(detail: Detail, kind: MailKind, draft: EmailDraft, selfEmail: string) {
  const invoice = await ensurePaymentAccount(detail);
  await sendReminderEmail(invoice, kind, draft, selfEmail, detail.getToken).finally(detail.reload);
  detail.onChanged();
  detail.onToast('Reminder sent');
}

type SendInvoiceDialogProps = { detail: Detail; kind: MailKind; onClose: () => void };

/** Sends an invoice, sends it again, or reminds of it. */
export function SendInvoiceDialog({ detail, kind, onClose }: SendInvoiceDialogProps) {
  const { invoice, sends, getToken } = detail;
  const { me } = useAuth();
  const selfEmail = me?.user.email.trim() ?? '';
  const organizationName = currentOrganization(me)?.name ?? '';
  const [draft, setDraft] = useState(() => startingDraft(kind, detail));
  const { value: addresses } = useLoad(() => loadMailAddresses(invoice, getToken), [], {
    onLoaded: ({ contacts }) => setDraft((now) => withRecipient(now, invoice, contacts)),
  });
  const template = useLoad(() => loadMailTemplate(invoice, getToken), [], {
    onLoaded(loaded) {
      if (kind === 'invoice') setDraft((now) => withTemplate(now, invoice, loaded, organizationName));
    },
  });
  const isTextAwaited = kind === 'invoice' && template.loading;
  const [errorCode, setErrorCode] = useState<string>();
  const { busy, error, setError, save } = useSaving({
    onDone: onClose,
    describe(failure) {
      setErrorCode(failure instanceof ApiError ? failure.code : undefined);
      return describeApiError(failure);
    },
  });

  function send() {
    setErrorCode(undefined);
    if (parseEmailList(draft.to).length === 0) return setError('Enter at least one email address');
    void save(() => (kind === 'invoice' ? sendOrSubmit(detail, draft) : remind(detail, kind, draft, selfEmail)));
  }

  const gmail = addresses?.gmail;
  const senderEmail = gmail || selfEmail || template.value?.reply_to_email || '';
  const replyTo = threadReplyTo({ ...draft, senderEmail, selfEmail });
  const wasSent = sends.some(({ status }) => status === 'accepted');
  const isDraft = viewOf(invoice) === 'draft';
  return (
    <EmailComposeDialog
      {...(kind === 'invoice' ? (wasSent ? AGAIN : FIRST) : REMINDER)}
      {...{ draft, selfEmail, busy }}
      isFirm
      extra={<Sender {...{ gmail, replyTo }} isKnown={Boolean(addresses)} />}
      toPlaceholder="billing@client.com, accounts@client.com"
      toOptions={addresses?.contacts}
      subjectHint={isDraft ? 'The number, total and due date are filled in when the invoice is sent.' : undefined}
      error={error && <MailFailure text={error} code={errorCode} />}
      onDraft={(changes) => setDraft((now) => ({ ...now, ...changes }))}
      canSend={!isTextAwaited && draft.to.trim() !== ''}
      onCancel={onClose}
      onSend={send}
    />
  );
}

function Sender({ gmail, replyTo, isKnown }: { gmail?: string | null; replyTo: string; isKnown: boolean }) {
  if (isKnown && !gmail) {
    return (
      <Note>
        Gmail is not connected, so this invoice will send from {DEFAULT_SENDER_ADDRESS}. Customer replies go to{' '}
        {replyTo || 'your account email'} (you and anyone on Cc). Connect Gmail under Integrations to send from your own
        address.
      </Note>
    );
  }
  return (
    <p className="text-ink-2 text-xs [overflow-wrap:anywhere]">
      {gmail ? `From ${gmail}${replyTo && ` · replies to ${replyTo}`}` : 'From …'}
    </p>
  );
}
