/*
 * Draws the pricing section from the constants in `plans`: the promotion, a card for each plan and
 * a table that compares them. The cards read `SUBSCRIPTION_PLANS` and the table reads
 * `PRICING_COMPARE_ROWS`, so a change to a plan's terms may have to be made in both.
 */
import { PRICING_COLUMNS, PRICING_COMPARE_ROWS, PRICING_PROMOTION, SUBSCRIPTION_PLANS } from '../plans';
import { StartLink } from './call-to-action';
import { FeatureTable, IncludedMark } from './FeatureTable';
import { LandingSection } from './LandingSection';

/**
 * Text such as `20/month` is shown as it is, while `false` becomes a dash that screen readers
 * announce as "Not included".
 */
function PlanCompareValue({ value }: { value: boolean | string }) {
  if (value === true) return <IncludedMark />;
  if (value !== false) return <span className="figures">{value}</span>;
  return (
    <span role="img" aria-label="Not included" className="text-ink-3">
      —
    </span>
  );
}

/**
 * The cards already show the price, so the table drops that row by its exact text; renaming
 * `Monthly price` in the data would bring it back. `mt-auto` pushes the buttons to the bottom of
 * their cards, which lines them up when the blurbs differ in length.
 */
export const Pricing = () => (
  <LandingSection
    id="pricing"
    label="Pricing"
    title="Invoice for free. Pay when you need more."
    lead="Start with invoices, then add bank payments, expenses and the assistant as the business grows."
    isTinted
  >
    <p role="status" className="flex flex-wrap items-center gap-x-3 gap-y-1.5 text-base text-ink">
      <span className="rounded-sm bg-success-soft px-2 py-0.5 font-medium text-sm text-success">First 100 users</span>
      {PRICING_PROMOTION}
    </p>
    <div className="my-5 grid grid-cols-1 gap-5 sm:grid-cols-3">
      {SUBSCRIPTION_PLANS.map(({ name, tag, price, period, blurb, cta, featured }) => (
        <div
          key={name}
          className={`flex flex-col rounded-lg border p-5 lg:p-6 ${featured ? 'border-accent-line bg-accent-soft' : 'border-line bg-panel shadow-card'}`}
        >
          <h3 className="font-semibold text-ink text-xl">{name}</h3>
          <p className="text-base text-ink-2">{tag}</p>
          <p className="mt-5 text-base text-ink-2">
            <span className={`font-semibold text-3xl ${featured ? 'text-accent-ink' : 'text-ink'}`}>{price}</span>
            {period}
          </p>
          <p className="mt-3 mb-6 text-base text-ink-2">{blurb}</p>
          <StartLink label={cta} look={featured ? 'primary' : 'secondary'} className="mt-auto" />
        </div>
      ))}
    </div>
    <FeatureTable
      label="The plans side by side"
      columns={PRICING_COLUMNS}
      rows={PRICING_COMPARE_ROWS.filter(({ feature }) => feature !== 'Monthly price')}
      cell={(value) => <PlanCompareValue value={value} />}
      minWidth="min-w-140"
    />
    <p className="mt-4 text-ink-3 text-sm">Every plan has unlimited users.</p>
  </LandingSection>
);
