import type { ReactNode } from 'react';

type SwitchProps = {
  checked: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
  /** The accessible name, for a switch without a visible label. */
  label?: string;
};

/** A switch is for a choice that applies at once. Use `Checkbox` for one that is saved with a form. */
export const Switch = ({ checked, onChange, disabled, label }: SwitchProps) => (
  <button
    type="button"
    role="switch"
    aria-checked={checked}
    aria-label={label}
    disabled={disabled}
    onClick={() => onChange(!checked)}
    className={`tap relative h-5 w-9 shrink-0 rounded-full transition-colors duration-base disabled:opacity-45 ${checked ? 'bg-accent' : 'bg-field'}`}
  >
    <span
      className={`absolute top-0.5 left-0.5 size-4 rounded-full bg-white shadow-raise transition-transform duration-base ${checked ? 'translate-x-4' : ''}`}
    />
  </button>
);

type ToggleRowProps = Omit<SwitchProps, 'label'> & {
  label: ReactNode;
  detail?: ReactNode;
  /** Uses smaller text, for a setting nested under another. */
  quiet?: boolean;
};

/** A settings row. A press anywhere on it flips the switch. */
export const ToggleRow = ({ label, detail, quiet = false, ...rest }: ToggleRowProps) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the switch is its control.
  <label className="flex items-center gap-4 px-4 py-3">
    <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">
      <span className={`block ${quiet ? 'text-xs' : 'text-sm'} ${rest.disabled ? 'text-ink-3' : 'text-ink'}`}>
        {label}
      </span>
      {detail && <span className="block text-ink-3 text-xs">{detail}</span>}
    </span>
    <Switch {...rest} />
  </label>
);
