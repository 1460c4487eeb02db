import { type ContractDraft, DEFAULT_TERMS, type ProposedInvoice } from '../../contracts/contract-draft';
import { isPlaceholder } from '../../contracts/proposed-plan';
import { parseDateInputValue } from '../../lib/formats/loose-date';
import { pluralize } from '../../lib/formats/plural';
import { isSameParty, matchParty } from '../../lib/parties';
import { newInvoiceLine } from '../../sample-ledger/ledger';
import { liveId } from '../../state/ids';
import type { InvoiceLine } from '../../state/ledger';
import type { InvoiceRecord } from '../invoice-record';
import type { Editor } from './editor';
import type { InvoiceExtraction } from './editor-api';
import { chooseTerms, discountOf, normalizeTermsLabel } from './invoice-form';
import { lineFromApi, savedLines } from './lines/invoice-lines';
import type { Found } from './readings';

const plain = (name: string) => name.trim().toLowerCase();

/** Finds the customer that a document names, and says so where that is in doubt. A saved invoice keeps its customer. */
function matchCustomer(
  { host, customers, invoiceId, reading }: Editor,
  name: string | undefined,
): Pick<Found, 'companyId' | 'isGuess'> {
  if (!name) return {};
  const { match, isAmbiguous } = matchParty(customers, name);
  if (match && isSameParty(match.name, name)) return { companyId: match.id };
  // The customer that was chosen for an earlier document of that party holds for this one too.
  if (isSameParty(reading?.name ?? '', name)) return {};
  const doubt = match
    ? `${name} was taken for ${match.name}. Choose another company if it is not.`
    : isAmbiguous
      ? `Several of your companies match ${name}. Choose the company before saving.`
      : `${name} is not one of your companies yet. Choose the company before saving.`;
  if (invoiceId === null) host.onToast(doubt);
  return { companyId: match?.id, isGuess: true };
}

/** Fills the form from a document. A field that the reading leaves empty keeps its value. */
export function applyExtraction(editor: Editor, reading: InvoiceExtraction, file?: File) {
  const { form, invoiceId, read } = editor;
  const name = reading.customer_name?.trim() || undefined;
  const customer = matchCustomer(editor, name);
  // A saved invoice keeps its customer, and another company's contact must not be added to it.
  const keepsContact = invoiceId !== null && name !== undefined && customer.companyId !== form.companyId;
  const invoiceDate = parseDateInputValue(reading.invoice_date ?? '');
  const customDueDate = parseDateInputValue(reading.due_date ?? '');
  read({
    name,
    ...customer,
    file,
    values: {
      ...(reading.contact_email && !keepsContact && { contactEmail: reading.contact_email, contactId: null }),
      ...(reading.terms && chooseTerms(normalizeTermsLabel(reading.terms))),
      ...(reading.currency && { currency: reading.currency }),
      ...(reading.customer_po && { poNumber: reading.customer_po }),
      ...(invoiceDate && { invoiceDate, dateBasis: 'date_created' }),
      ...(customDueDate && { customDueDate }),
      ...(reading.notes && { notes: reading.notes }),
    },
    lines: reading.lines?.length
      ? reading.lines.map(({ sku, description, qty, unit_price }) => lineFromApi({ sku, description, qty, unit_price }))
      : undefined,
  });
}

/** A contract with only the terms and the currency that it names. The form's own hold for the others. */
export function asWritten(draft: ContractDraft): ContractDraft {
  const termsIn = (terms: string) => (draft.lacks?.terms && terms === DEFAULT_TERMS ? '' : terms);
  return {
    ...draft,
    terms: termsIn(draft.terms),
    currency: draft.lacks?.currency ? '' : draft.currency,
    proposedInvoices: draft.proposedInvoices.map((proposal) => ({ ...proposal, terms: termsIn(proposal.terms) })),
  };
}

const finiteOr = (value: number, fallback: number) => (Number.isFinite(value) ? value : fallback);

/** A payment's items, each naming the payment. Items that don't add up to its amount give way to a single one. */
export function linesOfPayment(payment: Pick<ProposedInvoice, 'label' | 'amount' | 'lines'>): InvoiceLine[] {
  const label = payment.label.trim();
  const lines = payment.lines.flatMap(({ description, qty, unitPrice }) => {
    const own = description.trim();
    const named = plain(own).includes(plain(label)) ? own : own ? `${label} — ${own}` : label;
    const line = {
      sku: '',
      description: named,
      qty: finiteOr(qty, 0) > 0 ? qty : 1,
      unitPrice: finiteOr(unitPrice, 0),
    };
    return named ? newInvoiceLine(line) : [];
  });
  const sum = lines.reduce((total, { qty, unitPrice }) => total + qty * unitPrice, 0);
  if (lines.length > 0 && Math.abs(sum - payment.amount) <= 0.009) return lines;
  const unitPrice = finiteOr(payment.amount, 0);
  return [newInvoiceLine({ sku: '', description: label || 'Contract installment', qty: 1, unitPrice })];
}

/** Fills the form from a contract and the first payment that it proposes. */
export function applyContractDraft(
  editor: Editor,
  draft: ContractDraft,
  source: { name: string; text: string },
  file?: File,
) {
  const payments = draft.proposedInvoices
    .filter((payment) => !isPlaceholder(payment))
    .map((payment) => ({ ...payment, isTicked: true }));
  const [first] = payments;
  const terms = first?.terms || draft.terms;
  editor.read({
    name: draft.name,
    ...matchCustomer(editor, draft.name?.trim()),
    file,
    values: { ...(terms && chooseTerms(terms)), ...(draft.currency && { currency: draft.currency }) },
    lines: first && linesOfPayment(first).map((line, at) => ({ ...line, sku: `CONTRACT-${at + 1}` })),
    plan: { ...source, payments, openId: first?.id },
  });
}

/** The customer's invoice that was issued last, else its newest draft. */
export function lastInvoice(invoices: InvoiceRecord[]): InvoiceRecord | undefined {
  const [last] = invoices
    .filter(({ lines, status }) => lines?.length && status !== 'voided')
    .sort((a, b) => (b.issued_at ?? '').localeCompare(a.issued_at ?? '') || b.created_at.localeCompare(a.created_at));
  return last;
}

/** Fills in a copy of the chosen customer's last invoice. */
export function readCopy({ customers, form, reading, read }: Editor, copy: Pick<Found, 'values' | 'lines'>) {
  // A document whose party is not known belongs to whichever customer is chosen for it.
  const isOwn = !reading || reading.companyId;
  const name = customers.find(({ id }) => id === form.companyId)?.name;
  read({ ...copy, ...(isOwn && { companyId: form.companyId, name }), isCopy: true });
}

/** Copies an earlier invoice, with the tax and the currency that its amounts had. */
export function copyInvoice(editor: Editor, invoice: InvoiceRecord) {
  const { lines, taxExempt, taxRate } = savedLines(invoice);
  readCopy(editor, {
    lines,
    values: {
      ...discountOf(invoice),
      taxExempt,
      taxRate,
      ...(invoice.currency && { currency: invoice.currency }),
      ...(invoice.work_id && editor.invoiceId === null && { workId: liveId(invoice.work_id) }),
      ...(invoice.terms && chooseTerms(normalizeTermsLabel(invoice.terms))),
      ...(invoice.notes && { notes: invoice.notes }),
      ...(invoice.customer_po && { poNumber: invoice.customer_po }),
    },
  });
}

export const draftsCreated = (count: number) => `Created ${pluralize(count, 'draft invoice')} from contract`;
