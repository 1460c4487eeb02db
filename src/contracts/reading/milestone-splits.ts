import { centsOf } from '../../lib/formats/cents';
import type { MilestoneSlice } from '../../state/payment-plan';
import { isCalendarItem } from '../../work/plan/payment-plan';
import { type ContractDraft, wordsOf } from '../contract-draft';
import { additionalFromWords, sliceFromContract } from '../fee-timing';
import { sharesOf } from './shares';
import { byCents, DOLLARS, feeText, matches, oneLine, PERCENT, pattern, readMoney } from './text';

const IN_SENTENCE = /[^.\r\n]/;
// The look-ahead with its back reference takes the amount whole, so that a failure does not try every shorter one.
const FEE_SENTENCE = pattern`([a-z][a-z\d \t/&,'()-]{2,60}?)(?<!\s)\s+(?:fee\s+)?is\s+(?:USD\s*)?(?:\$\s*)?(?=(${DOLLARS}(?:\.\d{2})?))\2${IN_SENTENCE}{0,120}?\b(?:payable|paid|invoiced)\b${IN_SENTENCE}{0,40}?(${PERCENT}\s*%${IN_SENTENCE}*)`;
const EVERY_MILESTONE =
  /\b(?:each|every|per|any)\s+milestone\b|\bof (?:the|this|that) milestone\b(?: fee)?|\bmilestones\b[^.]{0,80}\b(?:payable|invoiced|billed|paid|split|installment)\b/i;

/** How many proposals of one amount a fee sentence is compared with. The limit keeps the reading linear. */
const MOST_RIVALS = 50;

const slicesIn = (text: string): MilestoneSlice[] =>
  sharesOf(text).map(({ label, percent, when }) => sliceFromContract(label, percent, when));

/** The split that the contract sets for all milestones alike. */
function genericSplit(text: string): MilestoneSlice[] {
  for (const { 0: phrase, index } of matches(text, EVERY_MILESTONE)) {
    const slices = slicesIn(text.slice(Math.max(0, index - 180), index + phrase.length + 180));
    if (slices.length > 0) return slices;
  }
  return [];
}

/** Splits proposals by the sentence about their own fee, by the rule for all milestones, or by their due hint. */
export function attachMilestoneSplits(draft: ContractDraft, text: string): ContractDraft {
  const proposals = draft.proposedInvoices.map((row) => ({ ...row }));
  const unsplit = byCents(proposals.filter(({ slices }) => !slices?.length));
  for (const [, words = '', money, shares = ''] of matches(text, FEE_SENTENCE)) {
    const amount = readMoney(money);
    const slices = slicesIn(shares);
    const rivals = unsplit.get(centsOf(amount));
    if (slices.length === 0 || !rivals) continue;
    const name = oneLine(words).toLowerCase();
    const named = rivals
      .slice(0, MOST_RIVALS)
      .find(({ label }) => label.toLowerCase().includes(name) || name.includes(label.toLowerCase()));
    const chosen = rivals.length === 1 ? rivals[0] : named;
    if (!chosen) continue;
    chosen.slices = slices;
    rivals.splice(rivals.indexOf(chosen), 1);
  }

  const generic = genericSplit(feeText(text));
  const isSplit = generic.every(({ label }) =>
    proposals.some((row) => wordsOf(row).toLowerCase().includes(label.toLowerCase())),
  );
  for (const row of proposals) {
    if (row.slices?.length || additionalFromWords(wordsOf(row))) continue;
    const takesGeneric = !isSplit && row.amount > 0 && !isCalendarItem(row);
    const slices = takesGeneric ? generic.map((slice) => ({ ...slice })) : slicesIn(row.dueHint);
    if (slices.length > 0) row.slices = slices;
  }
  const isChanged = proposals.some(({ slices }, at) => slices !== draft.proposedInvoices[at]?.slices);
  return isChanged ? { ...draft, proposedInvoices: proposals } : draft;
}
