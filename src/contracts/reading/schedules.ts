import { roundToCents } from '../../lib/formats/cents';
import { capitalised } from '../../lib/formats/names';
import { isAboveZero, sumToCents } from '../../work/plan/payment-plan';
import {
  type ContractDraft,
  type FeeRow,
  isPercentRow,
  type ProposedInvoice,
  type ProposedLine,
  proposalId,
  withProposals,
  wordsOf,
} from '../contract-draft';
import { additionalFromWords, classifyProposedAdditional, isBilledInParts } from '../fee-timing';
import { proposalsFromFeeRows } from './fee-table';
import { makeWhole, type Share, sharesOf } from './shares';
import { DUE_WORD, feeSentences, linesOf, matches, namesNoFee, pattern, readMoney, shortened, WHOLE } from './text';

const NUMBER = /\d[\d,]*(?:\.\d{1,2})?/;
const SUM = pattern`\$\s*(?!${NUMBER}\s*(?:million|thousand|[km]\b))(${NUMBER})`;
const TOTAL = pattern`${WHOLE}[^.;$\d]{0,40}${SUM}`;
const PRICE_LABEL = /\b(?:fees?|amount|price|value)\b/i;
const PRICE_NAME = pattern`${PRICE_LABEL}[^.;$\d]{0,40}${SUM}`;
const PRICE = pattern` ?(?:@ ?\$?|[—-]? ?\$) ?(?<price>${NUMBER})`;
// The quantity is taken whole, or "Design @ 150" would be 15 at a price of 0.
const DESCRIPTION_FIRST = pattern`^(?:[-•*] ?)?(?<description>.+?) [x×@] ?(?<qty>[\d,]+)(?![\d,])${PRICE}`;
const QUANTITY_FIRST = pattern`^(?:[-•*] ?)?(?<qty>[\d,]+) (?<description>.+?) (?:at \$ ?|@ ?\$? ?)(?<price>${NUMBER})`;
const LABEL_AND_SUM = pattern`^(?:[-•*] ?)?([a-z][a-z\d /&,'()-]{2,80}?) ?[:–—-] ?${SUM}(.*)`;
const NO_FEE_LABEL = pattern`${WHOLE}|\bestimated\b|\b(?:tax|budget|value)$|^(?:amount|balance|fee)$`;

const lineItems = (lines: string[]) =>
  lines.flatMap((line): ProposedLine[] => {
    const found = (DESCRIPTION_FIRST.exec(line) ?? QUANTITY_FIRST.exec(line))?.groups;
    if (!found?.description || namesNoFee(line) || additionalFromWords(line)) return [];
    return [{ description: found.description, qty: readMoney(found.qty) || 1, unitPrice: readMoney(found.price) }];
  });

/** The different sums that stand where the pattern finds them. */
function sumsIn(sentences: string[], wanted: RegExp) {
  const found = sentences.flatMap((sentence) => [...matches(sentence, wanted)]);
  return [...new Set(found.map(([, money]) => readMoney(money)).filter(isAboveZero))];
}

/** The one sum that the contract names as its whole, or 0. A sum that repeats is none. */
function totalOf(text: string): number {
  const sentences = feeSentences(text);
  const single = sentences.filter((sentence) => !additionalFromWords(sentence) && !/\byear\b/i.test(sentence));
  const [total, ...otherTotals] = sumsIn(single, TOTAL);
  if (total) return otherTotals.length === 0 ? total : 0;
  // "Project fee: $900" names the whole only where no other sum stands.
  const [price = 0] = sumsIn(single, PRICE_NAME);
  return sumsIn(sentences, SUM).length === 1 ? price : 0;
}

export const installment = (label: string, amount: number, terms: string): ProposedInvoice => ({
  id: proposalId(),
  label,
  amount,
  terms,
  dueHint: label,
  lines: [{ description: `${label} — contract installment`, qty: 1, unitPrice: amount }],
});

/** The last instalment takes what the others leave, so that no cent is lost. */
function shareInstallments(whole: number, shares: Share[], terms: string): ProposedInvoice[] {
  const amounts = shares.slice(0, -1).map(({ percent }) => roundToCents((whole * percent) / 100));
  const rest = roundToCents(whole - sumToCents(amounts));
  return shares.map(({ label, percent, when }, at) => ({
    ...installment(label, amounts[at] ?? rest, terms),
    label: /\d\s*%/.test(label) ? label : `${label} (${percent}%)`,
    dueHint: when,
  }));
}

function labelledInstallments(lines: string[], total: number, terms: string): ProposedInvoice[] {
  const rows = lines.flatMap((line): ProposedInvoice[] => {
    const [, words = '', money, rest] = LABEL_AND_SUM.exec(line) ?? [];
    const amount = readMoney(money);
    if (amount <= 0 || NO_FEE_LABEL.test(words) || namesNoFee(line)) return [];
    const row = installment(capitalised(words), amount, terms);
    return [rest ? { ...row, dueHint: shortened(line) } : row];
  });
  // Without a total, a deposit may be a part of another row's sum.
  return total > 0 || !rows.some(({ label }) => /\b(?:deposit|down payment)\b/i.test(label)) ? rows : [];
}

const isOngoing = (row: ProposedInvoice) => isPercentRow(row) || classifyProposedAdditional(row) !== undefined;
const isPriced = (row: ProposedInvoice) => isAboveZero(row.amount) || isPercentRow(row);

/** One invoice for all of a contract. */
function invoiceOf({ docKind, terms }: ContractDraft, name: string, amount: number, items?: ProposedLine[]) {
  const kind = docKind === 'sow' ? 'SOW' : 'Contract';
  const lines = items ?? [{ description: `${kind} services`, qty: 1, unitPrice: amount }];
  return { id: proposalId(), label: `${kind} ${name}`, amount, terms, dueHint: terms, lines };
}

const saysWhen = (row: ProposedInvoice) => DUE_WORD.test(wordsOf(row));
/** "First payment", "Phase 1" and "Upfront" name a part, even if it is as much as all the others. */
const PART = /\b(?:first|initial|half|up-?front|advance|one|1|i)\b/i;

/** Whether one of the payments is the sum of the others, such as a "Project fee" or a "Logo package". */
function holdsWhole(single: ProposedInvoice[]) {
  if (single.length < 3) return false;
  const sum = sumToCents(single.map(({ amount }) => amount));
  return single.some((row) => {
    if (2 * row.amount !== sum || saysWhen(row) || PART.test(row.label)) return false;
    return PRICE_LABEL.test(row.label) || single.every((other) => other === row || saysWhen(other));
  });
}

/** Whether the single payments make the contract's total, which may also count fees that go on. */
function addsUp(rows: ProposedInvoice[], total: number) {
  const single = rows.filter((row) => !isOngoing(row));
  // Without a total, nothing else would keep the whole from being billed beside its parts.
  if (total === 0) return !holdsWhole(single);
  const sum = sumToCents(single.map(({ amount }) => amount));
  return single.length < rows.length ? sum <= total : sum === total;
}

/** Payments that the text holds. */
function paymentsIn(text: string, feeRows: FeeRow[], total: number, draft: ContractDraft) {
  const { terms } = draft;
  const lines = linesOf(text);
  const items = lineItems(lines);
  const itemsSum = sumToCents(items.map(({ qty, unitPrice }) => qty * unitPrice));
  const whole = total || itemsSum;
  const schedules = [
    proposalsFromFeeRows(
      feeRows.filter(({ when }) => when),
      terms,
    ),
    whole > 0 ? shareInstallments(whole, sharesOf(text), terms) : [],
    labelledInstallments(lines, total, terms),
  ];
  const schedule = schedules.find(
    (rows) => rows.length >= 2 && addsUp(rows, total) && !rows.some((row) => isBilledInParts(wordsOf(row))),
  );
  if (schedule) return schedule;
  if (whole === 0) return [];
  return [invoiceOf(draft, 'invoice', whole, itemsSum === whole ? items : undefined)];
}

const percentOf = ({ percent = 0 }: ProposedInvoice) => percent;

/**
 * Fills a reading that names no sum with the payments in the text. In another, shares of the whole get their amounts,
 * and a single payment of the whole sum is changed where shares of it are named.
 */
export function withPayments(draft: ContractDraft, text: string, feeRows: FeeRow[]): ContractDraft {
  const rows = draft.proposedInvoices;
  const total = totalOf(text);
  if (!rows.some(isPriced)) {
    const found = paymentsIn(text, feeRows, total, draft);
    return found.length > 0 && found.length >= rows.length ? withProposals(draft, found) : draft;
  }
  const areBareShares =
    rows.every(({ amount, slices }) => !isAboveZero(amount) && !slices) && makeWhole(rows.map(percentOf));
  if (total > 0 && areBareShares) {
    const shares = rows.map((row) => ({ label: row.label, percent: percentOf(row), when: row.dueHint }));
    return withProposals(draft, shareInstallments(total, shares, draft.terms));
  }
  const [only, ...others] = rows;
  if (!only || others.length > 0 || only.amount !== total || only.slices || isOngoing(only)) return draft;
  const shares = shareInstallments(total, sharesOf(text), only.terms);
  return shares.length > 0 ? withProposals(draft, shares) : draft;
}

/** Stands in for the payments of a contract in which none was found. */
export const withPlaceholder = (draft: ContractDraft): ContractDraft =>
  draft.proposedInvoices.length === 0 && ['sow', 'contract'].includes(draft.docKind ?? '')
    ? withProposals(draft, [invoiceOf(draft, 'draft invoice', 0)])
    : draft;
