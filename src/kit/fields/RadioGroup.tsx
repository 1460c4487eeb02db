import { type ReactNode, useId } from 'react';

type RadioOption<Value extends string = string> = {
  value: Value;
  label: ReactNode;
  hint?: ReactNode;
  disabled?: boolean;
};

type RadioGroupProps<Value extends string> = {
  label: ReactNode;
  /** Leaves `label` to assistive technology, where a heading nearby already says it. */
  isLabelHidden?: boolean;
  options: readonly RadioOption<Value>[];
  value: string | null | undefined;
  onChange: (value: Value) => void;
  disabled?: boolean;
  /** Puts short options side by side. */
  inline?: boolean;
  /** Draws two options with hints as cards, side by side from 640 px. */
  asCards?: boolean;
};

const CARD = 'cursor-pointer rounded-md border border-edge p-3 has-checked:border-accent has-checked:bg-accent-soft/40';

/** One choice out of a few that are all in sight. */
export function RadioGroup<Value extends string>({
  label,
  isLabelHidden = false,
  options,
  value,
  onChange,
  disabled,
  inline = false,
  asCards = false,
}: RadioGroupProps<Value>) {
  const name = useId();
  return (
    <fieldset disabled={disabled} className="min-w-0">
      <legend className={isLabelHidden ? 'sr-only' : 'mb-1.5 font-medium text-ink text-xs'}>{label}</legend>
      <div
        className={asCards ? 'grid gap-2 sm:grid-cols-2' : inline ? 'flex flex-wrap gap-x-5 gap-y-1' : 'grid gap-1.5'}
      >
        {options.map((option) => (
          <label
            key={option.value}
            className={`flex min-h-6 gap-2.5 text-sm has-[>:disabled]:text-ink-3 ${asCards ? CARD : 'py-0.5'}`}
          >
            <input
              type="radio"
              name={name}
              checked={option.value === value}
              disabled={option.disabled}
              onChange={() => onChange(option.value)}
              className="mt-0.5 size-4 shrink-0 appearance-none rounded-full border border-field bg-panel checked:border-5 checked:border-accent disabled:opacity-45"
            />
            <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">
              {option.label}
              {option.hint && <span className="block text-ink-3 text-xs">{option.hint}</span>}
            </span>
          </label>
        ))}
      </div>
    </fieldset>
  );
}
