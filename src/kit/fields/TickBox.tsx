import { CheckIcon } from '../icons';

type TickBoxProps = {
  checked: boolean;
  indeterminate?: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
  /** The accessible name, for a box without a visible label. */
  name?: string;
  tabIndex?: number;
  onFocus?: () => void;
};

/** A checkbox without a label. Its mark is rendered only while it shows, because lists hold many empty boxes. */
export const TickBox = ({ checked, indeterminate = false, onChange, name, ...input }: TickBoxProps) => (
  <span className={`inline-flex size-4 shrink-0 ${checked || indeterminate ? 'relative' : ''}`}>
    <input
      type="checkbox"
      aria-label={name}
      checked={checked}
      {...input}
      ref={(box) => {
        if (box) box.indeterminate = indeterminate;
      }}
      onChange={(event) => onChange(event.target.checked)}
      className="size-4 appearance-none rounded-xs border border-field bg-panel checked:border-accent checked:bg-accent indeterminate:border-accent indeterminate:bg-accent disabled:opacity-45"
    />
    {indeterminate ? (
      <span className="pointer-events-none absolute inset-x-1 inset-y-[7px] rounded-full bg-on-accent" />
    ) : (
      checked && (
        <CheckIcon size={12} strokeWidth={3} className="pointer-events-none absolute inset-0.5 text-on-accent" />
      )
    )}
  </span>
);
