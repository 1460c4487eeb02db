import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { isFocusLost } from '../focus';
import { CheckIcon, ChevronDownIcon, SearchIcon } from '../icons';
import { matchesQuery } from '../matches-query';
import { AnchoredMenu } from '../pop-ups/AnchoredMenu';
import type { MenuPlacementOptions } from '../pop-ups/place-anchored-menu';

export type SelectOption<Value extends string = string> = { value: Value; label: string; disabled?: boolean };

const SIZES = { sm: 'h-7 px-2.5 text-xs', md: 'h-9 px-3 text-sm' };

type AppSelectProps<Value extends string> = {
  /** A value that matches no option shows the placeholder. */
  value: string;
  onChange: (value: Value) => void;
  options: readonly SelectOption<Value>[];
  placeholder?: string;
  disabled?: boolean;
  /** Classes for the trigger button. */
  className?: string;
  size?: keyof typeof SIZES;
  /** The id of the trigger button, for a label's `htmlFor`. */
  id?: string;
  /** Names a select that has no visible label. */
  'aria-label'?: string;
  emptyText?: string;
  /** The menu shows a search field when it has more options than this. */
  searchThreshold?: number;
  /** Called when the menu opens, so that options can be loaded on demand. */
  onOpen?: () => void;
  menuAlign?: MenuPlacementOptions['align'];
};

export function AppSelect<Value extends string>({
  value,
  onChange,
  options,
  placeholder = 'Choose…',
  disabled = false,
  className = '',
  size = 'md',
  id,
  'aria-label': name,
  emptyText = 'No matches',
  searchThreshold = 10,
  onOpen,
  menuAlign,
}: AppSelectProps<Value>) {
  /** The menu is open while `trigger` is set. */
  const [trigger, setTrigger] = useState<HTMLButtonElement | null>(null);
  const ownId = useId();
  const valueId = useId();
  const listId = useId();
  const isOpen = trigger !== null;
  const chosen = options.find((option) => option.value === value);
  // Disabling closes the menu, or it would reappear as soon as the select is enabled again.
  if (isOpen && disabled) setTrigger(null);

  // A select that is disabled while its choice is saved loses the focus, and takes it back afterwards.
  const button = useRef<HTMLButtonElement>(null);
  const hadFocus = useRef(false);
  useLayoutEffect(() => {
    if (hadFocus.current && isFocusLost()) button.current?.focus({ preventScroll: true });
    hadFocus.current = disabled && document.activeElement === button.current;
  }, [disabled]);

  const open = (pressed: HTMLButtonElement) => {
    setTrigger(pressed);
    onOpen?.();
  };
  const openByArrow = (event: KeyboardEvent<HTMLButtonElement>) => {
    if (isOpen || (event.key !== 'ArrowDown' && event.key !== 'ArrowUp')) return;
    event.preventDefault();
    open(event.currentTarget);
  };
  const choose = (next: Value) => {
    trigger?.focus();
    setTrigger(null);
    onChange(next);
  };

  return (
    <div className="relative grid min-w-0 grid-cols-[minmax(0,1fr)]">
      {name && (
        // An `aria-label` on a button must contain the button's visible text, which here is the chosen value.
        <label htmlFor={id ?? ownId} className="sr-only">
          {name}
        </label>
      )}
      <button
        ref={button}
        type="button"
        id={id ?? ownId}
        disabled={disabled}
        aria-haspopup="listbox"
        aria-expanded={isOpen}
        aria-controls={isOpen ? listId : undefined}
        // A label replaces the button's text for screen readers, so the chosen value is given as the description.
        aria-describedby={name || id ? valueId : undefined}
        onClick={({ currentTarget }) => (isOpen ? setTrigger(null) : open(currentTarget))}
        onKeyDown={openByArrow}
        className={`flex items-center justify-between gap-2 rounded-md border bg-panel text-left transition-colors disabled:border-line disabled:bg-sunken disabled:text-ink-3 ${SIZES[size]} ${
          isOpen ? 'border-accent outline-2 outline-accent/30 outline-offset-0' : 'border-field hover:border-ink-3'
        } ${className}`}
      >
        <span id={valueId} className={`truncate ${disabled ? '' : chosen ? 'text-ink' : 'text-ink-3'}`}>
          {chosen ? chosen.label : placeholder}
        </span>
        <ChevronDownIcon
          size={size === 'sm' ? 12 : 14}
          className={`shrink-0 text-ink-3 ${isOpen ? 'rotate-180' : ''}`}
        />
      </button>
      {isOpen && (
        <OptionMenu
          trigger={trigger}
          onClose={() => setTrigger(null)}
          align={menuAlign}
          isSearchable={options.length > searchThreshold}
          {...{ listId, name, labelledBy: name ? undefined : id, value, options, emptyText }}
          onChoose={choose}
        />
      )}
    </div>
  );
}

type OptionMenuProps<Value extends string> = Required<
  Pick<AppSelectProps<Value>, 'value' | 'options' | 'emptyText'>
> & {
  trigger: HTMLElement;
  onClose: () => void;
  onChoose: (value: Value) => void;
  align: MenuPlacementOptions['align'];
  isSearchable: boolean;
  listId: string;
  name: string | undefined;
  /** The id of the trigger, when a visible label names the select. */
  labelledBy: string | undefined;
};

/** The option list is mounted only while open, so its search text resets on closing. */
function OptionMenu<Value extends string>({
  listId,
  name,
  labelledBy,
  value,
  options,
  emptyText,
  isSearchable,
  onChoose,
  ...menu
}: OptionMenuProps<Value>) {
  const [search, setSearch] = useState('');
  const shown = isSearchable ? options.filter((option) => matchesQuery(search, option.label, option.value)) : options;
  const first = search.trim() ? shown.find((option) => !option.disabled) : undefined;

  return (
    <AnchoredMenu
      minWidth={192}
      estimatedHeight={isSearchable ? 280 : 224}
      firstFocus={(root) => {
        const selected = root.querySelector<HTMLElement>('[aria-selected="true"]');
        selected?.scrollIntoView?.({ block: 'nearest' });
        return root.querySelector('input') ?? selected;
      }}
      className="overflow-hidden"
      {...menu}
    >
      {isSearchable && (
        <label className="flex h-9 shrink-0 items-center gap-2 border-line border-b px-3 text-ink-3 max-md:h-11">
          <SearchIcon size={14} className="shrink-0" />
          <input
            aria-label="Search options"
            placeholder="Search…"
            autoComplete="off"
            value={search}
            onChange={(event) => setSearch(event.target.value)}
            onKeyDown={(event) => {
              if (event.key === 'Enter' && first && !event.nativeEvent.isComposing) {
                event.preventDefault();
                onChoose(first.value);
              }
            }}
            className="w-full min-w-0 bg-transparent text-ink text-sm outline-none"
          />
        </label>
      )}
      <div
        id={listId}
        role="listbox"
        aria-label={name}
        aria-labelledby={labelledBy}
        className="min-h-0 flex-1 overflow-y-auto overscroll-contain p-1"
      >
        {shown.map((option) => {
          const isSelected = option.value === value;
          return (
            <button
              key={option.value}
              type="button"
              role="option"
              aria-selected={isSelected}
              disabled={option.disabled}
              onClick={() => onChoose(option.value)}
              className={`-outline-offset-2 flex min-h-8 w-full items-center justify-between gap-2 rounded-md px-2 py-1 text-left text-sm disabled:pointer-events-none disabled:opacity-45 max-md:min-h-10 ${
                isSelected
                  ? 'bg-accent-soft font-semibold text-accent-ink'
                  : `text-ink hover:bg-hover ${option === first ? 'bg-hover' : ''}`
              }`}
            >
              <span className="min-w-0 [overflow-wrap:anywhere]">{option.label}</span>
              {isSelected && <CheckIcon size={14} className="shrink-0" />}
            </button>
          );
        })}
      </div>
      {shown.length === 0 && (
        <p role="status" className="-mt-1 px-3 pt-1.5 pb-2.5 text-ink-3 text-sm">
          {emptyText}
        </p>
      )}
    </AnchoredMenu>
  );
}
