/*
 * Lets a person review an e-mail about an invoice and then sends the invoice, resends it or sends
 * a reminder. The draft starts from what the screen already has; the client's contacts and the
 * mail template load separately and are merged into it as each arrives. Sending takes one of two
 * paths: an invoice may first have to be submitted and issued, while a reminder goes straight out.
 * Both paths first read the invoice again through ensurePaymentAccount, and both report back
 * through the callbacks of the shared detail object.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { currentOrganization } from '../../auth/me';
import { useLoad } from '../../kit/use-load';
import { useOnChange } from '../../kit/use-on-change';
import { useSaving } from '../../kit/use-saving';
import { parseEmailList, threadReplyTo } from '../../lib/formats/email-list';
import { ApiError, describeApiError } from '../../lib/requests/api-error';
import { announceGoogleReconnect, needsGoogle } from '../../lib/requests/reconnect';
import { EmailComposeDialog, type EmailDraft } from '../../records/email/EmailComposeDialog';
import { MailFailure } from '../../records/email/MailFailure';
import { emailPlainText, messageHtml } from '../../records/email/message-html';
import { InvoiceProcessingNotice } from './history-panels';
import { type Detail, ensurePaymentAccount, submit } from './invoice-actions';
import { viewOf } from './invoice-facts';
import {
  hasOpenFigures,
  loadMailAddresses,
  loadMailTemplate,
  type MailKind,
  sendInvoiceEmail,
  sendReminderEmail,
  startingDraft,
  usesSchedule,
  withRecipients,
  withTemplate,
} from './invoice-mail';
import { colleagueLine, Sender } from './mailbox';

const FIRST = {
  title: 'Send invoice',
  description: "The client's contact is filled in. Edit the note, or add people on Cc, before it goes out.",
  sendLabel: 'Send invoice',
};
const FIRST_WITHOUT_CONTACT = {
  ...FIRST,
  description: 'Edit the note, or add people on Cc, before it goes out.',
};
const AGAIN = {
  title: 'Resend invoice',
  description: 'Send the invoice again with the same PDF. Edit the note or recipients if you need to.',
  sendLabel: 'Send invoice',
};
const REMINDER = {
  title: 'Send reminder',
  description: 'Review the reminder before it goes out.',
  sendLabel: 'Send reminder',
};
const SCHEDULED_REMINDER = {
  ...REMINDER,
  description: 'Review the reminder before it goes out. It takes the place of the next scheduled one.',
};

/**
 * Reminders are settled first, so the check for earlier sends concerns invoices alone. The contact
 * wording is used only while To holds something that the person hasn't edited.
 */
function textsOf(kind: MailKind, detail: Detail, isContactFilledIn: boolean) {
  if (kind !== 'invoice') return usesSchedule(kind, detail) ? SCHEDULED_REMINDER : REMINDER;
  // One accepted send is enough to make this a resend. With only sends of another status in the
  // log, the dialog keeps its first-time wording.
  if (detail.sends.some(({ status }) => status === 'accepted')) return AGAIN;
  return isContactFilledIn ? FIRST : FIRST_WITHOUT_CONTACT;
}

/** A draft is submitted first, and goes out only if that issues it. */
async function sendOrSubmit(detail: Detail, draft: EmailDraft) {
  // This rejects if a colleague has changed the invoice since it was shown, so nothing is
  // submitted or e-mailed on the strength of an outdated view.
  let invoice = await ensurePaymentAccount(detail);
  // An invoice already in review isn't in this list: it is not submitted again here, and the check
  // on its view below decides whether it can go out.
  if (['draft', 'scheduled', 'changes_requested'].includes(invoice.status)) {
    invoice = await submit(detail, invoice);
    // The submitted invoice is shown before the check below, so the screen has its new status even
    // when no e-mail follows.
    detail.show(invoice);
    detail.onChanged();
  }
  // A colleague may have asked for its approval while the e-mail was being written.
  if (viewOf(invoice) !== 'issued') {
    detail.onApprovalsChanged();
    // The message goes to the screen's error line, not the dialog's. Nothing is thrown, so the
    // dialog's own save sees no failure.
    return detail.saving.setError('This invoice still needs approval before it can be emailed.');
  }
  // The reload runs whether the request succeeds or fails. A failure still rejects afterwards,
  // which skips the toast and reaches the dialog's error handling.
  const { recipients } = await sendInvoiceEmail(invoice, draft, detail.getToken).finally(detail.reload);
  detail.onChanged();
  detail.onToast(`Invoice sent to ${(recipients ?? parseEmailList(draft.to)).join(', ')}`);
}

/**
 * Unlike sendOrSubmit, this never submits the invoice and doesn't check its status.
 */
async function remind(detail: Detail, kind: MailKind, draft: EmailDraft, selfEmail: string) {
  const invoice = await ensurePaymentAccount(detail);
  await sendReminderEmail({ invoice, kind, draft, selfEmail }, detail.getToken).finally(detail.reload);
  detail.onChanged();
  detail.onToast('Reminder sent');
}

/** The editor hands its text out as HTML when it is merely left. */
const isSameMessage = (now: string | undefined, before: string) =>
  now !== undefined && emailPlainText(now) === emailPlainText(messageHtml(before));

type SendInvoiceDialogProps = { detail: Detail; kind: MailKind; onClose: () => void };

/** Sends an invoice, sends it again, or reminds of it. */
export function SendInvoiceDialog({ detail, kind, onClose }: SendInvoiceDialogProps) {
  const { invoice, getToken } = detail;
  const { me } = useAuth();
  const selfEmail = me?.user.email.trim() ?? '';
  const organizationName = currentOrganization(me)?.name ?? '';
  // The initialiser runs once, on opening. Later arrivals change the draft through functional
  // updates, so contacts and template can load in either order without one overwriting the other
  // with an old copy.
  const [draft, setDraft] = useState(() => startingDraft(kind, detail));
  const { value: addresses } = useLoad(() => loadMailAddresses(invoice, getToken), [], {
    onLoaded: ({ contacts }) => setDraft((now) => withRecipients(now, kind, invoice, contacts)),
  });
  // isTyped covers an edit to any field and is what marks the dialog as unsaved; isToTyped covers
  // To alone.
  const [isTyped, setTyped] = useState(false);
  const [isToTyped, setToTyped] = useState(false);
  // A colleague may choose another contact while the e-mail is being written.
  useOnChange(invoice.contact_email, () => {
    // To is emptied first so that the former contact's address doesn't stay in it. Recipients that
    // the person has edited are left alone. If the contacts haven't loaded yet, an empty list
    // stands in for them.
    if (!isToTyped) setDraft((now) => withRecipients({ ...now, to: '' }, kind, invoice, addresses?.contacts ?? []));
  });
  const template = useLoad(() => loadMailTemplate(invoice, getToken), [], {
    onLoaded(loaded) {
      // A reminder keeps the text it started with. Its template is still loaded, because the
      // sender panel and the colleague line read from it.
      if (kind === 'invoice') setDraft((now) => withTemplate(now, invoice, loaded, organizationName));
    },
  });
  const colleague = colleagueLine(template.value, me);
  const isTextAwaited = kind === 'invoice' && template.loading;
  const [errorCode, setErrorCode] = useState<string>();
  const { busy, error, setError, save } = useSaving({
    onDone: onClose,
    describe(failure) {
      const code = failure instanceof ApiError ? failure.code : undefined;
      const text = describeApiError(failure);
      setErrorCode(code);
      if (needsGoogle(code))
        announceGoogleReconnect([text, colleague].filter(Boolean).join(' '), colleague !== undefined);
      return text;
    },
  });

  function send() {
    // The code of an earlier failure would otherwise be shown beside the address error, which has
    // none.
    setErrorCode(undefined);
    // The send button only asks that To isn't blank. This also stops text in which no address is
    // found.
    if (parseEmailList(draft.to).length === 0) return setError('Enter at least one email address');
    void save(() => (kind === 'invoice' ? sendOrSubmit(detail, draft) : remind(detail, kind, draft, selfEmail)));
  }

  // The `||` operator passes over empty strings as well as missing values, so a blank address
  // falls through to the next source.
  const senderEmail = addresses?.gmail || selfEmail || template.value?.reply_to_email || '';
  const replyTo = threadReplyTo({ ...draft, senderEmail, selfEmail });
  const waitsForFigures = hasOpenFigures(draft);
  return (
    <EmailComposeDialog
      {...textsOf(kind, detail, draft.to.trim() !== '' && !isToTyped)}
      draft={draft}
      selfEmail={selfEmail}
      busy={busy}
      isFirm
      isUnsaved={isTyped}
      extra={
        <>
          <InvoiceProcessingNotice invoice={invoice} />
          <Sender template={template.value} ownGmail={addresses?.gmail} replyTo={replyTo} />
        </>
      }
      toPlaceholder="billing@client.com, accounts@client.com"
      toOptions={addresses?.contacts}
      subjectHint={
        waitsForFigures ? 'The number, total and due date are filled in when the invoice is sent.' : undefined
      }
      error={error && <MailFailure text={error} code={errorCode} colleague={colleague} />}
      onDraft={(changes) => {
        if (changes.to !== undefined) setToTyped(true);
        // The comparison is on plain text, so leaving the editor untouched doesn't count as
        // typing. A change that carries no message, such as one to To alone, does count.
        if (!isSameMessage(changes.message, draft.message)) setTyped(true);
        setDraft((now) => ({ ...now, ...changes }));
      }}
      canSend={!isTextAwaited && draft.to.trim() !== ''}
      onCancel={onClose}
      onSend={send}
    />
  );
}
