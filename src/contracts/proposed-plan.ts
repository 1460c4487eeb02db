/*
 * Names the kind of payment schedule that a contract's proposed invoices form, and turns such
 * invoices into a payment plan. `detectScheduleType` judges the rows together with the contract's
 * text, `rowsForScheduleType` keeps the rows that suit a type, and
 * `paymentPlanFromProposedInvoices` converts the rows it is given, without filtering. Timing comes
 * from `invoiceBillWhen` and the kind of fee from `classifyProposedAdditional`, so a change to
 * either can move both the detected type and the plan.
 */
import type { PaymentItem, PaymentPlan } from '../state/payment-plan';
import { estimateToDays, forecastDateFromDueHint, forecastDateFromEstimateDays } from '../work/plan/forecast';
import { isAboveZero, isOneTimeItem, planWithSharedBillWhen } from '../work/plan/payment-plan';
import type { ContractScheduleType } from '../work/plan/plan-labels';
import { isPercentRow, type ProposedInvoice, wordsOf } from './contract-draft';
import { classifyProposedAdditional, invoiceBillWhen } from './fee-timing';
import { feeText, pattern } from './reading/text';

/** "50% of the total price" is a share of what is owed anyway. "8% of the total sales" is a commission. */
const WHOLE_PRICE =
  /(?:the |this |our |your )?(?:agreed |full |total |contract |project |estimated )?(?:total|price|fee|cost|contract|project|package|estimate|quote|balance|amount|sum)\b(?!\s+(?:sales|revenues?|income|profits?|capital|raised|collected)\b)/;
/**
 * The `\s` in the last lookahead stops `\s+` from giving back a space: otherwise "50% of", a line
 * break and "the total price" could match from the middle of the gap and pass as a commission.
 */
const COMMISSION = pattern`\b(?:referral|revenue\s*share|commission|qualified\s+lead)\b|\brenewal\s+fee|(?:[a-z\d]%\s*|\bpercent(?:age)?\s+)of\s+(?!\s|${WHOLE_PRICE})`;

/** A placeholder stands in for a contract in which no amount was found. */
export const isPlaceholder = ({ amount, percent, label }: ProposedInvoice) =>
  amount <= 0 && !isAboveZero(percent) && /\bdraft\b/i.test(label);
const isRecurring = (row: ProposedInvoice) =>
  invoiceBillWhen(row).type === 'calendar' || classifyProposedAdditional(row) === 'subscription';
const isTimeBased = (row: ProposedInvoice) => ['hourly', 'cost_plus'].includes(classifyProposedAdditional(row) ?? '');

/**
 * The order decides. A commission is looked for first, so a monthly share of sales is not merely
 * recurring. An hourly row with a chosen calendar counts as recurring, which is tested before
 * time-based. A mixture, such as a monthly retainer with hourly support, satisfies neither `every`
 * and becomes "milestone".
 */
export function detectScheduleType(proposals: readonly ProposedInvoice[], text = ''): ContractScheduleType {
  const rows = proposals.filter((row) => !isPlaceholder(row));
  if (rows.length === 0) return 'other';
  const hasOpenPercent = rows.some((row) => isPercentRow(row) && !isAboveZero(row.amount));
  if (hasOpenPercent || COMMISSION.test([feeText(text), ...proposals.map(wordsOf)].join('\n'))) return 'commission';
  if (rows.every(isRecurring)) return 'recurring';
  return rows.every(isTimeBased) ? 'time_based' : 'milestone';
}

/**
 * Rows that do not suit the type drop out: "recurring" keeps a monthly retainer and leaves out a
 * one-time setup fee.
 */
export function rowsForScheduleType(proposals: readonly ProposedInvoice[], type: ContractScheduleType) {
  if (type === 'other') return [];
  if (type === 'recurring') return proposals.filter(isRecurring);
  if (type === 'time_based') return proposals.filter(isTimeBased);
  return proposals.filter((row) => !isPlaceholder(row));
}

function forecastOf(row: ProposedInvoice, today: Date): string | undefined {
  // An estimate outranks a stored date, which outranks the due hint. Two weeks counted from 1
  // January 2031 give 2031-01-15.
  const days = estimateToDays(row.estimateAmount, row.estimateUnit);
  if (days > 0) return forecastDateFromEstimateDays(days, today);
  return row.forecastDate?.trim() || forecastDateFromDueHint(row.dueHint);
}

/** The last day of a recurring fee, or the day on which a single payment is expected. */
function endDateOf(row: ProposedInvoice, today: Date): string | undefined {
  const { type } = invoiceBillWhen(row);
  // `hasEndDate` decides here: without it a stored `endDate` is ignored, and no forecast takes its
  // place, as that would end the recurring fee.
  if (type === 'calendar') return row.hasEndDate ? row.endDate : undefined;
  if (type === 'end' && row.endDate) return row.endDate;
  return forecastOf(row, today);
}

function paymentItem(row: ProposedInvoice, today: Date): PaymentItem {
  const billWhen = invoiceBillWhen(row);
  const endDate = endDateOf(row, today);
  const additional = classifyProposedAdditional(row);
  const item: PaymentItem = { label: row.label.trim() || 'Payment', billWhen };
  if (isAboveZero(row.amount)) item.amount = row.amount;
  if (isAboveZero(row.percent)) item.percent = row.percent;
  if (billWhen.type === 'start' && row.startDate) item.startDate = row.startDate;
  if (endDate) item.endDate = endDate;
  if (billWhen.type === 'calendar') item.hasEndDate = Boolean(row.hasEndDate);
  if (row.dueHint) item.dueHint = row.dueHint;
  if (additional) item.additional = additional;
  // Each slice is copied, so replacing a field of the plan's slice leaves the proposal alone. The
  // copy is shallow: a nested `billWhen` is still shared.
  if (row.slices?.length) item.slices = row.slices.map((slice) => ({ ...slice }));
  return item;
}

/** Turns the reviewed proposals into a work's plan. */
export function paymentPlanFromProposedInvoices(
  proposals: readonly ProposedInvoice[],
  today = new Date(),
): PaymentPlan {
  const items = proposals.map((row) => paymentItem(row, today));
  // One one-time item with an amount or a percent is enough for "fee" pricing.
  const isByFee = items.some((item) => isOneTimeItem(item) && (item.amount || item.percent));
  return planWithSharedBillWhen<PaymentPlan>({ kind: 'items', pricing: isByFee ? 'fee' : 'percent', items });
}
