/*
 * Builds a contract draft from the server's reading and then corrects it against the contract's
 * text. `proposalFromExtraction` turns loose fields, each of which may be null or absent, into a
 * draft with defaults. `readContractText` passes that draft through the correcting steps, each
 * taking the result of the one before. `readContractFile` serves an answer that carries its own
 * text: it chooses the fee rows first, then hands over to `readContractText` and keeps the text
 * with the draft.
 */
import { roundToCents } from '../lib/formats/cents';
import { type Sparse, withDefaults } from '../lib/sparse';
import type { CompanyType } from '../state/company';
import { isAboveZero } from '../work/plan/payment-plan';
import {
  type ContractContact,
  type ContractDraft,
  DEFAULT_TERMS,
  type FeeRow,
  type ProposedInvoice,
  proposalId,
  wordsOf,
} from './contract-draft';
import { sliceFromContract } from './fee-timing';
import { applyMailingAddress } from './reading/addresses';
import { applyInvoiceContacts } from './reading/contacts';
import { extractFeeTable } from './reading/fee-table';
import { attachMilestoneSplits } from './reading/milestone-splits';
import { foldBoundedMonthlyFee } from './reading/monthly-fee';
import { withPayments, withPlaceholder } from './reading/schedules';
import { PERCENT_OF } from './reading/text';

/**
 * Supplies the values for missing fields of a fee row, and its keys also tell the type of
 * `fee_rows` which fields may be missing.
 */
const EMPTY_FEE = { label: '', amount: 0, unit: '', when: '' };

/** The server may leave out any field of a reading. */
type Loose<Fields> = { [Name in keyof Fields]?: Fields[Name] | null };
type Texts<Name extends string> = Loose<Record<Name, string>>;

export type ExtractedInvoice = Texts<'label' | 'terms' | 'due_hint' | 'end_date'> &
  Loose<{
    amount: number;
    percent: number;
    lines: Loose<{ description: string; qty: number; unit_price: number }>[];
    splits: Loose<{ label: string; percent: number; due_hint: string }>[];
  }>;
type ExtractedContact = Texts<'name' | 'email' | 'phone' | 'role' | 'job_title' | 'notes'>;

/** The server's first reading of a contract. Only the reading of a file has `text` and `fee_rows`. */
export type ContractExtraction = Texts<'name' | 'industry' | 'website' | 'description'> &
  Texts<'contact_name' | 'contact_email' | 'contact_phone' | 'terms' | 'currency' | 'doc_kind' | 'text'> &
  Loose<{
    type: CompanyType;
    billing_address: Texts<'line1' | 'line2' | 'city' | 'state' | 'postal_code' | 'country'>;
    proposed_invoices: ExtractedInvoice[];
    summary: string[];
    contacts: ExtractedContact[];
    fee_rows: Sparse<FeeRow, keyof typeof EMPTY_FEE>[];
  }>;

function proposalOf(row: ExtractedInvoice, position: number, terms: string): ProposedInvoice {
  const words = { label: row.label ?? '', dueHint: row.due_hint ?? '' };
  // A percent from the server wins; otherwise the words are searched, so "15% of gross fees" gives
  // 15. Without a match `Number(undefined)` is NaN, which fails `percent > 0` below and leaves the
  // field out.
  const percent = isAboveZero(row.percent) ? row.percent : Number(PERCENT_OF.exec(wordsOf(words))?.[1]);
  // A split without a due hint is timed by its label, so one labelled "On signing" can still bill
  // at the start.
  const slices = (row.splits ?? []).map(({ label, percent, due_hint }) =>
    sliceFromContract(label ?? '', percent ?? 0, due_hint || label || ''),
  );
  // Empty terms fall back to those of the contract. A missing quantity counts as 1, but a stated 0
  // is kept. An end date must bring `hasEndDate` with it, because the plan ignores the end date of
  // a recurring fee without that flag.
  return {
    id: proposalId(position),
    ...words,
    amount: roundToCents(row.amount ?? 0),
    terms: row.terms || terms,
    lines: (row.lines ?? []).map(({ description, qty, unit_price }) => ({
      description: description ?? '',
      qty: qty ?? 1,
      unitPrice: unit_price ?? 0,
    })),
    ...(row.end_date && { hasEndDate: true, endDate: row.end_date }),
    ...(percent > 0 && { percent }),
    ...(slices.length > 0 && { slices }),
  };
}

/**
 * Any role but the exact "Primary" becomes "Billing", a missing one included. A missing name
 * becomes "", by which `proposalFromExtraction` drops the contact.
 */
const contactOf = (row: ExtractedContact): ContractContact => ({
  name: row.name ?? '',
  email: row.email || undefined,
  phone: row.phone || undefined,
  jobTitle: row.job_title || undefined,
  notes: row.notes || undefined,
  role: row.role === 'Primary' ? 'Primary' : 'Billing',
});

function proposalFromExtraction(answer: ContractExtraction): ContractDraft {
  // The same fallback serves the draft and each row without terms of its own. `lacks` records that
  // the terms or the currency are defaults, which could not be told from the values later.
  const terms = answer.terms || DEFAULT_TERMS;
  // Without a first line the whole address is dropped, even if it has a city;
  // `applyMailingAddress` then adds none from the text.
  const address = answer.billing_address;
  return {
    name: answer.name || undefined,
    type: answer.type ?? undefined,
    industry: answer.industry || undefined,
    website: answer.website || undefined,
    description: answer.description || undefined,
    contactName: answer.contact_name || undefined,
    contactEmail: answer.contact_email || undefined,
    contactPhone: answer.contact_phone || undefined,
    billingAddress: address?.line1
      ? {
          line1: address.line1,
          line2: address.line2 ?? '',
          city: address.city ?? '',
          state: address.state ?? '',
          postalCode: address.postal_code ?? '',
          country: address.country ?? 'US',
        }
      : undefined,
    terms,
    currency: answer.currency || 'USD',
    lacks: { terms: !answer.terms, currency: !answer.currency },
    docKind: answer.doc_kind ?? undefined,
    proposedInvoices: (answer.proposed_invoices ?? []).map((row, position) => proposalOf(row, position, terms)),
    summary: answer.summary ?? [],
    contacts: (answer.contacts ?? []).map(contactOf).filter(({ name }) => name),
  };
}

/** Corrects the server's reading by the client's own rules. Each step builds on what those before it have found. */
export function readContractText(answer: ContractExtraction, text: string, feeRows = extractFeeTable(text)) {
  const party = applyMailingAddress(applyInvoiceContacts(proposalFromExtraction(answer), text), text);
  // The payments must be complete before splits are attached to them, and the monthly fee is
  // folded after that, on the rows as they then stand.
  const payments = attachMilestoneSplits(withPayments(party, text, feeRows), text);
  const draft = foldBoundedMonthlyFee(payments, text);
  // A blank text gives no ground for a placeholder, so the draft is returned as it is.
  return text.trim() ? withPlaceholder(draft) : draft;
}

export function readContractFile(answer: ContractExtraction): ContractDraft {
  const text = typeof answer.text === 'string' ? answer.text : '';
  const own = extractFeeTable(text);
  const given = Array.isArray(answer.fee_rows) ? answer.fee_rows : [];
  // The client's own table needs at least two rows to be preferred. With one row or none, the
  // server's rows are used, filled up from `EMPTY_FEE`; if the server gave none either, the list
  // is empty.
  const feeRows = own.length >= 2 ? own : given.map((row) => withDefaults(row, EMPTY_FEE));
  return { ...readContractText(answer, text, feeRows), ...(text && { sourceText: text }) };
}
