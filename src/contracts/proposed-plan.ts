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
const COMMISSION = pattern`\b(?:referral|revenue\s*share|commission|qualified\s+lead)\b|\brenewal\s+fee|(?:[a-z\d]%\s*|\bpercent(?:age)?\s+)of\s+(?!\s|${WHOLE_PRICE})`;

/** A placeholder stands in for a contract in which no amount was found. */
export const isPlaceholder = ({ amount, percent, label }: ProposedInvoice) =>
  amount <= 0 && !isAboveZero(percent) && /\bdraft\b/i.test(label);
const isRecurring = (row: ProposedInvoice) =>
  invoiceBillWhen(row).type === 'calendar' || classifyProposedAdditional(row) === 'subscription';
const isTimeBased = (row: ProposedInvoice) => ['hourly', 'cost_plus'].includes(classifyProposedAdditional(row) ?? '');

export function detectScheduleType(proposals: readonly ProposedInvoice[], text = ''): ContractScheduleType {
  const rows = proposals.filter((row) => !isPlaceholder(row));
  if (rows.length === 0) return 'other';
  const hasOpenPercent = rows.some((row) => isPercentRow(row) && !isAboveZero(row.amount));
  if (hasOpenPercent || COMMISSION.test([feeText(text), ...proposals.map(wordsOf)].join('\n'))) return 'commission';
  if (rows.every(isRecurring)) return 'recurring';
  return rows.every(isTimeBased) ? 'time_based' : 'milestone';
}

export function rowsForScheduleType(proposals: readonly ProposedInvoice[], type: ContractScheduleType) {
  if (type === 'other') return [];
  if (type === 'recurring') return proposals.filter(isRecurring);
  if (type === 'time_based') return proposals.filter(isTimeBased);
  return proposals.filter((row) => !isPlaceholder(row));
}

function forecastOf(row: ProposedInvoice, today: Date): string | undefined {
  const days = estimateToDays(row.estimateAmount, row.estimateUnit);
  if (days > 0) return forecastDateFromEstimateDays(days, today);
  return row.forecastDate?.trim() || forecastDateFromDueHint(row.dueHint);
}

function paymentItem(row: ProposedInvoice, today: Date): PaymentItem {
  const { amount, percent, startDate, dueHint, slices } = row;
  const additional = classifyProposedAdditional(row);
  const billWhen = invoiceBillWhen(row);
  const isCalendar = billWhen.type === 'calendar';
  const endDate = isCalendar
    ? row.hasEndDate && row.endDate
    : (billWhen.type === 'end' && row.endDate) || forecastOf(row, today);
  return {
    label: row.label.trim() || 'Payment',
    ...(isAboveZero(amount) && { amount }),
    ...(isAboveZero(percent) && { percent }),
    billWhen,
    ...(billWhen.type === 'start' && startDate && { startDate }),
    ...(endDate && { endDate }),
    ...(isCalendar && { hasEndDate: Boolean(row.hasEndDate) }),
    ...(dueHint && { dueHint }),
    ...(additional && { additional }),
    ...(slices?.length ? { slices: slices.map((slice) => ({ ...slice })) } : {}),
  };
}

/** Turns the reviewed proposals into a work's plan. */
export function paymentPlanFromProposedInvoices(
  proposals: readonly ProposedInvoice[],
  today = new Date(),
): PaymentPlan {
  const items = proposals.map((row) => paymentItem(row, today));
  const isByFee = items.some((item) => isOneTimeItem(item) && (item.amount || item.percent));
  return planWithSharedBillWhen<PaymentPlan>({ kind: 'items', pricing: isByFee ? 'fee' : 'percent', items });
}
