import { centsOf } from '../../lib/formats/cents';
import { localIsoDate } from '../../lib/formats/dates';
import { monthOfWord } from '../../lib/formats/loose-date';
import { type ContractDraft, DEFAULT_TERMS, type ProposedInvoice, withProposals, wordsOf } from '../contract-draft';
import { installment } from './schedules';
import { DOLLARS, matches, pattern, readMoney } from './text';

const MONTHLY_FEE = pattern`(?:USD\s*)?\$\s*(${DOLLARS}(?:\.\d{2})?)\s*(?:\/|per)\s*month`;
const MONTH = /January|February|March|April|May|June|July|August|September|October|November|December/;
const MONTH_RANGE = pattern`\b${MONTH}\s*[–—-]\s*(${MONTH})\s+(20\d{2})`;
const REPEATED =
  /\b(?:monthly|subscription|retainer|hourly|weekly|annually|annual|per\s+(?:month|hour|week|year))\b|\b\/mo\b/i;

/** The monthly fees that follow a range of months, by their cents. */
function boundedFees(text: string) {
  const fees = new Map<number, { amount: number; endDate: string }>();
  for (const { 1: money, index } of matches(text, MONTHLY_FEE)) {
    const amount = readMoney(money);
    if (amount <= 0 || fees.has(centsOf(amount))) continue;
    const [, month, year] = [...matches(text.slice(Math.max(0, index - 120), index), MONTH_RANGE)].at(-1) ?? [];
    if (!month) continue;
    fees.set(centsOf(amount), { amount, endDate: localIsoDate(new Date(Number(year), monthOfWord(month) + 1, 0)) });
  }
  return fees;
}

/** Turns "March–August 2027: $4,000 per month" into one proposal that ends with the range. */
export function foldBoundedMonthlyFee(draft: ContractDraft, text: string): ContractDraft {
  const fees = boundedFees(text);
  const placed = new Set<object>();
  const proposals = draft.proposedInvoices.flatMap((row): ProposedInvoice[] => {
    const fee = fees.get(centsOf(row.amount));
    if (!fee || !REPEATED.test(wordsOf(row))) return [row];
    if (placed.has(fee)) return [];
    placed.add(fee);
    return [row.hasEndDate && row.endDate === fee.endDate ? row : { ...row, hasEndDate: true, endDate: fee.endDate }];
  });
  for (const fee of fees.values()) {
    if (placed.has(fee)) continue;
    const added = installment('Monthly fee', fee.amount, draft.terms || DEFAULT_TERMS);
    proposals.push({ ...added, dueHint: 'Monthly', hasEndDate: true, endDate: fee.endDate });
  }
  const before = draft.proposedInvoices;
  const isSame = proposals.length === before.length && proposals.every((row, at) => row === before[at]);
  return isSame ? draft : withProposals(draft, proposals);
}
