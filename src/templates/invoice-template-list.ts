import { apiGet, type TokenGetter } from '../lib/requests/api';
import type { Sparse } from '../lib/sparse';
import {
  type InvoiceTemplate,
  knownReminderStops,
  type LineItemColumn,
  type SendFromSetting,
  syncLegacyColumnFlags,
} from '../state/invoice-template';

type Snake<Name extends string> = Name extends `${infer First}${infer Rest}`
  ? `${First extends Lowercase<First> ? First : `_${Lowercase<First>}`}${Snake<Rest>}`
  : Name;

/**
 * Template fields that don't map directly to the API: they come from the organization or the columns, or differ in
 * shape.
 */
type LocalField =
  | `company${string}`
  | 'showSku'
  | 'showDescription'
  | 'showDiscount'
  | 'showTax'
  | 'defaultApproverId'
  | 'sendFrom'
  | 'lineItemColumns';

type SharedField = Exclude<keyof InvoiceTemplate, LocalField>;

type SendFromRecord = {
  send_via?: 'gmail' | 'plovrin' | null;
  gmail_sender_id?: number | null;
  gmail_sender_name?: string | null;
  gmail_sender_email?: string | null;
  gmail_sender_ready?: boolean;
};

/** What null stands for in a record. For every other field it says nothing, and the current value stays. */
const EMPTY = {
  discountRowLabel: '',
  paymentInstructions: '',
  paymentInstructionLabel: '',
  defaultNote: '',
  footerText: '',
  senderName: '',
  replyToEmail: '',
  emailSubject: '',
  emailMessage: '',
  logoUrl: '',
  numberPrefix: '',
  paymentMethods: [],
  defaultAttachments: [],
  customReminders: [],
  stopRemindersOn: [],
  approvalThreshold: null,
};

/** The settings of the organization, or of one of its named templates. */
export type InvoiceTemplateRecord = {
  [Field in SharedField as Snake<Field>]: InvoiceTemplate[Field] | (Field extends keyof typeof EMPTY ? null : never);
} & SendFromRecord & {
    line_item_columns: Sparse<LineItemColumn, 'label'>[] | null;
    default_approver_id: number | null;
  };

export type NamedInvoiceTemplateRecord = InvoiceTemplateRecord & {
  id: number;
  name: string | null;
  is_default: boolean;
  has_draft: boolean;
  has_paper: boolean;
  paper_html?: string | null;
  paper_draft_html?: string | null;
  paper_logo_url?: string | null;
};

export const templateNameOf = ({ name }: Pick<NamedInvoiceTemplateRecord, 'name'>) => name || 'Invoice template';

export const sendFromFromApi = (record: SendFromRecord): SendFromSetting => ({
  via: record.send_via === 'gmail' ? 'gmail' : 'plovrin',
  gmailSenderName: record.gmail_sender_name ?? '',
  gmailSenderEmail: record.gmail_sender_email ?? '',
  gmailSenderReady: Boolean(record.gmail_sender_ready),
});

const snake = (name: string) => name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);

/** Merges the server's settings into `current`. Fields that the record lacks keep their value. */
export function invoiceTemplateFromApi(record: InvoiceTemplateRecord, current: InvoiceTemplate): InvoiceTemplate {
  const sent: Record<string, unknown> = record;
  const known = Object.keys(current).filter((field) => sent[snake(field)] !== undefined);
  const settings = { ...current, ...EMPTY };
  const next: InvoiceTemplate = {
    ...current,
    ...Object.fromEntries(known.map((field) => [field, sent[snake(field)] ?? Reflect.get(settings, field)])),
  };
  const columns = next.lineItemColumns.map(({ id, kind, label, visible }) => ({
    id,
    kind,
    label: kind === 'sku' && label === 'SKU' ? 'Item ID' : (label ?? ''),
    visible,
  }));
  return {
    ...next,
    senderName: next.senderName || current.senderName,
    logoUrl: next.logoUrl || current.logoUrl,
    replyToEmail: next.replyToEmail.trim() ? next.replyToEmail : current.replyToEmail,
    defaultApproverId: String(record.default_approver_id ?? ''),
    sendFrom: record.send_via ? sendFromFromApi(record) : current.sendFrom,
    lineItemColumns: columns,
    stopRemindersOn: knownReminderStops(next.stopRemindersOn),
    sendRemindersFrom: next.sendRemindersFrom === 'plovrin' ? 'plovrin' : 'invoice_sender',
    paymentLinkProvider: next.paymentLinkProvider === 'quickbooks' ? 'quickbooks' : 'stripe',
    // Without columns, the older flags tell what the editor starts with.
    ...(columns.length > 0 && syncLegacyColumnFlags(columns)),
  };
}

export const getInvoiceTemplateSettings = (getToken: TokenGetter) =>
  apiGet<InvoiceTemplateRecord>('/invoice-template', getToken);
export const listInvoiceTemplates = (getToken: TokenGetter) =>
  apiGet<NamedInvoiceTemplateRecord[]>('/invoice-templates', getToken);
