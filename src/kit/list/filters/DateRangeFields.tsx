/*
 * Draws a titled pair of date inputs for one range and keeps no state of its own. An edit passes
 * the caller a full range in which only the edited end is replaced. The clear button is there
 * while either end is set, and passes a range with both ends empty.
 */
import { DateInput } from '../../fields/DateInput';
import { fieldClass } from '../../fields/Field';
import type { DateRange } from './date-range';
import { hasRange } from './date-range';
import { FilterMenuHead } from './FilterMenuHead';

/**
 * `title` is also the accessible name of the group, which tells two pairs of equal "From" and "To"
 * labels apart.
 */
type DateRangeFieldsProps = { title: string; range: DateRange; onChange: (range: DateRange) => void };

/** "From" and "To" date fields, either of which may stay empty. */
export const DateRangeFields = ({ title, range, onChange }: DateRangeFieldsProps) => (
  // biome-ignore lint/a11y/useSemanticElements: a legend can't share its line with a button.
  <div role="group" aria-label={title} className="px-3 py-2">
    <FilterMenuHead title={title} onClear={hasRange(range) && (() => onChange({ from: '', to: '' }))} />
    <div className="mt-1 grid grid-cols-2 gap-2">
      {(['from', 'to'] as const).map((end) => (
        <label key={end} className="min-w-0 text-2xs text-ink-3">
          {end === 'from' ? 'From' : 'To'}
          <DateInput
            value={range[end]}
            onChange={(day) => onChange({ ...range, [end]: day })}
            className={`${fieldClass} figures mt-1 h-8! min-w-0 px-2! text-xs! max-md:h-10! max-md:[&::-webkit-calendar-picker-indicator]:hidden`}
          />
        </label>
      ))}
    </div>
  </div>
);
