import { SecondaryButton } from '../../kit/Button';
import { SegmentedControl } from '../../kit/fields/choices';
import { SelectField } from '../../kit/fields/SelectField';
import { PlusIcon } from '../../kit/icons';
import { formatInvoiceMoney } from '../../state/currencies';
import type { PaymentItem, PaymentPlan } from '../../state/payment-plan';
import { PaymentItemRow } from './PaymentItemRow';
import { applySharedBillWhen, oneTimeFeeTotal, sharedBillWhenType, sharesMoment } from './payment-plan';
import { confirmBillLabel } from './plan-labels';

type PaymentItemsEditorProps = {
  plan: PaymentPlan;
  onChange: (plan: PaymentPlan) => void;
  /** The work's amount, or 0 when it is not known. */
  workAmount: number;
  currency?: string;
  approverName?: string;
};

const PRICINGS = [
  { id: 'fee', label: 'Fees' },
  { id: 'percent', label: 'Percents of the total' },
] as const;

const NEW_ROWS: Record<string, PaymentItem> = {
  'Add milestone': { label: '', billWhen: { type: 'confirm' } },
  'Add retainer': {
    label: 'Retainer',
    additional: 'retainer',
    billWhen: { type: 'calendar', dayOfMonth: 1, frequency: 'monthly' },
    hasEndDate: false,
  },
  'Add retention': { label: 'Retention', additional: 'retention', billWhen: { type: 'confirm' } },
  'Add cost-plus': { label: 'Cost-plus', additional: 'cost_plus', billWhen: { type: 'confirm' } },
};

/** Edits a work's payment plan. Its dialog checks the plan when it is saved. */
export function PaymentItemsEditor({ plan, onChange, workAmount, currency, approverName }: PaymentItemsEditorProps) {
  const { pricing, items } = plan;
  const setItems = (next: PaymentItem[]) => onChange({ ...plan, items: next });
  const moment = sharedBillWhenType(items);
  const feeTotal = pricing === 'fee' ? oneTimeFeeTotal(plan) : 0;
  return (
    <fieldset className="@container grid min-w-0 gap-3">
      <legend className="mb-1 font-semibold text-base">Payment (optional)</legend>
      <p className="text-ink-3 text-xs">
        Skip this if billing is not set yet — you can add it later. Each milestone keeps its own fee. A split is a
        percent of that milestone, not of the whole contract. Retainer, retention, and cost-plus are separate invoices.
        One billing rule covers every milestone.
      </p>
      <div>
        <SegmentedControl
          options={PRICINGS}
          value={pricing}
          onChange={(chosen) =>
            onChange({ ...plan, pricing: chosen === pricing && items.length === 0 ? undefined : chosen })
          }
        />
      </div>
      {!pricing && (
        <p className="text-ink-2 text-xs">Choose Fees or Percents to add a payment schedule, or leave this blank.</p>
      )}
      {pricing && items.some(sharesMoment) && (
        <SelectField
          label="Bill when"
          value={moment}
          options={[
            { value: 'start', label: 'At start' },
            { value: 'end', label: 'At end' },
            { value: 'confirm', label: confirmBillLabel(approverName) },
          ]}
          onChange={(type) => setItems(applySharedBillWhen(items, type))}
        />
      )}
      {items.length > 0 && (
        <ul className="divide-y divide-line border-line border-y">
          {items.map((item, at) => (
            <PaymentItemRow
              key={at}
              item={item}
              name={`Payment ${at + 1}`}
              pricing={pricing}
              workAmount={feeTotal === 0 ? workAmount : feeTotal}
              currency={currency}
              onChange={(changes) => setItems(items.with(at, { ...item, ...changes }))}
              onRemove={() => setItems(items.toSpliced(at, 1))}
            />
          ))}
        </ul>
      )}
      {feeTotal !== 0 && (
        <p className="text-ink-2 text-xs">
          Milestone fees add up to {formatInvoiceMoney(feeTotal, currency)}. Additional fees are invoiced on their own.
        </p>
      )}
      {pricing && (
        <div className="flex flex-wrap gap-2">
          {Object.entries(NEW_ROWS).map(([label, row]) => (
            <SecondaryButton
              key={label}
              size="sm"
              className="max-md:h-8"
              onClick={() => setItems(applySharedBillWhen([...items, row], moment))}
            >
              <PlusIcon size={12} />
              {label}
            </SecondaryButton>
          ))}
        </div>
      )}
    </fieldset>
  );
}
