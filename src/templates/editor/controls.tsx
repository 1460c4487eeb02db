import { type ComponentProps, useState } from 'react';
import { fieldClass } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import type { InvoiceTemplate } from '../../state/invoice-template';
import type { Patch } from './editor-state';

/** What each part of the editor gets. `errors` is empty until a save was attempted. */
export type DraftProps = {
  draft: InvoiceTemplate;
  errors: Partial<Record<keyof InvoiceTemplate, string>>;
  onPatch: Patch;
};

export const ErrorText = ({ children }: { children?: string }) =>
  children && <p className="mt-1 text-danger text-xs">{children}</p>;

type ChangeLinesProps = { lines: string[]; mark?: string; inline?: boolean };

export const ChangeLines = ({ lines, mark = '·', inline = false }: ChangeLinesProps) => (
  <ul className={`[overflow-wrap:anywhere] ${inline ? 'flex flex-wrap gap-x-2 text-ink-2' : 'space-y-1'}`}>
    {[...new Set(lines)].map((line) => (
      <li key={line}>
        {mark} {line}
      </li>
    ))}
  </ul>
);

type InlineTextInputProps = Omit<ComponentProps<'input'>, 'value' | 'onChange'> & {
  value: string;
  onChange: (text: string) => void;
  ariaLabel: string;
  /** Shows what was typed until the focus leaves, for a field whose value is corrected on every change. */
  keepsTyped?: boolean;
};

export function InlineTextInput({ value, onChange, ariaLabel, keepsTyped, className, ...input }: InlineTextInputProps) {
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <input
      {...input}
      aria-label={ariaLabel}
      autoComplete="off"
      value={typed ?? value}
      onChange={({ target }) => {
        if (keepsTyped) setTyped(target.value);
        onChange(target.value);
      }}
      onBlur={() => setTyped(null)}
      className={`${fieldClass} h-7! px-2! ${className ?? ''}`}
    />
  );
}

type TemplateNumberInputProps = Pick<ComponentProps<typeof NumberField>, 'kind' | 'min'> & {
  value: number;
  onChange: (value: number) => void;
  ariaLabel: string;
  error?: string;
  className?: string;
};

/** An empty field counts as 0. */
export const TemplateNumberInput = ({ ariaLabel, error, className = 'w-16', ...field }: TemplateNumberInputProps) => (
  <NumberField
    aria-label={ariaLabel}
    {...(error && { 'aria-invalid': true })}
    {...field}
    onChange={(value) => field.onChange(value ?? 0)}
    className={`shrink-0 *:h-7! *:px-2! ${className}`}
  />
);

export const InvoiceNumberField = ({ draft, errors, onPatch }: DraftProps) => (
  <div>
    <div className="inline-flex gap-1.5">
      <InlineTextInput
        ariaLabel="Invoice number prefix"
        aria-invalid={errors.numberPrefix ? true : undefined}
        maxLength={10}
        value={draft.numberPrefix}
        onChange={(numberPrefix) => onPatch({ numberPrefix })}
        className="w-24!"
      />
      <TemplateNumberInput
        ariaLabel="Next invoice number"
        error={errors.nextNumber}
        value={draft.nextNumber}
        onChange={(nextNumber) => onPatch({ nextNumber })}
        className="w-20"
      />
    </div>
    <ErrorText>{errors.numberPrefix ?? errors.nextNumber}</ErrorText>
  </div>
);

/** A dashed button that brings a hidden part back. */
export const ShowPartButton = ({ label, onClick }: { label: string; onClick: () => void }) => (
  <button
    type="button"
    onClick={onClick}
    className="tap h-6 rounded-sm border border-field border-dashed px-2 font-medium text-2xs text-ink-2 hover:text-ink disabled:pointer-events-none disabled:opacity-45"
  >
    {label}
  </button>
);
