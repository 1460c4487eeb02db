import { type ContractDraft, DEFAULT_TERMS, type ProposedInvoice } from '../../contracts/contract-draft';
import { parseDateInputValue } from '../../lib/formats/loose-date';
import { pluralize } from '../../lib/formats/plural';
import { matchParty } from '../../lib/parties';
import { newInvoiceLine } from '../../sample-ledger/ledger';
import { liveId } from '../../state/ids';
import type { InvoiceLinePayload } from '../invoice-payload';
import type { InvoiceRecord } from '../invoice-record';
import type { Editor } from './editor';
import type { InvoiceExtraction } from './editor-api';
import { chooseTerms, discountOf, normalizeTermsLabel } from './invoice-form';
import { lineFromApi, savedLines } from './lines/invoice-lines';

const plain = (name: string) => name.trim().toLowerCase();

/** Fills the form from a document. A field that the reading leaves empty keeps its value. */
export function applyExtraction(editor: Editor, reading: InvoiceExtraction, file?: File) {
  const { host, customers, form, invoiceId, read } = editor;
  const name = reading.customer_name?.trim() || undefined;
  const { match, isAmbiguous } = name ? matchParty(customers, name) : {};
  if (name && !match && invoiceId === null) {
    const doubt = isAmbiguous ? `Several of your companies match ${name}` : `${name} is not one of your companies yet`;
    host.onToast(`${doubt}. Choose the company before saving.`);
  }
  // A saved invoice keeps its customer, and another company's contact must not be added to it.
  const keepsContact = invoiceId !== null && name !== undefined && match?.id !== form.companyId;
  const invoiceDate = parseDateInputValue(reading.invoice_date ?? '');
  const customDueDate = parseDateInputValue(reading.due_date ?? '');
  read({
    ...{ isContract: false, name, companyId: match?.id, file },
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

/** A contract with only the terms and the currency that it names. The customer's own hold for the others. */
export function asWritten(draft: ContractDraft): ContractDraft {
  const termsIn = (terms: string) => (draft.lacks?.terms && terms === DEFAULT_TERMS ? '' : terms);
  return {
    ...draft,
    terms: termsIn(draft.terms),
    currency: draft.lacks?.currency ? '' : draft.currency,
    proposedInvoices: draft.proposedInvoices.map((proposal) => ({ ...proposal, terms: termsIn(proposal.terms) })),
  };
}

/** Fills the form from a contract and its first proposed invoice. */
export function applyContractDraft({ customers, read }: Editor, draft: ContractDraft, file?: File) {
  const [first] = draft.proposedInvoices;
  const terms = first?.terms || draft.terms;
  read({
    ...{ isContract: true, name: draft.name, file },
    companyId: customers.find(({ name }) => name.toLowerCase() === draft.name?.toLowerCase())?.id,
    values: { ...(terms && chooseTerms(terms)), ...(draft.currency && { currency: draft.currency }) },
    lines: first?.lines.map((line, at) => newInvoiceLine({ ...line, sku: `CONTRACT-${at + 1}` })),
  });
}

/** Copies an earlier invoice, with the tax and the currency that its amounts had. */
export function repeatInvoice({ invoiceId, change, setLines }: Editor, invoice: InvoiceRecord) {
  const { lines, taxExempt, taxRate } = savedLines(invoice);
  setLines(lines);
  change({
    ...discountOf(invoice),
    ...{ taxExempt, taxRate },
    ...(invoice.currency && { currency: invoice.currency }),
    ...(invoice.work_id && invoiceId === null && { workId: liveId(invoice.work_id) }),
    ...(invoice.terms && chooseTerms(normalizeTermsLabel(invoice.terms))),
    ...(invoice.notes && { notes: invoice.notes }),
    ...(invoice.customer_po && { poNumber: invoice.customer_po }),
  });
}

const finiteOr = (value: number, fallback: number) => (Number.isFinite(value) ? value : fallback);

/** A proposal's lines, each naming the proposal. Lines that don't add up to its amount give way to a single line. */
export function proposalInvoiceLines(proposal: Pick<ProposedInvoice, 'label' | 'amount' | 'lines'>, taxRate: number) {
  const label = proposal.label.trim();
  const line = (description: string, qty: number, price: number): InvoiceLinePayload => ({
    sku: '',
    description,
    qty: finiteOr(qty, 0) > 0 ? qty : 1,
    unit_price: finiteOr(price, 0),
    discount_pct: 0,
    tax_pct: taxRate,
  });
  const lines = proposal.lines.flatMap(({ description, qty, unitPrice }) => {
    const own = description.trim();
    const named = plain(own).includes(plain(label)) ? own : own ? `${label} — ${own}` : label;
    return named ? line(named, qty, unitPrice) : [];
  });
  const sum = lines.reduce((total, { qty, unit_price }) => total + qty * unit_price, 0);
  const addsUp = lines.length > 0 && Math.abs(sum - proposal.amount) <= 0.009;
  return addsUp ? lines : [line(label || 'Contract installment', 1, proposal.amount)];
}

export const draftsCreated = (count: number) => `Created ${pluralize(count, 'draft invoice')} from contract`;
