import { useAuth } from '../../auth/AuthProvider';
import type { MeRecord } from '../../auth/me';
import { Note } from '../../kit/Note';
import { useLoad } from '../../kit/use-load';
import { DEFAULT_SENDER_ADDRESS } from '../../lib/build-settings';
import type { TokenGetter } from '../../lib/requests/api';
import { needsGoogle } from '../../lib/requests/reconnect';
import { MailFailure } from '../../records/email/MailFailure';
import { type InvoiceTemplateRecord, sendFromFromApi } from '../../templates/invoice-template-list';
import type { InvoiceRecord } from '../invoice-record';
import { loadMailTemplate } from './invoice-mail';

/** Names the colleague whose Gmail sends a template's invoices. Undefined for one's own Gmail, and for none. */
export function colleagueLine(template: InvoiceTemplateRecord | null | undefined, me: MeRecord | null) {
  const { send_via, gmail_sender_id, gmail_sender_name, gmail_sender_email } = template ?? {};
  if (send_via !== 'gmail' || !gmail_sender_id || gmail_sender_id === me?.user.id) return;
  const address = gmail_sender_email ? ` (${gmail_sender_email})` : '';
  return `Invoices go out from ${gmail_sender_name || 'a colleague'}'s Gmail${address}.`;
}

/** All failures of an invoice's log share one read. */
const templates = new WeakMap<InvoiceRecord, ReturnType<typeof loadMailTemplate>>();
function templateOf(invoice: InvoiceRecord, getToken: TokenGetter) {
  const template = templates.get(invoice) ?? loadMailTemplate(invoice, getToken);
  templates.set(invoice, template);
  return template;
}

type LoggedFailureProps = { invoice: InvoiceRecord; text: string; code?: string | null };

/** Why an e-mail or a reminder of the log did not go out. */
export function LoggedFailure({ invoice, text, code }: LoggedFailureProps) {
  const { getToken, me } = useAuth();
  const template = useLoad(getToken && needsGoogle(code) ? () => templateOf(invoice, getToken) : null, [
    invoice.template_id,
    getToken,
  ]);
  // Until it is known whose Gmail it is, no button could be right.
  return template.loading ? (
    text
  ) : (
    <MailFailure text={text} code={code} colleague={colleagueLine(template.value, me)} />
  );
}

type SenderProps = {
  /** Undefined until it has loaded, and null if it can't be read. */
  template: InvoiceTemplateRecord | null | undefined;
  /** The person's own Gmail, which sends the invoices of a template without a mailbox. Undefined until it is known. */
  ownGmail?: string | null;
  replyTo: string;
};

function gmailOf(template: InvoiceTemplateRecord, ownGmail?: string | null) {
  const { via, gmailSenderEmail } = sendFromFromApi(template);
  if (via === 'gmail') return gmailSenderEmail || 'Gmail';
  return template.send_via ? null : ownGmail;
}

/** Says from which mailbox an invoice goes out, and who gets the answers. */
export function Sender({ template, ownGmail, replyTo }: SenderProps) {
  const gmail = template ? gmailOf(template, ownGmail) : undefined;
  const isKnown = gmail !== undefined;
  if (isKnown && !gmail) {
    return (
      <Note>
        This invoice will send from {DEFAULT_SENDER_ADDRESS}. Customer replies go to {replyTo || 'your account email'}{' '}
        (you and anyone on Cc). To send from your own address, choose Gmail under “Send from” in the invoice's template.
      </Note>
    );
  }
  return (
    <p className="text-ink-2 text-xs [overflow-wrap:anywhere]">
      {isKnown ? `From ${gmail}${replyTo && ` · replies to ${replyTo}`}` : 'From …'}
    </p>
  );
}
