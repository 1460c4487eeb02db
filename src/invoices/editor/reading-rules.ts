import type { ContractDraft, ProposedInvoice } from '../../contracts/contract-draft';
import { parseDateInputValue } from '../../lib/formats/loose-date';
import { pluralize } from '../../lib/formats/plural';
import { newInvoiceLine } from '../../receivables/ledger';
import type { PlatformCompany } from '../../state/company';
import { liveId } from '../../state/ids';
import type { InvoiceLinePayload } from '../invoice-payload';
import type { InvoiceRecord } from '../invoice-record';
import { toPickedFile } from './attachments';
import type { Editor } from './editor';
import type { InvoiceExtraction } from './editor-api';
import {
  chooseCurrency,
  chooseCustomer,
  chooseNotes,
  chooseTerms,
  discountOf,
  normalizeTermsLabel,
} from './invoice-form';
import { lineFromApi } from './lines/invoice-lines';

const plain = (name: string) => name.trim().toLowerCase();

/** The customer that a document means: the one of that name, or else the only one with a similar name. */
export function matchCustomer<Company extends Pick<PlatformCompany, 'name'>>(customers: Company[], given: string) {
  const wanted = plain(given);
  const similar = customers.filter(({ name }) => {
    const own = plain(name);
    return own.length > 2 && (own.includes(wanted) || wanted.includes(own));
  });
  const match = customers.find(({ name }) => plain(name) === wanted) ?? (similar.length === 1 ? similar[0] : undefined);
  return { match, isAmbiguous: !match && similar.length > 1 };
}

function attach({ change }: Editor, file: File) {
  const picked = toPickedFile(file);
  change(({ attachments }) =>
    attachments.some((entry) => entry.file === file) ? {} : { attachments: [...attachments, picked] },
  );
}

/** A saved invoice keeps its customer and its work. Otherwise it would be saved with another company's contact. */
const isUnsaved = ({ invoiceId }: Editor) => invoiceId === null;

/** Fills the form from a document. A field that the reading leaves empty keeps its value. */
export function applyExtraction(editor: Editor, reading: InvoiceExtraction, file?: File) {
  const { host, customers, change, setLines } = editor;
  const name = reading.customer_name?.trim();
  if (name && isUnsaved(editor)) {
    const { match, isAmbiguous } = matchCustomer(customers, name);
    const doubt = isAmbiguous ? `Several of your companies match ${name}` : `${name} is not one of your companies yet`;
    if (match) change(chooseCustomer(host.data, match.id));
    else host.onToast(`${doubt}. Choose the company before saving.`);
  }
  if (reading.contact_email) change({ contactEmail: reading.contact_email, chosen: { contact: true } });
  if (reading.terms) change(chooseTerms(normalizeTermsLabel(reading.terms)));
  if (reading.currency) change(chooseCurrency(reading.currency));
  if (reading.customer_po) change({ poNumber: reading.customer_po });
  const invoiceDate = parseDateInputValue(reading.invoice_date ?? '');
  if (invoiceDate) change({ invoiceDate, dateBasis: 'date_created' });
  const customDueDate = parseDateInputValue(reading.due_date ?? '');
  if (customDueDate) change({ customDueDate, chosen: { terms: true } });
  if (reading.notes) change(chooseNotes(reading.notes));
  if (reading.lines?.length) {
    setLines(
      reading.lines.map(({ sku, description, qty, unit_price }) => lineFromApi({ sku, description, qty, unit_price })),
    );
  }
  if (file) attach(editor, file);
}

/** Fills the form from a contract and its first proposed invoice. */
export function applyContractDraft(editor: Editor, draft: ContractDraft, file?: File) {
  const { host, customers, change, setLines } = editor;
  if (draft.terms) change(chooseTerms(draft.terms));
  if (draft.currency) change({ currency: draft.currency });
  const customer = customers.find(({ name }) => name.toLowerCase() === draft.name?.toLowerCase());
  if (customer && isUnsaved(editor)) change(chooseCustomer(host.data, customer.id));
  if (file) attach(editor, file);
  const [first] = draft.proposedInvoices;
  if (!first) return;
  setLines(first.lines.map((line, at) => newInvoiceLine({ ...line, sku: `CONTRACT-${at + 1}` })));
  if (first.terms) change(chooseTerms(first.terms));
}

export function repeatInvoice(editor: Editor, invoice: InvoiceRecord) {
  const { change, setLines } = editor;
  setLines((invoice.lines ?? []).map(lineFromApi));
  if (invoice.work_id && isUnsaved(editor)) change({ workId: liveId(invoice.work_id) });
  if (invoice.terms) change(chooseTerms(normalizeTermsLabel(invoice.terms)));
  if (invoice.notes) change(chooseNotes(invoice.notes));
  if (invoice.customer_po) change({ poNumber: invoice.customer_po });
  change({ ...discountOf(invoice), chosen: { discount: true } });
}

const finiteOr = (value: number, fallback: number) => (Number.isFinite(value) ? value : fallback);

/** A proposal's lines, each naming the proposal. Lines that don't add up to its amount give way to a single line. */
export function proposalInvoiceLines(proposal: Pick<ProposedInvoice, 'label' | 'amount' | 'lines'>) {
  const label = proposal.label.trim();
  const line = (description: string, qty: number, price: number): InvoiceLinePayload => ({
    sku: '',
    description,
    qty: finiteOr(qty, 0) > 0 ? qty : 1,
    unit_price: finiteOr(price, 0),
    discount_pct: 0,
    tax_pct: 0,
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
