/*
 * Draws a filter button and, while it is open, a dialog with date presets and two pairs of date
 * fields. The ranges belong to the caller: each control builds a complete `DateFilters`, hands it
 * to `onChange`, and shows the result once it comes back through `ranges`. A preset sets the
 * document range and empties the due range, while a pair of fields replaces its own range and
 * keeps the other. Only the button that the open menu is anchored to is kept as state here.
 */
import { useId, useState } from 'react';
import { useToday } from '../../../lib/formats/now';
import { AnchoredMenu } from '../../pop-ups/AnchoredMenu';
import { DateRangeFields } from './DateRangeFields';
import {
  DATE_PRESETS,
  type DateFilters,
  emptyDateFilters,
  hasDateFilters,
  hasRange,
  presetForRange,
} from './date-range';
import { FilterMenuButton } from './FilterMenuButton';
import { FilterMenuHead } from './FilterMenuHead';
import { noonOf } from './use-date-filters';

type DateFilterMenuProps = {
  label?: string;
  /** What the record's own date is called: "Invoice date", "Bill date". */
  documentLabel: string;
  ranges: DateFilters;
  /**
   * Receives both ranges, even when only one of them changed.
   */
  onChange: (ranges: DateFilters) => void;
};

/** Filters a list by the record's own date, by its due date, or by both. */
export function DateFilterMenu({ label = 'Date', documentLabel, ranges, onChange }: DateFilterMenuProps) {
  /** The menu is open while `trigger` is set. */
  const [trigger, setTrigger] = useState<HTMLButtonElement | null>(null);
  // The same `today` builds a preset's range and later recognises it, so a preset that was just
  // clicked shows as chosen on the next render.
  const today = noonOf(useToday());
  const menuId = useId();
  const isActive = hasDateFilters(ranges);
  const chosen = chosenPreset(ranges, today);
  // These names make up the summary when no preset is chosen: with both ranges set it reads "Due ·
  // Invoice date". With neither set it is an empty text, which the button leaves out.
  const parts = [hasRange(ranges.due) && 'Due', hasRange(ranges.document) && documentLabel];
  return (
    <>
      <FilterMenuButton
        label={label}
        active={isActive}
        summary={chosen?.label ?? parts.filter(Boolean).join(' · ')}
        open={trigger !== null}
        onToggle={(button) => setTrigger(trigger ? null : button)}
        controlsId={menuId}
        popup="dialog"
      />
      {trigger && (
        <AnchoredMenu
          role="dialog"
          aria-label={label}
          id={menuId}
          trigger={trigger}
          onClose={() => setTrigger(null)}
          minWidth={280}
          maxWidth={280}
          estimatedHeight={460}
          className="divide-y divide-line"
        >
          <div className="px-3 py-1.5">
            <FilterMenuHead
              title={label}
              clearLabel="Clear all"
              onClear={isActive && (() => onChange(emptyDateFilters()))}
            />
          </div>
          <div className="p-1">
            {DATE_PRESETS.map((preset) => (
              <button
                key={preset.id}
                type="button"
                aria-pressed={preset === chosen}
                onClick={() => onChange({ ...emptyDateFilters(), document: preset.range(today) })}
                className={`-outline-offset-2 flex h-8 w-full items-center justify-between rounded-md px-2 text-left transition-colors max-md:h-10 ${
                  preset === chosen ? 'bg-accent-soft font-semibold text-accent-ink' : 'hover:bg-hover'
                }`}
              >
                {preset.label}
                {preset === chosen && <span aria-hidden="true">✓</span>}
              </button>
            ))}
          </div>
          <DateRangeFields title="Due date" range={ranges.due} onChange={(due) => onChange({ ...ranges, due })} />
          <DateRangeFields
            title={documentLabel}
            range={ranges.document}
            onChange={(document) => onChange({ ...ranges, document })}
          />
        </AnchoredMenu>
      )}
    </>
  );
}

/** A preset counts as chosen when it matches the document range and, if one is set, the due range too. */
function chosenPreset({ due, document }: DateFilters, today: Date) {
  const id = presetForRange(document, today);
  // A due range without a document range is never a preset: with only "This month" set as due,
  // `id` is null and differs from 'this_month', so the summary reads "Due". If both ranges are set
  // but neither is a preset, null equals null here, and the search below then finds nothing.
  if (hasRange(due) && presetForRange(due, today) !== id) return;
  return DATE_PRESETS.find((preset) => preset.id === id);
}
