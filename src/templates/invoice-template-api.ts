import { apiGet, sendSignedIn, type TokenGetter } from '../lib/requests/api';
import { errorFromResponse } from '../lib/requests/api-error';
import { apiChange } from '../lib/requests/writes';
import { type InvoiceTemplate, knownReminderStops } from '../state/invoice-template';
import {
  getInvoiceTemplateSettings,
  type InvoiceTemplateRecord,
  type NamedInvoiceTemplateRecord,
} from './invoice-template-list';

/** The settings that are saved under their own names. */
const TEMPLATE_API_FIELDS = `
  layout_style number_prefix next_number default_invoice_date payment_terms custom_due_days custom_due_unit currency
  tax_enabled tax_rate show_discount_row discount_row_label discount_row_percent payment_methods payment_instructions
  include_payment_link payment_link_provider payment_instruction_label payment_reference show_logo
  show_company_address show_customer_po logo_url logo_position line_item_columns default_note footer_text footer_style
  attach_pdf attach_supporting_docs default_attachments sender_name reply_to_email email_subject email_message
  send_as_pdf email_include_payment_link send_me_a_copy automatic_reminders reminder_schedule stop_reminders_on
  send_reminders_from custom_reminders new_invoice_status require_approval require_customer_po
  auto_include_supporting_docs after_create approval_threshold`
  .trim()
  .split(/\s+/);

const snakeToCamel = (name: string) => name.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase());

export function invoiceTemplateToApi(template: InvoiceTemplate): Partial<InvoiceTemplateRecord> {
  const approver = Number(template.defaultApproverId);
  return {
    ...Object.fromEntries(TEMPLATE_API_FIELDS.map((field) => [field, Reflect.get(template, snakeToCamel(field))])),
    stop_reminders_on: knownReminderStops(template.stopRemindersOn),
    send_reminders_from: template.sendRemindersFrom === 'plovrin' ? 'plovrin' : 'invoice_sender',
    default_approver_id: Number.isInteger(approver) && approver > 0 ? approver : null,
  };
}

/** Changes only the fields that it is given. */
export const patchInvoiceTemplateSettings = (fields: Partial<InvoiceTemplateRecord>, getToken: TokenGetter) =>
  apiChange('PATCH', '/invoice-template', fields, getToken, { read: () => getInvoiceTemplateSettings(getToken) });

export const getInvoiceTemplate = (id: number, getToken: TokenGetter) =>
  apiGet<NamedInvoiceTemplateRecord>(`/invoice-templates/${id}`, getToken);

type Upload = { fields?: Record<string, string>; signal?: AbortSignal };

/** Posts `fields` and then a file. Once `signal` is aborted, the call fails with an `AbortError`. */
export async function postFileWithRetry<Answer>(
  path: string,
  file: File,
  getToken: TokenGetter,
  { fields = {}, signal }: Upload = {},
): Promise<Answer> {
  const body = new FormData();
  for (const [name, value] of Object.entries(fields)) body.append(name, value);
  body.append('file', file);
  const answer = await sendSignedIn(path, { method: 'POST', body, signal }, getToken).finally(() => {
    if (signal?.aborted) throw new DOMException('The upload was cancelled', 'AbortError');
  });
  if (!answer.ok) throw await errorFromResponse(answer);
  return answer.json();
}

export const uploadTemplateSample = <Answer>(file: File, getToken: TokenGetter) =>
  postFileWithRetry<Answer>('/invoice-template/sample-file', file, getToken);
