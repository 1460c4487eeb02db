/*
 * Draws a filter button and, while it is open, a menu of options that can be ticked independently.
 * The caller owns the selection: a click on an option reports its new tick, which becomes a new
 * array of ids for `onChange`, and the ticks change when that array returns as `selected`. The
 * button sums up the same selection in a few characters. The menu stays open between ticks, since
 * only the toggle and the menu's own closing reset `trigger`.
 */
import { useId, useState } from 'react';
import type { ChoiceOption } from '../../fields/choices';
import { CheckIcon } from '../../icons';
import { AnchoredMenu } from '../../pop-ups/AnchoredMenu';
import { useFarEntries } from '../../pop-ups/use-far-entries';
import { type RowPlace, Rows } from '../Rows';
import { FilterMenuButton } from './FilterMenuButton';
import { FilterMenuHead } from './FilterMenuHead';

export type FilterOption<Id extends string = string> = ChoiceOption<Id>;

type MultiSelectFilterProps<Id extends string> = {
  label: string;
  options: readonly FilterOption<Id>[];
  /** The ids of the chosen values, in the order they were ticked. */
  selected: readonly Id[];
  /**
   * Receives a new array each time, never the old one changed in place. With b and a chosen,
   * ticking c gives b, a, c, and then unticking b gives a, c. Clearing passes an empty array.
   */
  onChange: (selected: Id[]) => void;
  /**
   * Shown on the button while nothing is chosen.
   */
  emptyLabel?: string;
};

/** Filters a list by one or more values of a column. */
export function MultiSelectFilter<Id extends string>({
  label,
  options,
  selected,
  onChange,
  emptyLabel = 'All',
}: MultiSelectFilterProps<Id>) {
  /** The menu is open while `trigger` is set. */
  const [trigger, setTrigger] = useState<HTMLButtonElement | null>(null);
  const menuId = useId();
  const isActive = selected.length > 0;
  // `move` goes to the menu and `rows` to the list inside it. Both must come from one call, made
  // with the same options that the list draws.
  const { move, rows } = useFarEntries(options);
  return (
    <>
      <FilterMenuButton
        label={label}
        active={isActive}
        summary={summarize(options, selected) ?? emptyLabel}
        open={trigger !== null}
        onToggle={(button) => setTrigger(trigger ? null : button)}
        controlsId={menuId}
        popup="menu"
      />
      {trigger && (
        <AnchoredMenu
          role="menu"
          aria-label={label}
          id={menuId}
          trigger={trigger}
          onClose={() => setTrigger(null)}
          move={move}
          minWidth={240}
          estimatedHeight={280}
        >
          <div role="presentation" className="sticky top-0 z-sticky border-line border-b bg-raised px-3 py-1.5">
            <FilterMenuHead title={label} onClear={isActive && (() => onChange([]))} role="menuitem" />
          </div>
          <div role="presentation" className="p-1">
            {options.length === 0 && <p className="px-2 py-1.5 text-ink-3">No values</p>}
            <Rows
              rows={options}
              as="div"
              {...rows}
              draw={({ id, label: name }, place) => (
                <Value
                  key={id}
                  name={name}
                  isTicked={selected.includes(id)}
                  onChange={(isTicked) =>
                    onChange(isTicked ? [...selected, id] : selected.filter((other) => other !== id))
                  }
                  {...place}
                />
              )}
            />
          </div>
        </AnchoredMenu>
      )}
    </>
  );
}

/**
 * Gives the label of a single choice, or the count of several, such as "3". With nothing chosen,
 * `selected[0]` is undefined and so is the result, which lets the caller fall back to
 * `emptyLabel`. A chosen id that is not among the options shows as the id itself.
 */
function summarize(options: readonly FilterOption[], selected: readonly string[]) {
  if (selected.length > 1) return String(selected.length);
  return options.find(({ id }) => id === selected[0])?.label ?? selected[0];
}

/**
 * The `RowPlace` part is handed over by `Rows` for each option that it draws.
 */
type ValueProps = RowPlace & { name: string; isTicked: boolean; onChange: (isTicked: boolean) => void };

/**
 * Keeps no tick of its own, and a click reports the opposite of `isTicked`. `measure` and
 * `data-index` tie the button to its place in `Rows`, so both must stay on the outermost element.
 */
const Value = ({ name, isTicked, onChange, index, measure }: ValueProps) => (
  <button
    ref={measure}
    data-index={index}
    type="button"
    role="menuitemcheckbox"
    aria-checked={isTicked}
    onClick={() => onChange(!isTicked)}
    className="-outline-offset-2 flex min-h-8 w-full items-center gap-2.5 rounded-md px-2 py-1.5 text-left transition-colors hover:bg-hover max-md:min-h-10"
  >
    <span
      aria-hidden="true"
      className={`inline-flex size-4 shrink-0 items-center justify-center rounded-xs border text-on-accent ${
        isTicked ? 'border-accent bg-accent' : 'border-field bg-panel'
      }`}
    >
      {isTicked && <CheckIcon size={12} strokeWidth={3} />}
    </span>
    <span className="min-w-0 [overflow-wrap:anywhere]">{name}</span>
  </button>
);
