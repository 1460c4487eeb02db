import { type ComponentProps, type ReactNode, useRef, useState } from 'react';
import { CheckIcon, SearchIcon } from '../icons';
import { Rows } from '../list/Rows';
import { matchesQuery } from '../matches-query';
import { AnchoredMenu } from '../pop-ups/AnchoredMenu';
import { useFarEntries } from '../pop-ups/use-far-entries';
import type { ChoiceOption } from './choices';

type MenuOption = ChoiceOption & { disabled?: boolean };

type OptionMenuProps<Option extends MenuOption> = Omit<ComponentProps<typeof AnchoredMenu>, 'children' | 'onChange'> & {
  options: readonly Option[];
  /** The id of the chosen option. */
  value: string;
  onChoose: (id: Option['id']) => void;
  /** Names the list of options for screen readers. */
  list: Pick<ComponentProps<'div'>, 'id' | 'aria-label' | 'aria-labelledby' | 'className'>;
  /** The name and placeholder of the search field. Without them there is none. */
  search?: { name: string; placeholder: string };
  /** The texts of an option that the search looks at. */
  fieldsOf: (option: Option) => string[];
  /** Draws an option in place of its label. `height` is then the height of its row in pixels. */
  draw?: (option: Option) => ReactNode;
  height?: number;
  emptyText: string;
  /** Gets what is searched for. */
  footer?: (wanted: string) => ReactNode;
};

const labelOf = ({ label }: MenuOption) => label;

/** A menu of options to choose one from. Mount it only while open, so that its search text resets on closing. */
export function OptionMenu<Option extends MenuOption>({
  options,
  value,
  onChoose,
  list,
  search,
  fieldsOf,
  draw = labelOf,
  height,
  emptyText,
  footer,
  ...menu
}: OptionMenuProps<Option>) {
  const [typed, setTyped] = useState('');
  const box = useRef<HTMLDivElement>(null);
  const wanted = typed.trim();
  const shown = wanted ? options.filter((option) => matchesQuery(wanted, ...fieldsOf(option))) : options;
  const first = wanted ? shown.find(({ disabled }) => !disabled) : undefined;
  const { move, rows } = useFarEntries(
    shown,
    shown.findIndex(({ id }) => id === value),
  );

  return (
    <AnchoredMenu
      firstFocus={(root) => {
        const selected = root.querySelector<HTMLElement>('[aria-selected="true"]');
        selected?.scrollIntoView?.({ block: 'nearest' });
        return root.querySelector('input') ?? selected;
      }}
      move={move}
      {...menu}
    >
      {search && (
        <label className="flex h-9 shrink-0 items-center gap-2 border-line border-b px-3 text-ink-3 max-md:h-11">
          <SearchIcon size={14} className="shrink-0" />
          <input
            aria-label={search.name}
            placeholder={search.placeholder}
            autoComplete="off"
            value={typed}
            onChange={({ target }) => {
              // The first match may lie far above the chosen option, to which the list was scrolled.
              if (box.current) box.current.scrollTop = 0;
              setTyped(target.value);
            }}
            onKeyDown={(event) => {
              if (event.key !== 'Enter' || !first || event.nativeEvent.isComposing) return;
              event.preventDefault();
              onChoose(first.id);
            }}
            className="w-full min-w-0 bg-transparent text-ink text-sm outline-none"
          />
        </label>
      )}
      <div
        ref={box}
        role="listbox"
        {...list}
        className={`min-h-0 overflow-y-auto overscroll-contain p-1 empty:hidden ${list.className ?? ''}`}
      >
        <Rows
          rows={shown}
          as="div"
          held={rows.held}
          height={height ?? rows.height}
          draw={(option, { index, measure }) => {
            const isSelected = option.id === value;
            return (
              <button
                key={option.id}
                ref={measure}
                data-index={index}
                type="button"
                role="option"
                aria-selected={isSelected}
                aria-posinset={index === undefined ? undefined : index + 1}
                aria-setsize={index === undefined ? undefined : shown.length}
                disabled={option.disabled}
                onClick={() => onChoose(option.id)}
                className={`-outline-offset-2 flex min-h-8 w-full items-center justify-between gap-2 rounded-md px-2 py-1 text-left text-sm disabled:pointer-events-none disabled:opacity-45 max-md:min-h-10 ${
                  isSelected
                    ? 'bg-accent-soft font-semibold text-accent-ink'
                    : `text-ink hover:bg-hover ${option === first ? 'bg-hover' : ''}`
                }`}
              >
                <span className="min-w-0 [overflow-wrap:anywhere]">{draw(option)}</span>
                {isSelected && <CheckIcon size={14} className="shrink-0" />}
              </button>
            );
          }}
        />
      </div>
      {shown.length === 0 && (
        <p role="status" className="px-3 py-2.5 text-ink-3 text-sm">
          {emptyText}
        </p>
      )}
      {footer?.(wanted)}
    </AnchoredMenu>
  );
}
