import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { isFocusLost } from '../focus';
import { ChevronDownIcon } from '../icons';
import type { MenuPlacementOptions } from '../pop-ups/place-anchored-menu';
import { OptionMenu } from './OptionMenu';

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
  const isSearchable = options.length > searchThreshold;
  const chosen = options.find((option) => option.value === value);
  const textColour = chosen ? 'text-ink' : 'text-ink-3';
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
        <span id={valueId} className={`truncate ${disabled ? '' : textColour}`}>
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
          minWidth={192}
          estimatedHeight={isSearchable ? 280 : 224}
          options={options.map(({ value: id, ...option }) => ({ id, ...option }))}
          value={value}
          onChoose={choose}
          list={{ id: listId, 'aria-label': name, 'aria-labelledby': name ? undefined : id }}
          search={isSearchable ? { name: 'Search options', placeholder: 'Search…' } : undefined}
          // People type "OR" for Oregon. Any other value is hidden, and may be a record's id.
          fieldsOf={({ label, id }) => [label, /^[a-z]{2,3}$/i.test(id) ? id : '']}
          emptyText={emptyText}
        />
      )}
    </div>
  );
}
