import type { StoredFile } from '../../files/stored-file';
import { localIsoDate } from '../../lib/formats/dates';
import { parseDateInputValue, parseLooseDisplayDate } from '../../lib/formats/loose-date';
import { newInvoiceLine } from '../../sample-ledger/ledger';
import { linkedId, liveId } from '../../state/ids';
import type { InvoiceTemplate } from '../../state/invoice-template';
import type { ArDoc, InvoiceLine } from '../../state/ledger';
import { addCalendarDays, paymentTermsOffsetFromLabel } from '../../state/payment-terms';
import { PAYMENT_TERMS_OPTIONS } from '../../state/terms-options';
import type { InvoiceTemplateRecord } from '../../templates/invoice-template-list';
import { primaryStripeAccountId } from '../invoice-api';
import type { InvoiceRecord } from '../invoice-record';
import { type EditorAttachment, keepSelectedAttachments, toLinkedEntry, toStoredEntry } from './attachments';
import { blankLine, reopenLines, savedLines } from './lines/invoice-lines';

/** What another screen hands over to start an invoice with. */
export type InvoiceEditorSeed = {
  companyId?: string;
  workId?: string;
  opportunityId?: string;
  notes?: string;
  terms?: string;
  poNumber?: string;
  seedLines?: Partial<Pick<InvoiceLine, 'sku' | 'description' | 'qty' | 'unitPrice' | 'discountPct'>>[];
};

/** The fields that follow the customer, the template and the accounts until something else is chosen in them. */
export type Defaults = {
  contactId: number | null;
  contactEmail: string;
  notes: string;
  terms: string;
  currency: string;
  dateBasis: InvoiceTemplate['defaultInvoiceDate'];
  taxExempt: boolean;
  taxRate: number;
  showDiscount: boolean;
  discountPercent: number;
  discountLabel: string;
  /** The files that the template brings along. */
  templateFiles: EditorAttachment[];
  accountId: number | null;
  wantsStripe: boolean;
  wantsQuickBooks: boolean;
};

type Given = {
  companyId: string;
  workId: string;
  poNumber: string;
  invoiceDate: Date;
  /** Null while the due date follows from the terms. */
  customDueDate: Date | null;
  attachments: EditorAttachment[];
  /** The invoice's attachment files on the server, as last known. */
  storedFileIds: number[];
  /** The account that receives the invoice on the server, as last known. Undefined for a new invoice. */
  storedAccountId?: number;
  /** Undefined while the invoice takes the default template. */
  templateId?: number;
  /** The billing contact that this editor has made. */
  newContact?: { id: number; companyId: string };
};

/** What the person, a reading or another screen has chosen. An undefined field goes back to its default. */
export type Choices = Given & Partial<Defaults>;

/** Everything but the lines, which are kept apart so that typing in a line draws none of these fields again. */
export type InvoiceForm = Given & Defaults;

/** Fields to set, or a function that gives them. */
export type FormChange = Partial<Choices> | ((choices: Choices) => Partial<Choices>);

export const formOf = (choices: Choices, defaults: Defaults): InvoiceForm => ({
  ...choices,
  ...defaults,
  ...Object.fromEntries(Object.entries(choices).filter(([, value]) => value !== undefined)),
});

type Opening = { seed?: InvoiceEditorSeed; doc?: ArDoc };

export const initialChoices = ({ seed = {}, doc }: Opening): Choices => ({
  companyId: doc?.companyId || seed.companyId || '',
  workId: doc?.workId || seed.workId || '',
  poNumber: seed.poNumber ?? '',
  invoiceDate: new Date(),
  customDueDate: null,
  attachments: doc?.attachments ?? [],
  storedFileIds: [],
  notes: seed.notes || undefined,
  terms: seed.terms || undefined,
  templateFiles: doc?.attachments.length ? [] : undefined,
  ...(doc?.lines.length ? fieldsOfDoc(doc) : {}),
});

/** Saving writes these fields back, so a draft of the ledger must open with its own values. */
function fieldsOfDoc({ lines, terms, currency, customerPo, dueDate }: ArDoc): Partial<Choices> {
  const { taxExempt, taxRate } = reopenLines(lines);
  return { taxExempt, taxRate, terms, currency, poNumber: customerPo, customDueDate: parseLooseDisplayDate(dueDate) };
}

export function initialLines({ doc, seed }: Opening): InvoiceLine[] {
  if (doc?.lines.length) return reopenLines(doc.lines).lines;
  const seeded = seed?.seedLines?.map(({ sku = '', qty = 1, ...line }) => newInvoiceLine({ ...line, sku, qty }));
  return seeded?.length ? seeded : [blankLine()];
}

export function normalizeTermsLabel(text?: string | null): string {
  const terms = text?.trim() || 'Net 30';
  return PAYMENT_TERMS_OPTIONS.find(({ id }) => id === terms)?.label ?? terms;
}

export const dueDateOf = ({ customDueDate, invoiceDate, terms }: InvoiceForm) =>
  customDueDate ?? addCalendarDays(invoiceDate, paymentTermsOffsetFromLabel(terms));

/**
 * The due date that a save stores. When the invoice date is the day of sending, nobody knows it yet: it is set as the
 * invoice is submitted.
 */
export const storedDueDate = (form: InvoiceForm) =>
  form.customDueDate || form.dateBasis === 'date_created' ? localIsoDate(dueDateOf(form)) : null;

export const chooseTerms = (terms: string) => ({ terms, customDueDate: null });

/** Another customer brings its own works, documents and contacts. The same one leaves what has been chosen of them. */
export function chooseCustomer(now: Choices, companyId: string) {
  if (companyId === now.companyId) return { attachments: now.attachments };
  return {
    companyId,
    workId: '',
    attachments: keepSelectedAttachments(now.attachments, []),
    contactId: undefined,
    contactEmail: undefined,
  };
}

export function discountOf({ bill_discount_pct }: InvoiceRecord) {
  const discountPercent = Number(bill_discount_pct) || 0;
  return { showDiscount: discountPercent > 0, discountPercent };
}

type NotKept = 'invoiceDate' | 'templateId' | 'newContact' | 'discountLabel' | 'templateFiles';

/** All that the server keeps of the form: a field that is not filled from the invoice would look empty in the editor. */
type Kept = { [Field in Exclude<keyof InvoiceForm, NotKept>]: Choices[Field] };

/** Fills the form from a saved invoice. Without `files`, the stored entries stay, and so do removals that are not saved yet. */
export const takeInvoice = (invoice: InvoiceRecord, files?: StoredFile[]) => (now: Choices) => {
  // A draft without lines says nothing of its tax, and what was ticked in the open form stays.
  const { taxExempt = now.taxExempt, taxRate = now.taxRate } = savedLines(invoice);
  const stored =
    files?.filter(({ purpose }) => purpose === 'attachment').map(toStoredEntry) ??
    now.attachments.filter(({ fileId }) => fileId);
  return {
    companyId: liveId(invoice.company_id),
    workId: linkedId(invoice.work_id),
    terms: normalizeTermsLabel(invoice.terms),
    currency: invoice.currency || 'USD',
    poNumber: invoice.customer_po ?? '',
    notes: invoice.notes ?? '',
    contactId: invoice.contact_id ?? null,
    contactEmail: invoice.contact_email ?? '',
    accountId: invoice.stripe_account_row_id ?? now.accountId,
    storedAccountId: invoice.stripe_account_row_id ?? primaryStripeAccountId(invoice.stripe_accounts),
    wantsStripe: invoice.show_stripe_link !== false,
    wantsQuickBooks: invoice.show_quickbooks_link !== false,
    ...discountOf(invoice),
    taxExempt,
    taxRate,
    customDueDate: parseDateInputValue(invoice.due_date ?? ''),
    dateBasis: invoice.due_date ? undefined : 'date_sent',
    attachments: [
      ...(invoice.linked_file_ids ?? []).map((id) => toLinkedEntry(id)),
      ...stored,
      ...now.attachments.filter(({ file }) => file),
    ],
    storedFileIds: files ? stored.flatMap(({ fileId }) => fileId ?? []) : now.storedFileIds,
  } satisfies Kept;
};

type Approval = {
  workAsks?: boolean;
  /** Undefined until the approval chain has been read. */
  isChainOn?: boolean;
  template?: Pick<InvoiceTemplateRecord, 'require_approval' | 'approval_threshold'>;
};

/** Says what submitting will lead to, as far as that is known. */
export function submitButtonLabel({ workAsks, isChainOn, template }: Approval, total: number) {
  if (workAsks || isChainOn) return 'Submit for approval';
  if (isChainOn === undefined || !template) return 'Submit';
  const needsApproval = template.require_approval && total >= (template.approval_threshold ?? 0);
  return needsApproval ? 'Submit for approval' : 'Issue invoice';
}
