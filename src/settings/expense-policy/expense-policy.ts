/*
 * Reads and saves the expense policy and words its numbered rules. Answers from the server pass
 * through one function that fills in a missing company name, so the rest of the code can count on
 * a string. Numbers in the rules go through a formatter that hides floating-point tails and writes
 * a dash for what is no number.
 */
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiChange } from '../../lib/requests/writes';
import type { Sparse } from '../../lib/sparse';

/**
 * The policy type is derived from this object, so a field added here becomes part of the type. The
 * cast on the cutover date is there because the literal alone would not allow null.
 */
export const DEFAULT_EXPENSE_REPORT_SETTINGS = {
  company_name: '',
  mileage_rate_usd_per_mile: 0.725,
  /** The rate from the cutover date on. */
  mileage_rate_usd_per_mile_after: 0.76,
  mileage_rate_cutover_date: '2026-07-01' as string | null,
  receipt_required_over_usd: 25,
  daily_meal_budget_usd: 60,
  expense_max_age_days: 60,
  wine_not_reimbursable_on_personal: true,
};
export type ExpensePolicy = typeof DEFAULT_EXPENSE_REPORT_SETTINGS;

const PATH = '/expense-report-settings';
const policyFromApi = (policy: Sparse<ExpensePolicy, 'company_name'>): ExpensePolicy => ({
  ...policy,
  company_name: policy.company_name ?? '',
});
export const getExpensePolicy = async (getToken: TokenGetter) =>
  policyFromApi(await apiGet<Sparse<ExpensePolicy, 'company_name'>>(PATH, getToken));
/**
 * Sends the whole policy, not just the changed fields, and treats the answer the same way as a
 * read.
 */
export const saveExpensePolicy = (policy: ExpensePolicy, getToken: TokenGetter) =>
  apiChange('PATCH', PATH, policy, getToken, { read: () => getExpensePolicy(getToken) }).then(policyFromApi);

/** Writes a number without the tail that floating point adds: 0.1 + 0.2 reads "0.3". A missing one is a dash. */
export function formatPolicyNumber(value: number | string | null) {
  const number = Number(value);
  // The null check is needed on its own: `Number(null)` is 0, which would pass as finite and print
  // a missing rate as "0".
  if (value === null || !Number.isFinite(number)) return '—';
  // Twelve digits are enough to drop the tail: 0.30000000000000004 becomes "0.300000000000", and
  // the outer `Number` strips the zeros to give 0.3.
  return String(Number.isInteger(number) ? number : Number(number.toPrecision(12)));
}

function mileageRule({ mileage_rate_cutover_date: date, ...policy }: ExpensePolicy) {
  const rate = formatPolicyNumber(policy.mileage_rate_usd_per_mile);
  const after = formatPolicyNumber(policy.mileage_rate_usd_per_mile_after);
  // Compares the formatted texts, so rates that differ only in their floating-point tail count as
  // one. Two sentences with the same rate around a date would only confuse, and without a date
  // there is nothing to split.
  return date && after !== rate
    ? `Mileage reimbursement is $${rate} per mile for travel before ${date}, and $${after} per mile on or after that date.`
    : `Mileage reimbursement is $${rate} per mile.`;
}

/** The numbered rules as they read with the policy's thresholds. */
export const policyRules = (policy: ExpensePolicy) => [
  `Submit the expense report within ${formatPolicyNumber(policy.expense_max_age_days)} days after the expense is paid or incurred, unless a stricter company policy applies.`,
  `Receipts are required by company policy for airfare, lodging, rental car, travel advances, and any other expense over $${formatPolicyNumber(policy.receipt_required_over_usd)}. Lodging receipts are always required. For IRS recordkeeping, documentary evidence should show amount, date, place, and business nature of the expense.`,
  mileageRule(policy),
  'Business meals must include attendee names, company, business relationship, and business purpose. And the itemized receipt must be included.',
  'Personal expenses, alcohol-only expenses, penalties, fines, and entertainment not approved by management are not reimbursed: leave “Include” unticked for them.',
  'Expenses paid by company credit card must still be reported and supported with receipts, but with “Include” left unticked, or they are reimbursed as well.',
  'Any travel advance or excess reimbursement must be reconciled and returned according to company policy.',
  'Manager must approve by email before finance processing.',
];
