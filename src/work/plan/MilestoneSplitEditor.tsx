/*
 * Edits how one milestone is divided into parts that are billed separately. It keeps no state: the
 * slices come in as props, and each edit sends a whole new array, or undefined, through onChange.
 * Without slices it shows just a link that starts a split. With them it shows a row per part, with
 * its share of the money where the amount is known, and a line that tells whether the percents
 * reach 100. A wrong total is shown but does not block editing.
 */
import { IconButton, LinkButton } from '../../kit/Button';
import { fieldClass } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { XIcon } from '../../kit/icons';
import { centsOf, roundToCents } from '../../lib/formats/cents';
import { formatInvoiceMoney } from '../../state/currencies';
import type { BillWhen, MilestoneSlice } from '../../state/payment-plan';
import { isAboveZero, splitMilestoneCents, sumToCents } from './payment-plan';

type MilestoneSplitEditorProps = {
  /** The milestone's amount. */
  amount?: number;
  currency?: string;
  /**
   * Undefined and an empty array both mean that the milestone is not split.
   */
  slices?: MilestoneSlice[];
  /**
   * The milestone's own billing moment, from which new parts take theirs.
   */
  billWhen?: BillWhen;
  /** Gets undefined when the milestone is billed as one payment again. */
  onChange: (slices: MilestoneSlice[] | undefined) => void;
};

/** The cents of each part. The last part balances the others only when the percents add up to 100. */
function centsOfMilestones(amount: number, percents: number[]) {
  // Works in whole cents, because rounding can make parts miss the total. With 10001 cents at 50
  // and 50, rounding each part by itself gives 5001 + 5001 = 10002, one cent too many. While the
  // percents are incomplete there is no total to meet: 9000 cents at 50 and 30 show 4500 and 2700.
  const cents = centsOf(amount);
  return sumToCents(percents) === 100
    ? splitMilestoneCents(cents, percents)
    : percents.map((percent) => Math.round((cents * percent) / 100));
}

/** Splits one milestone into parts, each a percent of that milestone. */
export function MilestoneSplitEditor(props: MilestoneSplitEditorProps) {
  const { amount, currency, slices, billWhen: own, onChange } = props;
  // A part is never created with a calendar moment; it then waits for a confirmation instead. This
  // affects new parts only, and existing slices keep the moment they have.
  const billWhen: BillWhen = own && own.type !== 'calendar' ? own : { type: 'confirm' };
  // A new split starts with two halves, so its total is 100 from the outset.
  if (!slices?.length) {
    return (
      <LinkButton
        className="tap justify-self-start text-xs"
        onClick={() => onChange(['Start', 'End'].map((label) => ({ label, percent: 50, billWhen })))}
      >
        Split this milestone
      </LinkButton>
    );
  }
  const percents = slices.map(({ percent }) => percent);
  const total = sumToCents(percents);
  // Null without an amount above zero, which hides the money beside the percents.
  const cents = isAboveZero(amount) ? centsOfMilestones(amount, percents) : null;
  // Copies the one slice that changes and passes the others on as they are, without mutating the
  // props.
  const change = (at: number, changes: Partial<MilestoneSlice>) =>
    onChange(slices.map((slice, index) => (index === at ? { ...slice, ...changes } : slice)));
  // The percent offered to a new part. Parts of 50 and 30 leave 20, and a total of 120 leaves 0
  // instead of -20. Math.max returns NaN when a percent is unreadable, and `|| 0` turns that into
  // 0.
  const rest = Math.max(0, roundToCents(100 - total)) || 0;

  // Rows are keyed by position, since a label changes while it is typed and would remount the
  // input as a key. Removing a part from more than two keeps the split; with two or fewer it sends
  // undefined, because a single part would be no split.
  return (
    <div className="@container grid gap-2 border-line border-l-2 pl-3">
      <p className="font-medium text-ink-2 text-xs">Split of this milestone</p>
      {slices.map((slice, at) => (
        <div key={at} className="flex flex-wrap items-center gap-x-2 gap-y-1">
          <input
            aria-label={`Slice ${at + 1} name`}
            value={slice.label}
            onChange={({ target }) => change(at, { label: target.value })}
            className={`${fieldClass} min-w-0 flex-1 @max-md:basis-full`}
          />
          <NumberField
            aria-label={`Slice ${at + 1} percent`}
            suffix="%"
            min={0}
            className="w-23"
            value={slice.percent}
            onChange={(percent = 0) => change(at, { percent })}
          />
          <span className="flex items-center justify-between gap-x-2 text-ink-3 text-xs @max-md:flex-1 @max-md:flex-wrap">
            of this milestone
            {cents && (
              <span className="figures font-medium text-ink @md:min-w-18 @md:text-right">
                {formatInvoiceMoney((cents[at] ?? 0) / 100, currency)}
              </span>
            )}
          </span>
          <IconButton
            data-once
            name={`Remove slice ${at + 1}`}
            onClick={() => onChange(slices.length > 2 ? slices.toSpliced(at, 1) : undefined)}
          >
            <XIcon size={14} />
          </IconButton>
        </div>
      ))}
      <p aria-live="polite" className={`text-xs ${total === 100 ? 'text-ink-3' : 'text-danger'}`}>
        {total === 100
          ? 'These percents add up to 100 of this milestone.'
          : `These percents add up to ${Number.isNaN(total) ? '—' : total}. They need to add up to 100 of this milestone.`}
      </p>
      <div className="flex flex-wrap gap-x-4 gap-y-1 text-xs">
        <LinkButton
          className="min-h-6"
          onClick={() => onChange([...slices, { label: 'Part', percent: rest, billWhen }])}
        >
          Add a part
        </LinkButton>
        <LinkButton className="min-h-6" onClick={() => onChange(undefined)}>
          Use one payment for the whole milestone
        </LinkButton>
      </div>
    </div>
  );
}
