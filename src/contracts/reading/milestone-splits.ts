import { centsOf } from '../../lib/formats/cents';
import { capitalised } from '../../lib/formats/names';
import type { MilestoneSlice } from '../../state/payment-plan';
import { isCalendarItem } from '../../work/plan/payment-plan';
import { type ContractDraft, wordsOf } from '../contract-draft';
import { additionalFromWords, sliceFromContract } from '../fee-timing';
import { byCents, DOLLARS, matches, oneLine, PERCENT, pattern, readMoney, TRIGGER_WORD, withoutCharges } from './text';

const SHARE = pattern`(${PERCENT})\s*%\s*(?:(${TRIGGER_WORD})\s*)?([a-z](?:[a-z]|[ \t](?!and\s+\d)){0,40})`;
const IN_SENTENCE = /[^.\r\n]/;
// The look-ahead with its back reference takes the amount whole, so that a failure does not try every shorter one.
const FEE_SENTENCE = pattern`([a-z][a-z\d \t/&,'()-]{2,60}?)(?<!\s)\s+(?:fee\s+)?is\s+(?:USD\s*)?(?:\$\s*)?(?=(${DOLLARS}(?:\.\d{2})?))\2${IN_SENTENCE}{0,120}?\b(?:payable|paid|invoiced)\b${IN_SENTENCE}{0,40}?(${PERCENT}\s*%${IN_SENTENCE}*)`;
const EVERY_MILESTONE =
  /\b(?:each|every|per|any)\s+milestone\b|\bof (?:the|this|that) milestone\b(?: fee)?|\bmilestones\b[^.]{0,80}\b(?:payable|invoiced|billed|paid|split|installment)\b/i;

/** How many proposals of one amount a fee sentence is compared with. The limit keeps the reading linear. */
const MOST_RIVALS = 50;

/** Reads "50% upon signing and 50% upon delivery". Percents that do not make a whole give nothing. */
function percentSplits(text: string): MilestoneSlice[] | undefined {
  const slices: MilestoneSlice[] = [];
  for (const [, digits, trigger, words = ''] of matches(text, SHARE)) {
    const percent = Number(digits);
    const label = oneLine(words).replace(/ (?:and|for|already|of this|of the)\b.*/i, '');
    if (percent <= 0 || percent > 100 || label.length < 2) return;
    slices.push(sliceFromContract(capitalised(label), percent, trigger ? `${trigger} ${label}` : label));
    if (slices.length === 12) break;
  }
  const sum = slices.reduce((all, { percent }) => all + percent, 0);
  return slices.length >= 2 && sum >= 99 && sum <= 101 ? slices : undefined;
}

/** The split that the contract sets for all milestones alike. */
function genericSplit(text: string): MilestoneSlice[] | undefined {
  for (const { 0: phrase, index } of matches(text, EVERY_MILESTONE)) {
    const slices = percentSplits(text.slice(Math.max(0, index - 180), index + phrase.length + 180));
    if (slices) return slices;
  }
}

/** Splits proposals by the sentence about their own fee, by the rule for all milestones, or by their due hint. */
export function attachMilestoneSplits(draft: ContractDraft, text: string): ContractDraft {
  const proposals = draft.proposedInvoices.map((row) => ({ ...row }));
  const unsplit = byCents(proposals.filter(({ slices }) => !slices?.length));
  for (const [, words = '', money, shares = ''] of matches(text, FEE_SENTENCE)) {
    const amount = readMoney(money);
    const slices = amount > 0 && percentSplits(shares);
    const rivals = unsplit.get(centsOf(amount));
    if (!slices || !rivals) continue;
    const name = oneLine(words).toLowerCase();
    const named = rivals
      .slice(0, MOST_RIVALS)
      .find(({ label }) => label.toLowerCase().includes(name) || name.includes(label.toLowerCase()));
    const chosen = rivals.length === 1 ? rivals[0] : named;
    if (!chosen) continue;
    chosen.slices = slices;
    rivals.splice(rivals.indexOf(chosen), 1);
  }

  const generic = genericSplit(withoutCharges(text));
  for (const row of proposals) {
    if (row.slices?.length || additionalFromWords(wordsOf(row))) continue;
    const takesGeneric = generic && row.amount > 0 && !isCalendarItem(row);
    const slices = takesGeneric ? generic.map((slice) => ({ ...slice })) : percentSplits(row.dueHint);
    if (slices) row.slices = slices;
  }
  const isChanged = proposals.some(({ slices }, at) => slices !== draft.proposedInvoices[at]?.slices);
  return isChanged ? { ...draft, proposedInvoices: proposals } : draft;
}
