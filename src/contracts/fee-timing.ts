import type { AdditionalFee, BillWhen, MilestoneSlice } from '../state/payment-plan';
import { forecastDateFromDueHint } from '../work/plan/forecast';
import { isPercentRow, type ProposedInvoice, wordsOf } from './contract-draft';

const RECURRING = /\b(?:monthly|subscription|weekly|annually|annual|per\s+(?:month|week|year))\b|[a-z\d]\/mo\b/i;
const START = /\b(?:commencement|commence|signing|kick-?off|notice to proceed|start)\b/i;
/** The first kind whose words are found decides. */
const KINDS: [AdditionalFee, RegExp][] = [
  ['retention', /\b(?:retention|retainage)\b/i],
  ['cost_plus', /\b(?:cost[\s-]*(?:plus|based)|time and materials|t\s*&\s*m)\b/i],
  ['hourly', /\b(?:per\s+hour|hourly)\b/i],
  ['retainer', /\bretainer\b/i],
  ['subscription', RECURRING],
];
const CADENCES: [BillWhen['frequency'], RegExp][] = [
  ['weekly', /\bweekly|\bper\s+week\b/i],
  ['quarterly', /\bquarterly\b/i],
  ['yearly', /\b(?:yearly|annually|annual|per\s+year)\b/i],
];

export const additionalFromWords = (words: string) => KINDS.find(([, family]) => family.test(words))?.[0];

function calendarFromWords(words: string): BillWhen {
  const day = Number(/\b(\d{1,2})(?:st|nd|rd|th)\b/i.exec(words)?.[1] ?? 1);
  const frequency = CADENCES.find(([, family]) => family.test(words))?.[0] ?? 'monthly';
  return { type: 'calendar', dayOfMonth: Math.min(28, Math.max(1, day)), frequency };
}

/** When a fee is billed, by the contract's own words. */
export function billWhenFromContract(label: string, dueHint: string): BillWhen {
  const words = wordsOf({ label, dueHint });
  const kind = additionalFromWords(words);
  if (kind === 'cost_plus' || kind === 'hourly') return { type: 'confirm' };
  if (kind !== 'retention') {
    if (START.test(words) && !RECURRING.test(words)) return { type: 'start' };
    if (kind) return calendarFromWords(words);
  }
  return { type: forecastDateFromDueHint(dueHint) ? 'end' : 'confirm' };
}

export const invoiceBillWhen = (row: ProposedInvoice) => row.billWhen ?? billWhenFromContract(row.label, row.dueHint);

export const classifyProposedAdditional = (row: ProposedInvoice) =>
  isPercentRow(row) ? undefined : (row.additional ?? additionalFromWords(wordsOf(row)));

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
