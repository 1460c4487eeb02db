/**
 * Holds the plans, the promotion and the comparison table as constant data for the landing page.
 * The column names are derived from the plans, but the values in the rows are matched to them by
 * position alone, so reordering the plans means reordering the values in the rows. Prices and ACH
 * terms are written out both in the plans and in the rows.
 */
export type SubscriptionPlan = {
  name: string;
  tag: string;
  price: string;
  period: string;
  blurb: string;
  features: readonly string[];
  /** The text of the plan's button. */
  cta: string;
  /**
   * Gives the card its accent colours and a primary button in `Pricing`; the type does not limit
   * it to one plan.
   */
  featured: boolean;
};

/**
 * This order is also that of the cards and the table columns. The names serve as React keys and
 * must differ.
 */
export const SUBSCRIPTION_PLANS: readonly SubscriptionPlan[] = [
  {
    name: 'Free',
    tag: 'Invoicing',
    price: '$0',
    period: '/mo',
    blurb: 'Create and send invoices, and record payments you took outside the app.',
    features: ['Unlimited users', 'Create and send invoices', 'Record external payments'],
    cta: 'Get Started Free',
    featured: true,
  },
  {
    name: 'Business',
    tag: 'Bank pay & expenses',
    price: '$9.99',
    period: '/mo',
    blurb: 'Collect by direct bank payment, run expenses and AP, with 20 free ACH transfers a month.',
    features: [
      'Everything in Free',
      'Direct bank payment',
      'Expense, reimbursement, and AP',
      '20 free ACH transactions / month',
      'Additional ACH at $0.10 each',
    ],
    cta: 'Start Business',
    featured: false,
  },
  {
    name: 'AI Business',
    tag: 'AI included',
    price: '$24.99',
    period: '/mo',
    blurb: 'Business plus the AI assistant and coordination, with 50 free ACH transfers a month.',
    features: [
      'Everything in Business',
      '50 free ACH transactions / month',
      'Additional ACH at $0.05 each',
      'AI assistant',
      'AI coordination',
    ],
    cta: 'Start AI Business',
    featured: false,
  },
];

/**
 * `Pricing` repeats "First 100 users" in a badge of its own, so a new number belongs there too.
 */
export const PRICING_PROMOTION = 'First 100 users get 30 days free use + unlimited $0 transaction fees.';

export const PRICING_COLUMNS: readonly string[] = SUBSCRIPTION_PLANS.map((plan) => plan.name);

type Included = boolean | string;
/** `values` follow the order of `PRICING_COLUMNS`. */
export type PricingCompareRow = { feature: string; values: readonly [Included, Included, Included] };

/**
 * The tuple type rejects a row without exactly three values, but cannot notice a wrong order.
 * `[false, '20/month', '50/month']` reads as none for Free, 20 for Business and 50 for AI
 * Business.
 */
export const PRICING_COMPARE_ROWS: readonly PricingCompareRow[] = [
  { feature: 'Monthly price', values: ['$0', '$9.99/mo', '$24.99/mo'] },
  { feature: 'Users', values: ['Unlimited', 'Unlimited', 'Unlimited'] },
  { feature: 'Create / send invoices', values: [true, true, true] },
  { feature: 'Record external payments', values: [true, true, true] },
  { feature: 'Direct bank payment', values: [false, true, true] },
  { feature: 'Expense / reimbursement / AP', values: [false, true, true] },
  { feature: 'Included free ACH transactions', values: [false, '20/month', '50/month'] },
  { feature: 'Additional ACH / per transaction', values: [false, '$0.10', '$0.05'] },
  { feature: 'AI assistant', values: [false, false, true] },
  { feature: 'AI coordination', values: [false, false, true] },
];
