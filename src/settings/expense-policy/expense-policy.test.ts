/*
 * Checks the wording of the mileage rule for one rate, two rates and unreadable numbers, and that
 * the rules on what is not reimbursed point to the “Include” mark.
 */
import { expect, it } from 'vitest';
import { DEFAULT_EXPENSE_REPORT_SETTINGS, policyRules } from './expense-policy';

it.each([
  [{}, '$0.725 per mile for travel before 2026-07-01, and $0.76 per mile on or after that date.'],
  [{ mileage_rate_usd_per_mile: 0.76 }, '$0.76 per mile.'],
  [{ mileage_rate_usd_per_mile: 0.1 + 0.2, mileage_rate_cutover_date: null }, '$0.3 per mile.'],
  [{ mileage_rate_usd_per_mile: Number.NaN, mileage_rate_cutover_date: null }, '$— per mile.'],
  [{ mileage_rate_usd_per_mile: null as never, mileage_rate_cutover_date: null }, '$— per mile.'],
])('words the mileage rule for %o', (changes, text) => {
  // The mileage rule is the third one, so a rule added before it shifts this index. With both
  // rates at 0.76, the cutover date is left out.
  expect(policyRules({ ...DEFAULT_EXPENSE_REPORT_SETTINGS, ...changes })[2]).toBe(`Mileage reimbursement is ${text}`);
});

it('names the one mark that keeps an expense from being reimbursed', () => {
  const rules = policyRules(DEFAULT_EXPENSE_REPORT_SETTINGS).filter((rule) =>
    /company credit card|^Personal/.test(rule),
  );
  expect(rules).toEqual([expect.stringContaining('“Include”'), expect.stringContaining('“Include”')]);
});
