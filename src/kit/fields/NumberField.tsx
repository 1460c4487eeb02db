import { type ComponentProps, type ReactNode, useId, useState } from 'react';
import { type NumberKind, readTypedNumber } from '../../lib/formats/typed-number';
import { Captioned, fieldClass } from './Field';

type NumberFieldProps = Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'prefix' | 'type'> & {
  value: number | null | undefined;
  /** Gets undefined for an empty field, and NaN for an unreadable text. `unreadableNumber` then refuses the save. */
  onChange: (value: number | undefined) => void;
  /** A field without a visible `label` needs an `aria-label`. */
  label?: string;
  /** Content shown at the right end of the label's line. */
  aside?: ReactNode;
  /** A short sign inside the field, such as "$" before the number or "%" after it. */
  prefix?: string;
  suffix?: string;
  /** By default, a field with "$" takes money and one with "%" a percent. */
  kind?: NumberKind;
  /** A currency's sign that may be typed with the number. "$" always may. */
  sign?: string;
  /** A smaller number is unreadable when it is typed. One that is already there stays. */
  min?: number;
  /** The number of decimals to show while nothing is being typed. */
  decimals?: number;
  /** Classes for the box around the input, such as its width. */
  className?: string;
};

const SIGN = 'pointer-events-none absolute inset-y-0 flex items-center text-ink-3 text-sm';

function kindBySign(prefix: string | undefined, suffix: string | undefined): NumberKind {
  if (suffix === '%') return 'percent';
  return prefix?.endsWith('$') ? 'money' : 'number';
}

/** Takes a sign off either end of a text. */
function withoutSign(text: string, sign: string) {
  const bare = text.trim();
  if (bare.startsWith(sign)) return bare.slice(sign.length);
  return bare.endsWith(sign) ? bare.slice(0, -sign.length) : bare;
}

/** A field for an amount, a percent or a count. It keeps the typed text while it has the focus, so "33." keeps its dot. */
export function NumberField({
  value,
  onChange,
  onFocus,
  onBlur,
  onKeyDown,
  label,
  aside,
  prefix,
  suffix,
  kind = kindBySign(prefix, suffix),
  sign = '',
  min = Number.NEGATIVE_INFINITY,
  decimals,
  className = '',
  ...input
}: NumberFieldProps) {
  const id = useId();
  const [typed, setTyped] = useState<{ text: string; isEditing: boolean } | null>(null);
  const isUnreadable = Number.isNaN(value);
  const lacksCentDigit = kind === 'money' && /\.\d$/.test(String(value));
  const places = decimals ?? (lacksCentDigit ? 2 : undefined);
  const shown = places === undefined ? value : value?.toFixed(places);
  // A text that is not a number stays after the focus has left, so that the person can correct it.
  const showsTyped = typed?.isEditing || isUnreadable;
  const text = showsTyped ? typed?.text : shown;
  const prefixRoom = prefix && (prefix.length > 1 ? 'pl-12!' : 'pl-6.5!');
  const endTyping = () => setTyped(typed && { ...typed, isEditing: false });
  const field = (
    <div className={`relative ${className}`}>
      {prefix && <span className={`${SIGN} left-3`}>{prefix}</span>}
      <input
        id={id}
        inputMode="decimal"
        autoComplete="off"
        aria-invalid={(isUnreadable && !typed?.isEditing) || undefined}
        {...input}
        value={text ?? ''}
        onChange={({ target }) => {
          setTyped({ text: target.value, isEditing: true });
          const number = readTypedNumber(withoutSign(target.value, sign), kind);
          onChange(number !== undefined && number < min ? Number.NaN : number);
        }}
        onFocus={(event) => {
          // A tap would type into the "0.00" of an amount that is not known yet.
          if (value === 0) event.target.select();
          onFocus?.(event);
        }}
        onBlur={(event) => {
          endTyping();
          onBlur?.(event);
        }}
        onKeyDown={(event) => {
          // Enter may save the form while the field has the focus.
          if (event.key === 'Enter') endTyping();
          onKeyDown?.(event);
        }}
        className={`${fieldClass} figures ${prefixRoom ?? ''} ${suffix ? 'pr-7!' : ''}`}
      />
      {suffix && <span className={`${SIGN} right-3`}>{suffix}</span>}
    </div>
  );
  return label ? (
    <Captioned id={input.id ?? id} label={label} aside={aside}>
      {field}
    </Captioned>
  ) : (
    field
  );
}
