import type { SyntheticEvent } from 'react';
import { CheckIcon } from '../icons';

type RowCheckboxProps = {
  checked: boolean;
  /** Some of many. */
  indeterminate?: boolean;
  onChange: (checked: boolean) => void;
  /** Its name, which is not shown. */
  label: string;
  disabled?: boolean;
};

/** A box in a row: selects it, or all of them from the head. */
export const RowCheckbox = ({ checked, indeterminate = false, onChange, label, disabled }: RowCheckboxProps) => (
  // Wider than it looks, for the thumb.
  <label onClick={stop} onKeyDown={stop} className="-m-3.5 relative inline-flex shrink-0 p-3.5 align-middle">
    <input
      type="checkbox"
      aria-label={label}
      checked={checked}
      disabled={disabled}
      ref={(box) => {
        if (box) box.indeterminate = indeterminate;
      }}
      onChange={(event) => onChange(event.target.checked)}
      className="peer size-4 appearance-none rounded-xs border border-field bg-panel checked:border-accent checked:bg-accent indeterminate:border-accent indeterminate:bg-accent disabled:opacity-45"
    />
    <CheckIcon
      size={12}
      strokeWidth={3}
      className="pointer-events-none absolute inset-4 text-on-accent opacity-0 peer-checked:not-peer-indeterminate:opacity-100"
    />
    <span className="pointer-events-none absolute inset-x-4.5 inset-y-[21px] rounded-full bg-on-accent opacity-0 peer-indeterminate:opacity-100" />
  </label>
);

/** A row that opens on a press must not open when it is selected. */
const stop = (event: SyntheticEvent) => event.stopPropagation();
