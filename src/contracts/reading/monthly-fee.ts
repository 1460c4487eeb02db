import { centsOf } from '../../lib/formats/cents';
import { localIsoDate } from '../../lib/formats/dates';
import { monthOfWord } from '../../lib/formats/loose-date';
import { capitalised } from '../../lib/formats/names';
import { type ContractDraft, type ProposedInvoice, withProposals } from '../contract-draft';
import { invoiceBillWhen } from '../fee-timing';
import { installment } from './schedules';
import { DOLLARS, matches, pattern, readMoney } from './text';

const MONTH = /January|February|March|April|May|June|July|August|September|October|November|December/;
const MONTH_RANGE = pattern`\b${MONTH}\s*(?:[–—-]|to|through)\s*(${MONTH})\s+(20\d{2})`;
/** Another sentence, another sum, or a word like "from" begins a fee that the range does not end. */
const SAME_FEE = /(?:(?!\b(?:from|after|then|thereafter)\b)[^.;$]){0,120}?/;
const BOUNDED_FEE = pattern`${MONTH_RANGE}${SAME_FEE}\$\s*(${DOLLARS}(?:\.\d{2})?)\s*(?:\/|per|an?|each|every)\s*(month|week|quarter)`;

/** The fees that a range of months ends, by their cents. */
function boundedFees(text: string) {
  const fees = new Map<number, { amount: number; rhythm: string; endDate: string }>();
  for (const [, month = '', year, money, unit = ''] of matches(text, BOUNDED_FEE)) {
    const amount = readMoney(money);
    if (amount <= 0 || fees.has(centsOf(amount))) continue;
    const endDate = localIsoDate(new Date(Number(year), monthOfWord(month) + 1, 0));
    fees.set(centsOf(amount), { amount, rhythm: `${capitalised(unit.toLowerCase())}ly`, endDate });
  }
  return fees;
}

const repeats = (row: ProposedInvoice) => invoiceBillWhen(row).type === 'calendar';

/** Turns "March–August 2027: $4,000 per month" into one proposal that ends with the range. */
export function foldBoundedMonthlyFee(draft: ContractDraft, text: string): ContractDraft {
  const before = draft.proposedInvoices;
  let proposals = before;
  for (const [cents, { amount, rhythm, endDate }] of boundedFees(text)) {
    const alike = before.filter((row) => centsOf(row.amount) === cents);
    const same = alike.filter(repeats);
    const [first] = same;
    if (first && !same.some((row) => row.endDate || row.label !== first.label)) {
      proposals = proposals
        .filter((row) => row === first || !same.includes(row))
        .map((row) => (row === first ? { ...row, hasEndDate: true, endDate } : row));
    } else if (alike.length === 0 && !before.some(repeats)) {
      const added = installment(`${rhythm} fee`, amount, draft.terms);
      proposals = [...proposals, { ...added, dueHint: rhythm, hasEndDate: true, endDate }];
    }
  }
  return proposals === before ? draft : withProposals(draft, proposals);
}
