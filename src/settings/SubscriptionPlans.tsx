/*
 * Shows the promotion and one card per subscription plan, and renders nothing in the iPhone app.
 * The plans come from the same constants module as the promotion text, and each plan's fields are
 * spread into PlanCard as its props. Plan names serve as keys, so they must differ.
 */
import { CheckIcon } from '../kit/icons';
import { isIOSApp } from '../lib/device/platform';
import { PRICING_PROMOTION, SUBSCRIPTION_PLANS, type SubscriptionPlan } from '../site/plans';

/** The iPhone app may not offer plans, also when an address leads to this section. */
export const SubscriptionPlans = () =>
  !isIOSApp() && (
    <div className="@container space-y-4 text-sm">
      <div role="status" className="rounded-lg bg-accent-soft px-4 py-3">
        <p className="font-semibold text-accent-ink text-xs">First 100 users</p>
        <p className="mt-0.5 text-ink">{PRICING_PROMOTION}</p>
      </div>
      <p className="text-ink-2">
        Invoicing is free. Business adds direct bank payment and expenses. AI Business includes the assistant and more
        free ACH transfers.
      </p>
      <ul className="grid @2xl:grid-cols-3 gap-x-4 gap-y-4">
        {SUBSCRIPTION_PLANS.map((plan) => (
          <PlanCard key={plan.name} {...plan} />
        ))}
      </ul>
      <p className="text-ink-3 text-xs">
        Unlimited users on every plan. Upgrade when you need bank pay, expenses, or AI.
      </p>
    </div>
  );

/**
 * A card spans five rows of the parent grid and takes over their heights through subgrid, so
 * prices, blurbs and feature lists line up across cards side by side. It has exactly five direct
 * children for this: heading, price, blurb, features and footer line. Adding or removing one means
 * changing row-span-5 too. Features are keyed by their text and must not repeat within a plan.
 */
const PlanCard = ({ name, tag, price, period, blurb, features, featured }: SubscriptionPlan) => (
  <li
    className={`row-span-5 grid grid-rows-subgrid gap-y-3 rounded-lg border bg-panel p-4 shadow-card ${featured ? 'border-accent' : 'border-line'}`}
  >
    <div>
      <h2 className="font-semibold text-base text-ink">{name}</h2>
      <p className="text-ink-3 text-xs">{tag}</p>
    </div>
    <p className="text-ink-3">
      <span className={`figures font-semibold text-2xl ${featured ? 'text-accent-ink' : 'text-ink'}`}>{price}</span>
      {period}
    </p>
    <p className="text-ink-2">{blurb}</p>
    <ul className="space-y-1.5 text-ink">
      {features.map((feature) => (
        <li key={feature} className="flex gap-2">
          <CheckIcon size={14} className="mt-0.75 shrink-0 text-success" />
          {feature}
        </li>
      ))}
    </ul>
    <p className={`border-line border-t pt-3 font-medium ${featured ? 'text-accent-ink' : 'text-ink-3'}`}>
      {featured ? 'Current plan' : 'Upgrade'}
    </p>
  </li>
);
