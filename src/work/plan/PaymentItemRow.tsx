/*
 * Renders one payment of a plan as an editable row. The kind of item and the plan's pricing decide
 * whether a percent or an amount is typed, and whether the row also gets the controls for a
 * recurring fee or the editor that splits a milestone. The row has no state of its own: each
 * control sends a small patch through onChange, and the parent has to merge it into the item and
 * pass the result back.
 */
import { GhostButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { DateInput } from '../../kit/fields/DateInput';
import { Checkbox, fieldClass } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { joinParts } from '../../lib/formats/names';
import { currencySign, formatInvoiceMoney } from '../../state/currencies';
import type { BillWhen, PaymentItem, PaymentPlan } from '../../state/payment-plan';
import { MilestoneSplitEditor } from './MilestoneSplitEditor';
import { amountOf, isCalendarItem, isOneTimeItem, isShare } from './payment-plan';
import { additionalFeeLabel } from './plan-labels';

type RowProps = {
  item: PaymentItem;
  /** Starts the accessible name of each control: "Payment 2". */
  name: string;
  /**
   * Gets just the fields that change. A key that is present with undefined clears its field, as
   * with slices when a split is undone or endDate when the end date is switched off.
   */
  onChange: (changes: Partial<PaymentItem>) => void;
};

type PaymentItemRowProps = RowProps & {
  pricing: PaymentPlan['pricing'];
  /**
   * The base from which amountOf can work out the money of an item.
   */
  workAmount: number;
  currency?: string;
  onRemove: () => void;
};

export function PaymentItemRow(props: PaymentItemRowProps) {
  const { item, name, pricing, workAmount, currency, onChange, onRemove } = props;
  // Both conditions matter: a recurring fee inside a percent plan is still typed as an amount of
  // money.
  const isByPercent = pricing === 'percent' && isOneTimeItem(item);
  // May be undefined. The row then shows no sum, and the split editor shows no money beside its
  // percents.
  const amount = amountOf(item, pricing, workAmount);
  // The text beside the field for an item that is a share. The percent is left out when the field
  // itself already shows it, which leaves just the resulting sum. Entries that do not apply are
  // false.
  const share = [
    !isByPercent && `${item.percent}% of fees`,
    amount !== undefined && formatInvoiceMoney(amount, currency),
  ];
  // An emptied percent becomes 0, while an emptied amount stays undefined, so a missing fee can be
  // told from a fee of 0. The amount passed to the split editor is the calculated one, not
  // item.amount, so that splits also show money in a percent plan.
  return (
    <li className="grid gap-2 py-3">
      <div className="flex flex-wrap items-center gap-2">
        <input
          aria-label={`${name} name`}
          placeholder="Milestone name"
          value={item.label}
          onChange={({ target }) => onChange({ label: target.value })}
          className={`${fieldClass} min-w-0 flex-1 @max-md:basis-full`}
        />
        {isByPercent ? (
          <NumberField
            aria-label={`${name} percent`}
            suffix="%"
            className="w-23"
            value={item.percent}
            onChange={(percent = 0) => onChange({ percent })}
          />
        ) : (
          <NumberField
            aria-label={`${name} amount`}
            prefix={currencySign(currency)}
            kind="money"
            className="w-32"
            value={item.amount}
            onChange={(amount) => onChange({ amount })}
          />
        )}
        {isShare(item, pricing) && <span className="figures font-medium text-xs">{joinParts(share)}</span>}
        <GhostButton data-once title={`Remove ${name.toLowerCase()}`} className="ml-auto" onClick={onRemove}>
          Remove
        </GhostButton>
      </div>
      {item.additional && (
        <p className="text-ink-3 text-xs">Additional invoice · {additionalFeeLabel(item.additional)}</p>
      )}
      {isCalendarItem(item) && <Cadence item={item} name={name} onChange={onChange} />}
      {isOneTimeItem(item) && (
        <MilestoneSplitEditor
          amount={amount}
          currency={currency}
          billWhen={item.billWhen}
          slices={item.slices}
          onChange={(slices) => onChange({ slices })}
        />
      )}
    </li>
  );
}

/**
 * `as const` keeps the values as literal types, so that the chosen frequency fits BillWhen.
 */
const FREQUENCIES = [
  { value: 'weekly', label: 'Weekly' },
  { value: 'monthly', label: 'Monthly' },
  { value: 'quarterly', label: 'Quarterly' },
  { value: 'yearly', label: 'Yearly' },
] as const;

/** The day, the frequency and the end of a recurring fee. */
function Cadence({ item, name, onChange }: RowProps) {
  // Spreads the present billing moment first, so that changing one part keeps the others. Day 15
  // with a new frequency of 'weekly' gives type 'calendar', dayOfMonth 15 and frequency 'weekly'.
  // It also works when the item has no billWhen yet.
  const changeWhen = (changes: Partial<BillWhen>) =>
    onChange({ billWhen: { ...item.billWhen, type: 'calendar', ...changes } });
  // Day 1 and 'monthly' are shown when nothing is stored, but are not written to the item until
  // that control is changed. The day is cut to a whole number, so 15.7 becomes 15, and an emptied
  // field gives 0. Unticking the end date also clears the stored date, so that no hidden date
  // stays behind in the item.
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
      <div className="flex items-center gap-2 text-ink-2 text-sm">
        Day
        <NumberField
          aria-label={`${name} day of month`}
          inputMode="numeric"
          maxLength={2}
          className="w-12"
          value={item.billWhen?.dayOfMonth ?? 1}
          onChange={(day = 0) => changeWhen({ dayOfMonth: Math.trunc(day) })}
        />
      </div>
      <div className="w-28">
        <AppSelect
          aria-label={`${name} frequency`}
          className="w-full"
          options={FREQUENCIES}
          value={item.billWhen?.frequency ?? 'monthly'}
          onChange={(frequency) => changeWhen({ frequency })}
        />
      </div>
      <Checkbox
        label="Has end date"
        checked={Boolean(item.hasEndDate)}
        onChange={(hasEndDate) => onChange({ hasEndDate, endDate: hasEndDate ? item.endDate : undefined })}
      />
      {item.hasEndDate ? (
        <DateInput
          aria-label={`${name} end date`}
          value={item.endDate ?? ''}
          onChange={(endDate) => onChange({ endDate: endDate || undefined })}
          className={`${fieldClass} w-38!`}
        />
      ) : (
        <span className="text-ink-3 text-xs">Ongoing — no end date</span>
      )}
    </div>
  );
}
