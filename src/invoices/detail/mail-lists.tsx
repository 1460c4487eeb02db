/*
 * Shows the e-mails that went out for an invoice and the steps of its reminder schedule, as two
 * lists in one style. The data comes in through props and is listed in the order given, with a
 * line of text in place of an empty list. Failures in both go through LoggedFailure, which
 * receives the invoice along with the error's text and code. The only state is whether a sent
 * e-mail is unfolded.
 */
import { type ReactNode, useState } from 'react';
import { LinkButton } from '../../kit/Button';
import { formatDateTime } from '../../lib/formats/dates';
import { joinParts } from '../../lib/formats/names';
import { emailPlainText } from '../../records/email/message-html';
import type { InvoiceRecord, InvoiceReminder, InvoiceSend } from '../invoice-record';
import type { InvoiceFile } from './detail-api';
import { reminderStatusLabel, reminderTimingLabel } from './invoice-facts';
import { LoggedFailure } from './mailbox';

/**
 * The "*:" classes style the direct children, so each entry must be an immediate child of the list
 * to get its spacing. Breaking anywhere keeps long addresses and error texts from widening the
 * page.
 */
const LIST = 'divide-y divide-line text-ink-2 text-xs [overflow-wrap:anywhere] *:py-2 *:first:pt-0 *:last:pb-0';

export const MailSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="space-y-2">
    <h2 className="font-semibold">{title}</h2>
    {children}
  </section>
);

export const SentEmails = ({ detail: { invoice, sends } }: { detail: InvoiceFile }) => (
  <MailSection title="Emails sent">
    {sends.length === 0 ? (
      <p className="text-ink-3">Not sent yet.</p>
    ) : (
      <ul className={LIST}>
        {sends.map((send) => (
          <SentEmailEntry key={send.id} invoice={invoice} send={send} />
        ))}
      </ul>
    )}
  </MailSection>
);

/**
 * A component of its own so that each e-mail has its own open or closed state. Keyed by the send's
 * id, that state stays with its e-mail when the list changes.
 */
function SentEmailEntry({ invoice, send }: { invoice: InvoiceRecord; send: InvoiceSend }) {
  const [isExpanded, setExpanded] = useState(false);
  // The recorded sender wins, and 'Gmail' stands in when only the route is known. Otherwise the
  // value is falsy and the "from" part is left out.
  const from = send.sent_from || (send.sent_via === 'gmail' && 'Gmail');
  // Blank texts are removed here, so an e-mail with neither subject nor message gets no button to
  // unfold it. The message is reduced to plain text because it is shown as text, not as HTML.
  const texts = [
    ['Subject', send.subject?.trim()],
    ['Message', emailPlainText(send.message)],
  ].filter(([, text]) => text);
  return (
    <li>
      {formatDateTime(send.created_at)} — {(send.recipients ?? []).join(', ')} —{' '}
      {send.status === 'accepted' ? (
        <span className="text-success">accepted</span>
      ) : (
        <span className="text-danger">
          <LoggedFailure
            invoice={invoice}
            text={send.error ? `failed (${send.error})` : 'failed'}
            code={send.error_code}
          />
        </span>
      )}
      {from && ` · from ${from}`}
      {texts.length > 0 && (
        <LinkButton className="block min-h-6" aria-expanded={isExpanded} onClick={() => setExpanded(!isExpanded)}>
          {isExpanded ? 'Hide message' : 'Show message'}
        </LinkButton>
      )}
      {isExpanded && (
        <dl className="space-y-2 rounded-md bg-sunken px-3 py-2.5">
          {texts.map(([name, text]) => (
            <div key={name}>
              <dt className="text-ink-3">{name}</dt>
              <dd className="whitespace-pre-wrap text-ink">{text}</dd>
            </div>
          ))}
        </dl>
      )}
    </li>
  );
}

type ReminderListProps = { invoice: InvoiceRecord; reminders: InvoiceReminder[]; emptyText: string };

/**
 * The caller words the empty case, since the list alone can't tell why there are no reminders.
 */
export function ReminderList({ invoice, reminders, emptyText }: ReminderListProps) {
  if (reminders.length === 0) return <p className="text-ink-3">{emptyText}</p>;
  return (
    <ul className={LIST}>
      {reminders.map((reminder) => {
        // Status decides which of the last two lines can appear: the sending date for a sent
        // reminder, the last error for one that isn't. An error from an earlier try therefore
        // disappears once the reminder has gone out.
        const { id, status, send_on, message, sent_on, last_error, last_error_code } = reminder;
        return (
          <li key={id} className="space-y-0.5">
            <p className="figures font-medium text-ink">
              {joinParts(['Reminder', reminderTimingLabel(reminder), send_on, reminderStatusLabel(reminder)])}
            </p>
            {message && <p>{message}</p>}
            {status === 'sent' && sent_on && <p className="text-ink-3">Sent {sent_on}</p>}
            {status !== 'sent' && last_error && (
              <p className="text-danger">
                <LoggedFailure invoice={invoice} text={last_error} code={last_error_code} />
              </p>
            )}
          </li>
        );
      })}
    </ul>
  );
}
