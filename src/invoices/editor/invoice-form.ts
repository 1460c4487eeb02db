import type { ApiContact } from '../../companies/company-list';
import type { StoredFile } from '../../files/stored-file';
import { parseDateInputValue, parseLooseDisplayDate } from '../../lib/formats/loose-date';
import { findArProfile, newInvoiceLine } from '../../receivables/ledger';
import type { PlatformData } from '../../state/data';
import { linkedId, liveId } from '../../state/ids';
import { type InvoiceTemplate, paymentTermsLabel } from '../../state/invoice-template';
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
  seedLines?: Partial<Pick<InvoiceLine, 'sku' | 'description' | 'qty' | 'unitPrice' | 'discountPct' | 'taxPct'>>[];
};

type Mark = 'contact' | 'terms' | 'notes' | 'currency' | 'discount' | 'tax';

/** Everything but the lines, which are kept apart so that typing in a line draws none of these fields again. */
export type InvoiceForm = {
  companyId: string;
  workId: string;
  contactId: number | null;
  contactEmail: string;
  notes: string;
  poNumber: string;
  terms: string;
  currency: string;
  dateBasis: InvoiceTemplate['defaultInvoiceDate'];
  invoiceDate: Date;
  /** Null while the due date follows from the terms. */
  customDueDate: Date | null;
  taxExempt: boolean;
  taxRate: number;
  showDiscount: boolean;
  discountPercent: number;
  discountLabel: string;
  attachments: EditorAttachment[];
  /** The invoice's attachment files on the server, as last known. */
  storedFileIds: number[];
  templateId: number | null;
  accountId: number | null;
  wantsStripe: boolean;
  wantsQuickBooks: boolean;
  /** What the person or a reading has chosen. Defaults that arrive later leave it alone. */
  chosen: Partial<Record<Mark, boolean>>;
};

/** Fields to set, or a function that gives them. Marks in `chosen` are added to those that the form has. */
export type FormChange = Partial<InvoiceForm> | ((form: InvoiceForm) => Partial<InvoiceForm>);

export function changeForm(form: InvoiceForm, change: FormChange): InvoiceForm {
  const fields = typeof change === 'function' ? change(form) : change;
  return { ...form, ...fields, chosen: { ...form.chosen, ...fields.chosen } };
}

type Opening = { data: PlatformData; seed?: InvoiceEditorSeed; doc?: ArDoc; firstCustomerId?: string };

export function initialForm({ data, seed = {}, doc, firstCustomerId = '' }: Opening): InvoiceForm {
  const template = data.invoiceTemplate;
  const companyId = doc?.companyId || seed.companyId || firstCustomerId;
  const profile = findArProfile(data, companyId);
  const byQuickBooks = template.paymentLinkProvider === 'quickbooks';
  const form: InvoiceForm = {
    companyId,
    workId: doc?.workId || seed.workId || '',
    contactId: null,
    contactEmail: '',
    notes: seed.notes || template.defaultNote,
    poNumber: seed.poNumber ?? '',
    terms: seed.terms || profile?.terms || paymentTermsLabel(template),
    currency: profile?.currency || template.currency,
    dateBasis: template.defaultInvoiceDate,
    invoiceDate: new Date(),
    customDueDate: null,
    taxExempt: !template.taxEnabled,
    taxRate: template.taxRate,
    showDiscount: template.showDiscountRow,
    discountPercent: template.discountRowPercent,
    discountLabel: template.discountRowLabel,
    attachments: doc?.attachments.length
      ? doc.attachments
      : template.defaultAttachments.map((attachment) => ({ ...attachment, fromTemplate: true })),
    storedFileIds: [],
    templateId: null,
    accountId: null,
    wantsStripe: template.includePaymentLink && !byQuickBooks,
    wantsQuickBooks: template.includePaymentLink && byQuickBooks,
    chosen: { terms: Boolean(seed.terms), notes: Boolean(seed.notes) },
  };
  return doc?.lines.length ? { ...form, ...fieldsOfDoc(doc) } : form;
}

/** Saving writes these fields back, so a draft of the ledger must open with its own values. */
function fieldsOfDoc({ lines, terms, currency, customerPo, dueDate }: ArDoc): Partial<InvoiceForm> {
  const { taxExempt, taxRate } = reopenLines(lines);
  return { taxExempt, taxRate, terms, currency, poNumber: customerPo, customDueDate: parseLooseDisplayDate(dueDate) };
}

export function initialLines(doc?: ArDoc, seed?: InvoiceEditorSeed): InvoiceLine[] {
  if (doc?.lines.length) return reopenLines(doc.lines).lines;
  const seeded = seed?.seedLines?.map(({ sku = '', qty = 1, taxPct = 0, ...line }) => ({
    ...newInvoiceLine({ ...line, sku, qty }),
    taxPct,
  }));
  return seeded?.length ? seeded : [blankLine()];
}

export function normalizeTermsLabel(text?: string | null): string {
  const terms = text?.trim() || 'Net 30';
  return PAYMENT_TERMS_OPTIONS.find(({ id }) => id === terms)?.label ?? terms;
}

export const dueDateOf = ({ customDueDate, invoiceDate, terms }: InvoiceForm) =>
  customDueDate ?? addCalendarDays(invoiceDate, paymentTermsOffsetFromLabel(terms));

export const chooseTerms = (terms: string): FormChange => ({ terms, customDueDate: null, chosen: { terms: true } });
export const chooseCurrency = (currency: string): FormChange => ({ currency, chosen: { currency: true } });
export const chooseNotes = (notes: string): FormChange => ({ notes, chosen: { notes: true } });

export const chooseCustomer = (data: PlatformData, companyId: string) => (form: InvoiceForm) => {
  const { terms, currency } = findArProfile(data, companyId) ?? {};
  const changes: FormChange[] = [
    { companyId, workId: '', attachments: keepSelectedAttachments(form.attachments, []) },
    // The contacts are loaded only when the customer changes, so choosing the same one again keeps the contact.
    companyId === form.companyId ? {} : { contactId: null, contactEmail: '', chosen: { contact: false } },
    terms ? chooseTerms(terms) : {},
    currency ? chooseCurrency(currency) : {},
  ];
  return changes.reduce(changeForm, form);
};

export const takeContacts = (contacts: ApiContact[]) => (form: InvoiceForm) => {
  const reachable = contacts.filter(({ email }) => email);
  const contact = reachable.find(({ roles }) => roles.includes('Billing')) ?? reachable[0];
  return contact && !form.chosen.contact ? { contactId: contact.id, contactEmail: contact.email } : {};
};

export const contactWithEmail = (contacts: ApiContact[], email: string) =>
  contacts.find((contact) => contact.email && contact.email.toLowerCase() === email.trim().toLowerCase());

function termsOf(template: InvoiceTemplateRecord) {
  const { payment_terms: paymentTerms, custom_due_days: customDueDays, custom_due_unit: customDueUnit } = template;
  // The bare word "Custom" would count as 30 days, whatever the template says.
  const isCustom = paymentTerms === 'custom' && customDueDays > 0;
  return isCustom
    ? paymentTermsLabel({ paymentTerms, customDueDays, customDueUnit })
    : normalizeTermsLabel(paymentTerms);
}

/** Fills in a template's defaults wherever nothing has been chosen. */
export const takeTemplate =
  (template: InvoiceTemplateRecord) =>
  ({ chosen, discountLabel }: InvoiceForm): Partial<InvoiceForm> => ({
    ...(!chosen.terms && template.payment_terms && { terms: termsOf(template), customDueDate: null }),
    ...(!chosen.currency && template.currency && { currency: template.currency }),
    ...(!chosen.notes && { notes: template.default_note ?? '' }),
    ...(!chosen.discount && {
      showDiscount: template.show_discount_row,
      discountPercent: (template.show_discount_row && Number(template.discount_row_percent)) || 0,
      discountLabel: template.discount_row_label || discountLabel,
    }),
    ...(!chosen.tax && { taxExempt: !template.tax_enabled, taxRate: Number(template.tax_rate) || 0 }),
  });

export function discountOf({ bill_discount_pct }: InvoiceRecord) {
  const discountPercent = Number(bill_discount_pct) || 0;
  return { showDiscount: discountPercent > 0, discountPercent };
}

/** Fills the form from a saved invoice. Without `files`, which could not be listed, the stored entries stay. */
export const takeInvoice = (invoice: InvoiceRecord, files?: StoredFile[]) => (form: InvoiceForm) => {
  const { taxExempt, taxRate } = savedLines(invoice);
  const stored =
    files?.filter(({ purpose }) => purpose === 'attachment').map(toStoredEntry) ??
    form.attachments.filter(({ fileId }) => fileId);
  return {
    companyId: liveId(invoice.company_id),
    workId: linkedId(invoice.work_id),
    terms: normalizeTermsLabel(invoice.terms),
    currency: invoice.currency || 'USD',
    poNumber: invoice.customer_po ?? '',
    notes: invoice.notes ?? '',
    contactId: invoice.contact_id ?? null,
    contactEmail: invoice.contact_email ?? '',
    accountId:
      invoice.stripe_account_row_id ?? form.accountId ?? primaryStripeAccountId(invoice.stripe_accounts) ?? null,
    wantsStripe: invoice.show_stripe_link !== false,
    wantsQuickBooks: invoice.show_quickbooks_link !== false,
    ...discountOf(invoice),
    taxExempt,
    taxRate,
    customDueDate: parseDateInputValue(invoice.due_date ?? ''),
    attachments: [
      ...form.attachments.filter(({ fromTemplate }) => fromTemplate),
      ...(invoice.linked_file_ids ?? []).map((id) => toLinkedEntry(id)),
      ...stored,
      ...form.attachments.filter(({ file }) => file),
    ],
    storedFileIds: stored.flatMap(({ fileId }) => fileId ?? []),
    chosen: { contact: true, terms: true, notes: true, currency: true, discount: true, tax: true },
  } satisfies Partial<InvoiceForm>;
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
