import { XIcon } from '../../kit/icons';
import { BRAND_NAME } from '../../lib/build-settings';
import { FeatureTable, IncludedMark } from './FeatureTable';
import { LandingSection } from './LandingSection';

type Support = boolean | 'partial';

const COMPARISON_COLUMNS = [BRAND_NAME, 'E-signature tool', 'QuickBooks', 'Bill-pay tool'];

const COMPARISON_ROWS: { feature: string; values: Support[] }[] = [
  { feature: 'E-signatures', values: [true, true, false, false] },
  { feature: 'Contract templates', values: [true, true, 'partial', false] },
  { feature: 'Invoicing and collections', values: [true, false, true, true] },
  { feature: 'Customer payment links', values: [true, false, true, true] },
  { feature: 'Automated payment follow-ups', values: [true, false, 'partial', true] },
  { feature: 'Receipt capture and expenses', values: [true, false, true, 'partial'] },
  { feature: 'Approval workflows', values: [true, 'partial', true, true] },
  { feature: 'Contracts and finances connected', values: [true, false, false, false] },
];

function ComparisonMark({ value, highlight }: { value: Support; highlight: boolean }) {
  if (value === 'partial') return 'Partial';
  if (value) return <IncludedMark isFilled={highlight} />;
  return <XIcon size={14} aria-label="Not included" className="mx-auto text-field" />;
}

export const Comparison = () => (
  <LandingSection
    label="Connected workflow"
    title="One place, from signature to payment."
    lead="With a tool for each step, somebody has to type the same client and the same amount three times. Here the contract and its money stay together."
  >
    <FeatureTable
      label="Plovrin beside other tools"
      columns={COMPARISON_COLUMNS}
      rows={COMPARISON_ROWS}
      cell={(value, column) => <ComparisonMark value={value} highlight={column === 0} />}
      accentsFirstColumn
      minWidth="min-w-160"
    />
  </LandingSection>
);
