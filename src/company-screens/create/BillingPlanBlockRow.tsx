import { useId } from 'react';
import type { ProposedInvoice } from '../../contracts/contract-draft';
import { classifyProposedAdditional, invoiceBillWhen } from '../../contracts/fee-timing';
import { IconButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { SegmentedControl } from '../../kit/fields/choices';
import { DateInput } from '../../kit/fields/DateInput';
import { Checkbox, fieldClass, TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { TickBox } from '../../kit/fields/TickBox';
import { Trash2Icon } from '../../kit/icons';
import { joinParts } from '../../lib/formats/names';
import { pluralize } from '../../lib/formats/plural';
import { currencySign, formatInvoiceMoney } from '../../state/currencies';
import type { PaymentItem } from '../../state/payment-plan';
import { billedWhen } from '../../work/plan/billing-day';
import { MilestoneSplitEditor } from '../../work/plan/MilestoneSplitEditor';
import { additionalFeeLabel, type ContractScheduleType, confirmBillLabel } from '../../work/plan/plan-labels';
import { billsOnCalendar, inMoney, inPercent, isMilestone, isPercentMode, needsEstimate } from './plan-blocks';

type BlockProps = { row: ProposedInvoice; onChange: (changes: Partial<ProposedInvoice>) => void };
type BillingPlanBlockRowProps = BlockProps & {
  scheduleType: ContractScheduleType;
  currency: string;
  /** The payment that the block becomes. Absent while it is not ticked. */
  item?: PaymentItem;
  onTick: (isTicked: boolean) => void;
  onDelete: () => void;
};

const UNITS = (['days', 'weeks', 'months'] as const).map((value) => ({ value, label: value }));
const LINE = 'flex flex-wrap items-center gap-x-2 gap-y-1.5 text-ink-2 text-xs';

/** Limits a number to a range. An empty field counts as the minimum, and an unreadable number stays NaN. */
const within = (low: number, high: number, typed = low) => Math.min(high, Math.max(low, typed));

/** One proposed invoice or bill. */
export function BillingPlanBlockRow(props: BillingPlanBlockRowProps) {
  const { row, onChange, scheduleType, currency, item, onTick, onDelete } = props;
  const sign = currencySign(currency);
  const isCommission = scheduleType === 'commission';
  const isPercent = isPercentMode(row, scheduleType);
  const additional = classifyProposedAdditional(row);
  const caption = isPercent
    ? 'Percent of fees'
    : additional && `Additional invoice · ${additionalFeeLabel(additional)}`;
  const lines = row.lines.length;
  const summary = [
    row.terms,
    lines > 0 ? pluralize(lines, 'line') : '',
    isPercent ? `${Number.isNaN(row.percent) ? '—' : row.percent}% of fees` : formatInvoiceMoney(row.amount, currency),
    item && !billsOnCalendar(row) && billedWhen(item, {}, confirmBillLabel()),
  ];
  return (
    <li className="flex gap-2.5 p-3">
      <div className="flex h-9 items-center">
        <TickBox name={`Include ${row.label}`} checked={item !== undefined} onChange={onTick} />
      </div>
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-2">
        <div className="flex flex-wrap items-center gap-2">
          <input
            aria-label="Label"
            value={row.label}
            onChange={({ target }) => onChange({ label: target.value })}
            className={`${fieldClass} min-w-0 font-medium sm:flex-1`}
          />
          {isCommission && (
            <SegmentedControl
              options={[
                { id: 'amount', label: sign },
                { id: 'percent', label: '%' },
              ]}
              value={isPercent ? 'percent' : 'amount'}
              onChange={(mode) => onChange(mode === 'percent' ? inPercent(row) : inMoney(row, Math.max(0, row.amount)))}
            />
          )}
          {isPercent ? (
            <NumberField
              aria-label="Percent"
              suffix="%"
              min={0}
              className="w-28"
              value={row.percent}
              onChange={(typed) => onChange({ percent: within(0, 100, typed), amount: 0 })}
            />
          ) : (
            <NumberField
              aria-label="Amount"
              prefix={isCommission ? undefined : sign}
              kind="money"
              min={0}
              className={isCommission ? 'w-28' : 'w-36'}
              value={row.amount}
              onChange={(typed = 0) => onChange(inMoney(row, typed))}
            />
          )}
          <IconButton name="Delete block" className="ml-auto size-8" onClick={onDelete}>
            <Trash2Icon size={14} />
          </IconButton>
        </div>
        {caption && <p className="font-medium text-ink-2 text-xs">{caption}</p>}
        {(isCommission || scheduleType === 'time_based') && (
          <TextField
            label="Trigger"
            placeholder="When this fee is earned"
            value={row.dueHint}
            onChange={({ target }) => onChange({ dueHint: target.value })}
          />
        )}
        {billsOnCalendar(row) ? (
          <CalendarDay row={row} onChange={onChange} />
        ) : (
          scheduleType === 'milestone' && <Estimate row={row} onChange={onChange} />
        )}
        {scheduleType === 'milestone' && isMilestone(row) && (
          <MilestoneSplitEditor
            amount={row.amount}
            currency={currency}
            billWhen={invoiceBillWhen(row)}
            slices={row.slices}
            onChange={(slices) => onChange({ slices })}
          />
        )}
        <p className="figures text-ink-3 text-xs">{joinParts(summary, ' · ')}</p>
      </div>
    </li>
  );
}

const DueHint = ({ row }: Pick<BlockProps, 'row'>) =>
  row.dueHint && <span className="min-w-0 text-ink-3 [overflow-wrap:anywhere]">from contract: {row.dueHint}</span>;

function CalendarDay({ row, onChange }: BlockProps) {
  const id = useId();
  const billWhen = invoiceBillWhen(row);
  return (
    <div className={LINE}>
      <label htmlFor={id}>Day</label>
      <NumberField
        id={id}
        inputMode="numeric"
        className="mr-2 w-14"
        value={billWhen.dayOfMonth ?? 1}
        onChange={(typed) => onChange({ billWhen: { ...billWhen, dayOfMonth: Math.trunc(within(1, 28, typed)) } })}
      />
      <Checkbox
        label="Has end date"
        checked={Boolean(row.hasEndDate)}
        onChange={(hasEndDate) => onChange({ hasEndDate, endDate: hasEndDate ? row.endDate : undefined })}
      />
      {row.hasEndDate ? (
        <DateInput
          aria-label="End date"
          value={row.endDate ?? ''}
          onChange={(endDate) => onChange({ endDate: endDate || undefined })}
          className={`${fieldClass} max-w-40`}
        />
      ) : (
        <span>Ongoing — no end date</span>
      )}
      <DueHint row={row} />
    </div>
  );
}

function Estimate({ row, onChange }: BlockProps) {
  const id = useId();
  const estimateUnit = row.estimateUnit ?? 'days';
  return (
    <div className={LINE}>
      <label htmlFor={id}>Est. time</label>
      <NumberField
        id={id}
        inputMode="numeric"
        placeholder={needsEstimate(row) ? '30' : undefined}
        min={0}
        className="w-16"
        value={row.estimateAmount}
        onChange={(typed) => onChange({ estimateAmount: typed === 0 ? undefined : typed, estimateUnit })}
      />
      <label htmlFor={`${id}-unit`} className="sr-only">
        Estimate unit
      </label>
      <AppSelect
        id={`${id}-unit`}
        className="w-24"
        options={UNITS}
        value={estimateUnit}
        onChange={(unit) => onChange({ estimateUnit: unit })}
      />
      <DueHint row={row} />
    </div>
  );
}
