import { type ComponentProps, type ReactNode, useId } from 'react';
import { AlertCircleIcon } from '../icons';
import { TickBox } from './TickBox';

export const fieldClass =
  'h-9 w-full rounded-md border border-field bg-panel px-3 text-sm text-ink transition-colors hover:border-ink-3 focus:border-accent focus:outline-2 focus:outline-offset-0 focus:outline-accent/30 aria-invalid:border-danger aria-invalid:focus:outline-danger/25 disabled:border-line disabled:bg-sunken disabled:text-ink-3';

export type Caption = {
  label: string;
  /** Content shown at the right end of the label's line. */
  aside?: ReactNode;
  hint?: string;
  error?: string;
};

/** Puts a label and a hint or error around any control. The control must have the same `id`. */
export function Captioned({ id, label, aside, hint, error, children }: Caption & { id: string; children: ReactNode }) {
  return (
    <div>
      <div className="mb-1.5 flex items-baseline justify-between gap-3 text-xs">
        <label htmlFor={id} className="font-medium text-ink">
          {label}
        </label>
        {aside}
      </div>
      {children}
      {error ? (
        <p id={`${id}-note`} className="mt-1.5 flex items-start gap-1.5 text-xs text-danger">
          <AlertCircleIcon size={14} className="mt-0.5 shrink-0" />
          {error}
        </p>
      ) : (
        hint && (
          <p id={`${id}-note`} className="mt-1.5 text-xs text-ink-3">
            {hint}
          </p>
        )
      )}
    </div>
  );
}

/** Ties a control to the hint or error that `Captioned` shows for it. */
export const notes = (id: string, { hint, error }: Pick<Caption, 'hint' | 'error'>) => ({
  id,
  'aria-invalid': error ? true : undefined,
  'aria-describedby': error || hint ? `${id}-note` : undefined,
});

/** A text field with its label above and its hint or error below. */
export function TextField({ label, aside, hint, error, className = '', ...input }: Caption & ComponentProps<'input'>) {
  const id = useId();
  return (
    <Captioned id={id} label={label} aside={aside} hint={hint} error={error}>
      <input {...notes(id, { hint, error })} className={`${fieldClass} ${className}`} {...input} />
    </Captioned>
  );
}

export function TextArea({ label, aside, hint, error, className = '', ...area }: Caption & ComponentProps<'textarea'>) {
  const id = useId();
  return (
    <Captioned id={id} label={label} aside={aside} hint={hint} error={error}>
      <textarea {...notes(id, { hint, error })} className={`${fieldClass} h-auto! py-2! ${className}`} {...area} />
    </Captioned>
  );
}

type CheckboxProps = Omit<ComponentProps<typeof TickBox>, 'name' | 'indeterminate'> & { label: ReactNode };

/** A checkbox is for a choice that is saved with its form. Use `Switch` for one that applies at once. */
export const Checkbox = ({ label, ...box }: CheckboxProps) => (
  <label className="flex min-h-6 items-center gap-2.5 text-sm has-disabled:text-ink-3">
    <TickBox {...box} />
    {label}
  </label>
);

/** An error about the whole form, shown next to its buttons. */
export const FormError = ({ children }: { children: ReactNode }) =>
  children && (
    <p
      role="alert"
      className="flex gap-2 rounded-md bg-danger-soft px-3 py-2 text-sm text-danger [overflow-wrap:anywhere]"
    >
      <AlertCircleIcon size={16} className="mt-0.5 shrink-0" />
      <span className="min-w-0">{children}</span>
    </p>
  );
