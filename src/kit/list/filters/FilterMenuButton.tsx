import { ChevronDownIcon } from '../../icons';

type FilterMenuButtonProps = {
  label: string;
  /** Whether the filter is narrowing the list. An active button is filled. */
  active: boolean;
  /** A short text for the chosen values. */
  summary?: string;
  open: boolean;
  /** Receives the button, so that the menu can be anchored to it. */
  onToggle: (button: HTMLButtonElement) => void;
  /** The id of the menu, for `aria-controls`. */
  controlsId: string;
  /** The value of `aria-haspopup`. */
  popup: 'menu' | 'dialog';
};

export const FilterMenuButton = ({
  label,
  active,
  summary,
  open,
  onToggle,
  controlsId,
  popup,
}: FilterMenuButtonProps) => (
  <button
    type="button"
    aria-haspopup={popup}
    aria-expanded={open}
    aria-controls={open ? controlsId : undefined}
    onClick={(event) => onToggle(event.currentTarget)}
    className={`inline-flex h-8 max-w-56 shrink-0 items-center gap-1.5 rounded-md border px-2.5 text-sm transition-colors max-sm:px-2 max-sm:text-xs ${
      active
        ? 'border-invert bg-invert text-on-invert'
        : 'border-edge bg-panel text-ink-2 hover:bg-hover hover:text-ink aria-expanded:bg-hover'
    }`}
  >
    <span className="truncate">
      {label}
      {summary && ': '}
      {summary && <span className={active ? 'font-medium' : ''}>{summary}</span>}
    </span>
    <ChevronDownIcon size={13} className="shrink-0 opacity-70 max-sm:hidden" />
  </button>
);
