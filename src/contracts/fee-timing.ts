import type { AdditionalFee, BillWhen, MilestoneSlice } from '../state/payment-plan';
import { forecastDateFromDueHint } from '../work/plan/forecast';
import { isAboveZero } from '../work/plan/payment-plan';
import { isPercentRow, type ProposedInvoice, wordsOf } from './contract-draft';
import { pattern } from './reading/text';

/** "Each month", "/mo" and "$500 a month" repeat. "Within a month" does not, and "bi-weekly" is not "weekly". */
const rhythm = (name: RegExp, unit: RegExp) =>
  pattern`\b(?<!\b(?:bi|semi)-)${name}\b|(?:\b(?:per|each|every|once an?)\s+|\/\s*|\d\s+an?\s+)${unit}\b`;
/** The shortest comes first: an annual fee in monthly installments is billed each month. */
const RHYTHMS: [BillWhen['frequency'], RegExp][] = [
  ['weekly', rhythm(/weekly/, /week/)],
  ['monthly', rhythm(/monthly/, /(?:calendar )?mo(?:nth)?/)],
  ['quarterly', rhythm(/quarterly/, /quarter|(?:3|three) months/)],
  ['yearly', rhythm(/yearly|annual(?:ly)?/, /year|annum/)],
];
/** A one-time fee may be due at the start of something that repeats. */
function frequencyOf(words: string) {
  if (/\bone[ -]time\b/i.test(words)) return;
  const named = RHYTHMS.find(([, family]) => family.test(words));
  if (named) return named[0];
  return /\bsubscription\b/i.test(words) ? 'monthly' : undefined;
}
/** "$30,000 per year, in monthly installments" names no sum for a month. */
export function isBilledInParts(words: string) {
  const [billed = 0, ...longer] = RHYTHMS.map(([, family]) => words.search(family)).filter((at) => at >= 0);
  return longer.some((at) => at < billed);
}
const START = /\b(?:commencement|commence|signing|(?:up)?on execution|kick-?off|notice to proceed|start)\b/i;
const ALL_WORK =
  /(?:the |this |our |your )?(?:monthly )?(?:projects?|works?|services?|jobs?|contract|agreement|engagement|term)\b/;
/** The signing of an acceptance, the start of phase 2 and that of the framing are not the start of the work. */
const LATER = pattern`\b(?:(?:phase|stage|sprint|milestone)\s*#?(?:[2-9]|two|three)|second|third|next|final|acceptance|approval|delivery|completion|handover|signing off|(?:days?|weeks?|months?) (?:after|from|following)|(?:start|commencement|kick-?off) of (?!${ALL_WORK}))\b`;
/** A retainer is billed each month, unless words like these say that it is paid once. */
const ONCE =
  /\b(?:one[ -]time|non-?refundable|initial (?:retainer|payment|fee)|(?<!direct )deposit|booking|(?<!from )(?:the|your) date|(?<!first (?:invoice|payment) )(?:due|on|by|before) [a-z]{3,9}\.? \d{1,2}, 20\d\d)\b/i;
/** The first kind whose words are found decides. */
const KINDS: [AdditionalFee, RegExp][] = [
  ['retention', /\b(?:retention|retainage)\b/i],
  ['cost_plus', /\b(?:cost[\s-]*(?:plus|based)|time and materials|t\s*&\s*m)\b/i],
  ['hourly', rhythm(/hourly/, /hour|hr/)],
  ['retainer', /\bretainer\b/i],
];
export const additionalFromWords = (words: string): AdditionalFee | undefined =>
  KINDS.find(([, family]) => family.test(words))?.[0] ?? (frequencyOf(words) && 'subscription');

function calendarFromWords(words: string): BillWhen {
  const day = Number(/\b(\d{1,2})(?:st|nd|rd|th)\b/i.exec(words)?.[1] ?? 1);
  return { type: 'calendar', dayOfMonth: Math.min(28, Math.max(1, day)), frequency: frequencyOf(words) ?? 'monthly' };
}

/** When a fee is billed, by the contract's own words. */
export function billWhenFromContract(label: string, dueHint: string): BillWhen {
  const words = wordsOf({ label, dueHint });
  const kind = additionalFromWords(words);
  const isDate = forecastDateFromDueHint(dueHint) !== undefined;
  if (kind === 'cost_plus' || kind === 'hourly') return { type: 'confirm' };
  if (kind !== 'retention') {
    const repeats = frequencyOf(words) !== undefined;
    if (START.test(words) && !repeats) return { type: LATER.test(words) ? 'confirm' : 'start' };
    if (repeats || (kind && !isDate && !ONCE.test(words))) return calendarFromWords(words);
  }
  return { type: isDate ? 'end' : 'confirm' };
}

/** A percent of other fees waits for the confirmation: no calendar knows its sum. */
export function invoiceBillWhen({ billWhen, percent, amount, label, dueHint }: ProposedInvoice): BillWhen {
  if (billWhen) return billWhen;
  if (isAboveZero(percent) && !isAboveZero(amount)) return { type: 'confirm' };
  return billWhenFromContract(label, dueHint);
}

export function classifyProposedAdditional(row: ProposedInvoice) {
  if (isPercentRow(row)) return;
  const kind = row.additional ?? additionalFromWords(wordsOf(row));
  // A retainer that is paid once, such as one that reserves a date, is a part of the price.
  return kind === 'retainer' && invoiceBillWhen(row).type !== 'calendar' ? undefined : kind;
}

export function sliceFromContract(label: string, percent: number, dueHint: string): MilestoneSlice {
  const billWhen = billWhenFromContract(label, dueHint);
  const date = forecastDateFromDueHint(dueHint);
  return {
    label: label.trim() || 'Part',
    percent,
    billWhen,
    ...(date && billWhen.type === 'start' && { startDate: date }),
    ...(date && billWhen.type === 'end' && { endDate: date }),
  };
}
