import { type ContractDraft, DEFAULT_TERMS, type ProposedInvoice } from '../../contracts/contract-draft';
import { isPlaceholder } from '../../contracts/proposed-plan';
import { parseDateInputValue } from '../../lib/formats/loose-date';
import { pluralize } from '../../lib/formats/plural';
import { isSameParty, matchParty } from '../../lib/parties';
import { newInvoiceLine } from '../../sample-ledger/ledger';
import type { PlatformCompany } from '../../state/company';
import { liveId } from '../../state/ids';
import type { InvoiceLine } from '../../state/ledger';
import type { InvoiceRecord } from '../invoice-record';
import type { Editor } from './editor';
import type { InvoiceExtraction } from './editor-api';
import { type Choices, chooseTerms, discountOf, normalizeTermsLabel } from './invoice-form';
import { lineFromApi, savedLines } from './lines/invoice-lines';
import type { Found } from './readings';

const plain = (name: string) => name.trim().toLowerCase();

/** What is in doubt about the customer that was found for a name. */
function doubtAbout(name: string, match: PlatformCompany | undefined, isAmbiguous: boolean) {
  if (match) return `${name} was taken for ${match.name}. Choose another company if it is not.`;
  if (isAmbiguous) return `Several of your companies match ${name}. Choose the company before saving.`;
  return `${name} is not one of your companies yet. Choose the company before saving.`;
}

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
  if (invoiceId === null) host.onToast(doubtAbout(name, match, isAmbiguous));
  return { companyId: match?.id, isGuess: true };
}

/** The choices that a document and an earlier invoice both name. What is empty there is left out, and keeps its value. */
function namedChoices(source: Pick<InvoiceExtraction, 'terms' | 'currency' | 'customer_po' | 'notes'>) {
  const { terms, currency, customer_po, notes } = source;
  const choices: Partial<Choices> = terms ? chooseTerms(normalizeTermsLabel(terms)) : {};
  if (currency) choices.currency = currency;
  if (customer_po) choices.poNumber = customer_po;
  if (notes) choices.notes = notes;
  return choices;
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
  const values = namedChoices(reading);
  if (reading.contact_email && !keepsContact) {
    values.contactEmail = reading.contact_email;
    values.contactId = null;
  }
  if (invoiceDate) {
    values.invoiceDate = invoiceDate;
    values.dateBasis = 'date_created';
  }
  if (customDueDate) values.customDueDate = customDueDate;
  read({
    name,
    ...customer,
    file,
    values,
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

/** An item's text, which names its payment. */
function textOfItem(description: string, label: string) {
  const own = description.trim();
  if (plain(own).includes(plain(label))) return own;
  return own ? `${label} — ${own}` : label;
}

/** A payment's items, each naming the payment. Items that don't add up to its amount give way to a single one. */
export function linesOfPayment(payment: Pick<ProposedInvoice, 'label' | 'amount' | 'lines'>): InvoiceLine[] {
  const label = payment.label.trim();
  const lines = payment.lines.flatMap(({ description, qty, unitPrice }) => {
    const text = textOfItem(description, label);
    const line = {
      sku: '',
      description: text,
      qty: finiteOr(qty, 0) > 0 ? qty : 1,
      unitPrice: finiteOr(unitPrice, 0),
    };
    return text ? newInvoiceLine(line) : [];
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
  const values: Partial<Choices> = terms ? chooseTerms(terms) : {};
  if (draft.currency) values.currency = draft.currency;
  editor.read({
    name: draft.name,
    ...matchCustomer(editor, draft.name?.trim()),
    file,
    values,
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
  const customer = isOwn ? { companyId: form.companyId, name } : {};
  read({ ...copy, ...customer, isCopy: true });
}

/** Copies an earlier invoice, with the tax and the currency that its amounts had. */
export function copyInvoice(editor: Editor, invoice: InvoiceRecord) {
  const { lines, taxExempt, taxRate } = savedLines(invoice);
  const values: Partial<Choices> = { ...namedChoices(invoice), ...discountOf(invoice), taxExempt, taxRate };
  if (invoice.work_id && editor.invoiceId === null) values.workId = liveId(invoice.work_id);
  readCopy(editor, { lines, values });
}

export const draftsCreated = (count: number) => `Created ${pluralize(count, 'draft invoice')} from contract`;
