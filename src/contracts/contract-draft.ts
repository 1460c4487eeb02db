import { pluralize } from '../lib/formats/plural';
import type { Address, CompanyType } from '../state/company';
import type { AdditionalFee, BillWhen, MilestoneSlice } from '../state/payment-plan';
import type { EstimateUnit } from '../work/plan/forecast';
import { isAboveZero } from '../work/plan/payment-plan';

/** One row of a fee schedule in a contract's text. */
export type FeeRow = {
  label: string;
  /** The fee in dollars, or 0 for a row with only a percent. */
  amount: number;
  /** What the amount is charged for: "month", "hour", "year", "week" or "qualified lead". Empty for a single fee. */
  unit: string;
  /** What triggers the payment; may be empty. */
  when: string;
  percent?: number;
};

export type ProposedLine = { description: string; qty: number; unitPrice: number };

/** An invoice or a bill that a contract suggests. */
export type ProposedInvoice = {
  id: string;
  label: string;
  amount: number;
  terms: string;
  /** The contract's own words on when the payment is due. */
  dueHint: string;
  lines: ProposedLine[];
  billWhen?: BillWhen;
  percent?: number;
  /** When the payment falls due, counted from today in `estimateUnit`. */
  estimateAmount?: number;
  estimateUnit?: EstimateUnit;
  forecastDate?: string;
  startDate?: string;
  endDate?: string;
  hasEndDate?: boolean;
  additional?: AdditionalFee;
  slices?: MilestoneSlice[];
};

export type ContractContact = {
  name: string;
  email?: string;
  phone?: string;
  jobTitle?: string;
  notes?: string;
  role: 'Primary' | 'Billing';
};

/** What was read from one contract, for a person to review before anything is saved. */
export type ContractDraft = {
  name?: string;
  type?: CompanyType;
  industry?: string;
  website?: string;
  description?: string;
  contactName?: string;
  contactEmail?: string;
  contactPhone?: string;
  billingAddress?: Address;
  terms: string;
  currency: string;
  /** Tells which of `terms` and `currency` the contract does not name, so that they hold a default. */
  lacks?: { terms: boolean; currency: boolean };
  docKind?: string;
  proposedInvoices: ProposedInvoice[];
  /** Short lines that tell the person what was found. */
  summary: string[];
  contacts: ContractContact[];
  /** The text that the server took from an uploaded file. */
  sourceText?: string;
};

export const DEFAULT_TERMS = 'Net 30';

const randomPart = () => Math.random().toString(36).slice(2, 9).padEnd(7, '0');
/** Makes a random id for a proposal. Proposals that are made together also get their position in it. */
export const proposalId = (position?: number) => `cx-${position === undefined ? '' : `${position}-`}${randomPart()}`;

export function emptyProposedInvoice(given: Partial<ProposedInvoice> = {}): ProposedInvoice {
  const { label = '', amount = 0 } = given;
  const row: ProposedInvoice = {
    id: given.id ?? proposalId(),
    label,
    amount,
    terms: given.terms ?? DEFAULT_TERMS,
    dueHint: given.dueHint ?? '',
    lines: given.lines ?? [{ description: label || 'Fee', qty: 1, unitPrice: amount }],
    billWhen: given.billWhen ?? { type: 'confirm' },
  };
  if (given.percent !== undefined) row.percent = given.percent;
  if (given.estimateAmount !== undefined) row.estimateAmount = given.estimateAmount;
  if (given.estimateUnit) row.estimateUnit = given.estimateUnit;
  if (given.startDate) row.startDate = given.startDate;
  if (given.endDate) row.endDate = given.endDate;
  if (given.hasEndDate !== undefined) row.hasEndDate = given.hasEndDate;
  if (given.additional) row.additional = given.additional;
  if (given.slices?.length) row.slices = given.slices;
  return row;
}

/** The words by which a proposal is classified. */
export const wordsOf = ({ label, dueHint }: Pick<ProposedInvoice, 'label' | 'dueHint'>) => `${label} ${dueHint}`;

export const hasPercentOfPhrase = (text: string) => /\d\s*%\s+of\b/i.test(text);
/** Whether a proposal is a share of something else, such as a commission. */
export const isPercentRow = (row: ProposedInvoice) => isAboveZero(row.percent) || hasPercentOfPhrase(wordsOf(row));

/** Replaces a draft's proposals, and the line of its summary that counts them. */
export function withProposals(draft: ContractDraft, proposedInvoices: ProposedInvoice[]): ContractDraft {
  const count = proposedInvoices.length;
  const summary = [
    ...draft.summary.filter((line) => !/invoice draft|billing milestone/i.test(line)),
    pluralize(count, 'billing milestone proposed', 'billing milestones proposed'),
  ];
  return { ...draft, proposedInvoices, summary };
}
