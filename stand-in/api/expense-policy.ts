/*
 * Reads and changes the expense policy kept for an organization's business. Reading asks for no
 * particular right, changing asks for manage_settings.
 */
import { Hono } from 'hono';
import type { ExpensePolicy } from '../../src/settings/expense-policy/expense-policy.ts';
import { policyOf } from '../data/expenses.ts';
import { demand } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { type Env, invalid } from '../routing/answers.ts';
import { type Fields, readChanges } from '../routing/changes.ts';

const FIELDS: Fields<ExpensePolicy> = {
  company_name: 'string',
  mileage_rate_usd_per_mile: 'number',
  mileage_rate_usd_per_mile_after: 'number',
  mileage_rate_cutover_date: 'date',
  receipt_required_over_usd: 'number',
  daily_meal_budget_usd: 'number',
  expense_max_age_days: 'number',
  wine_not_reimbursable_on_personal: 'boolean',
};

export const expensePolicy = new Hono<Env>()
  .get('/expense-report-settings', (c) => c.json(policyOf(businessOf(c.var.organization))))
  .patch('/expense-report-settings', async (c) => {
    demand(c, 'manage_settings', 'change the expense policy');
    const changes = await readChanges<ExpensePolicy>(c, FIELDS);
    // Checks every number before anything is assigned, so one negative value refuses the whole
    // patch. A daily_meal_budget_usd of 0 passes and -1 doesn't, while values that aren't numbers
    // skip the check.
    for (const [field, value] of Object.entries(changes)) {
      if (typeof value === 'number' && value < 0) invalid(field, 'Input should be greater than or equal to 0');
    }
    // Assigns to the kept policy and answers with all of it, not just the changed fields.
    return c.json(Object.assign(policyOf(businessOf(c.var.organization)), changes));
  });
