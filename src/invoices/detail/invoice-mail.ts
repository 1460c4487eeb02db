import { listContacts } from '../../companies/company-api';
import type { ApiContact } from '../../companies/company-list';
import { COPY_ON_INVOICES } from '../../companies/company-rules';
import { getGoogleStatus } from '../../connections/google-api';
import { joinEmailList, parseEmailList } from '../../lib/formats/email-list';
import { localToday } from '../../lib/formats/now';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { BLANK_EMAIL, type EmailDraft } from '../../records/email/EmailComposeDialog';
import { emailPlainText } from '../../records/email/message-html';
import { fillMessage, fillPlaceholders } from '../../records/email/placeholders';
import { formatMoney } from '../../state/currencies';
import { fullDayLabel } from '../../state/day-labels';
import { getInvoiceTemplate } from '../../templates/invoice-template-api';
import { getInvoiceTemplateSettings } from '../../templates/invoice-template-list';
import { type InvoiceMail, sendInvoice } from '../invoice-api';
import type { InvoiceRecord, InvoiceReminder } from '../invoice-record';
import { type InvoiceFile, sendScheduledReminder } from './detail-api';
import { nextReminder, viewOf } from './invoice-facts';

/** "finish-paying" reminds a customer whose payment still needs bank verification. */
export type MailKind = 'invoice' | 'reminder' | 'finish-paying';

/** The text for a day up to the due date, such as "due today", is wrong on any other. One for after it stays right. */
const isTextRightToday = ({ timing, send_on }: InvoiceReminder) =>
  timing === 'after_due' ? send_on <= localToday() : send_on === localToday();

/** The e-mail as it stands before the template and the contacts have loaded. */
export function startingDraft(kind: MailKind, { invoice, reminders }: InvoiceFile): EmailDraft {
  const draft = { ...BLANK_EMAIL, to: invoice.contact_email ?? '' };
  const number = invoice.number || 'Invoice';
  if (kind === 'invoice') return draft;
  if (kind === 'finish-paying') {
    const message =
      'You started paying this invoice but still need to finish bank verification. Open Complete verification in this email to finish.';
    return { ...draft, subject: `Finish paying ${number}`, message };
  }
  const next = nextReminder(reminders);
  const message = next && isTextRightToday(next) && next.message?.trim();
  return { ...draft, subject: `Reminder: ${number}`, message: message || 'Please pay this invoice.' };
}

/** Whether a reminder goes out in place of the next scheduled one. A second one of the day is an e-mail of its own. */
export const usesSchedule = (kind: MailKind, { invoice, reminders }: InvoiceFile) =>
  kind === 'reminder' &&
  !invoice.stripe_payment_action_required &&
  nextReminder(reminders) !== undefined &&
  !reminders.some(({ sent_on }) => sent_on === localToday());

/** The template that gives the subject and the message, or null if it can't be read: the dialog can do without. */
export function loadMailTemplate({ template_id }: InvoiceRecord, getToken: TokenGetter) {
  const general = () => getInvoiceTemplateSettings(getToken).catch(() => null);
  return template_id ? getInvoiceTemplate(template_id, getToken).catch(general) : general();
}
type MailTemplate = Awaited<ReturnType<typeof loadMailTemplate>>;

/** The customer's contacts, and the Gmail address that sends. The dialog can do without either. */
export async function loadMailAddresses({ company_id }: InvoiceRecord, getToken: TokenGetter) {
  const [contacts, google] = await Promise.all([
    listContacts(company_id, getToken).catch(() => []),
    getGoogleStatus(getToken).catch(() => undefined),
  ]);
  return {
    contacts: contacts.filter(({ email }) => email?.trim()),
    gmail: google && (google.gmail ? google.email : null),
  };
}

const isForBilling = ({ roles, job_title }: ApiContact) =>
  roles?.includes('Billing') || /invoice|payable|billing/i.test(job_title ?? '');
const defaultBillingEmail = (contacts: ApiContact[]) => (contacts.find(isForBilling) ?? contacts[0])?.email ?? '';

/** What an invoice's mails name, as its paper writes it. All of it can change until a draft goes out. */
const figuresOf = ({ number, due_date, total, currency }: InvoiceRecord) => ({
  invoice_number: number ?? '',
  due_date: due_date ? fullDayLabel(due_date) : '',
  invoice_total: formatMoney(Number(total ?? 0), currency),
});

export const hasOpenFigures = ({ subject, message }: EmailDraft) =>
  /\{\{\s*(invoice_number|invoice_total|due_date)\b/.test(subject + message);

/** Fills in the figures that a mail about a draft still leaves open. */
export const withFigures = ({ subject, message }: EmailDraft, invoice: InvoiceRecord) => ({
  subject: fillPlaceholders(subject, figuresOf(invoice)),
  message: fillMessage(message, figuresOf(invoice)),
});

/** Proposes who gets the e-mail, unless somebody has been typed meanwhile. */
export function withRecipients(
  draft: EmailDraft,
  kind: MailKind,
  invoice: InvoiceRecord,
  contacts: ApiContact[],
): EmailDraft {
  const to = draft.to.trim() ? draft.to : invoice.contact_email?.trim() || defaultBillingEmail(contacts);
  const addressed = parseEmailList(to.toLowerCase());
  const copied = contacts.filter(
    ({ email, notes }) => email && notes?.includes(COPY_ON_INVOICES) && !addressed.includes(email.trim().toLowerCase()),
  );
  const cc = kind === 'invoice' && !draft.cc.trim() ? copied.map(({ email }) => email).join(', ') : draft.cc;
  return { ...draft, to, cc };
}

/** Fills the fields that are still empty, so that what was typed meanwhile stays. */
export function withTemplate(
  draft: EmailDraft,
  invoice: InvoiceRecord,
  template: MailTemplate,
  organizationName: string,
): EmailDraft {
  if (!template) return draft;
  const names = { customer_name: invoice.company_name ?? '', company_name: organizationName };
  // The number, the total and the due date of a draft stay open until it is sent.
  const values = viewOf(invoice) === 'draft' ? names : { ...names, ...figuresOf(invoice) };
  return {
    ...draft,
    subject: draft.subject || fillPlaceholders(template.email_subject, values),
    message: emailPlainText(draft.message) ? draft.message : fillMessage(template.email_message, values),
    copySelf: draft.copySelf || Boolean(template.send_me_a_copy),
  };
}

/** Fails unless the mail service has accepted the e-mail. */
async function deliver(id: number, mail: InvoiceMail, getToken: TokenGetter) {
  const sent = await sendInvoice(id, mail, getToken);
  if (sent.status === 'accepted') return sent;
  const why = sent.error ?? '';
  throw new ApiError(200, `The email could not be sent. ${why}`, sent.error_code ?? undefined);
}

export function sendInvoiceEmail(invoice: InvoiceRecord, draft: EmailDraft, getToken: TokenGetter) {
  const mail = {
    ...withFigures(draft, invoice),
    recipients: parseEmailList(draft.to),
    cc: joinEmailList(draft.cc),
    send_me_a_copy: draft.copySelf,
  };
  return deliver(invoice.id, mail, getToken);
}

const isScheduleSpent = (failure: unknown) =>
  failure instanceof ApiError &&
  failure.status === 409 &&
  /already sent today|No reminder is left to send/i.test(failure.message);

type ReminderEmail = { invoice: InvoiceRecord; kind: MailKind; draft: EmailDraft; selfEmail: string };

/** A reminder that the schedule can't carry goes out as one more e-mail with the invoice. */
export async function sendReminderEmail(reminder: ReminderEmail, getToken: TokenGetter) {
  const { invoice, kind, draft, selfEmail } = reminder;
  const cc = parseEmailList(draft.cc);
  const isCopied = cc.some((address) => address.toLowerCase() === selfEmail.toLowerCase());
  if (draft.copySelf && selfEmail && !isCopied) cc.push(selfEmail);
  const mail = {
    recipients: parseEmailList(draft.to),
    subject: draft.subject.trim() || undefined,
    message: draft.message,
    cc: cc.join(', ') || undefined,
  };
  const sendWithInvoice = () => deliver(invoice.id, { ...mail, send_me_a_copy: false }, getToken);
  if (kind === 'finish-paying' || invoice.stripe_payment_action_required) {
    await sendWithInvoice();
    return;
  }
  try {
    await sendScheduledReminder(invoice.id, mail, getToken);
  } catch (failure) {
    if (!isScheduleSpent(failure)) throw failure;
    await sendWithInvoice();
  }
}
