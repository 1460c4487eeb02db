import { type ComponentProps, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { refuseMistypedYear } from '../../lib/requests/api';

/**
 * Browsers take "26" for the year 26. So a year of two digits becomes the one that is nearest to today. Call it only
 * once the typing is over: on its way to 2026, the year passes through 2, 20 and 202.
 */
export function withWholeYear(date: string, today = new Date()) {
  const digits = /^00(\d\d)-/.exec(date)?.[1];
  if (digits === undefined) return date;
  const year = Number(digits);
  const century = Math.round((today.getFullYear() - year) / 100) * 100;
  return `${century + year}${date.slice(4)}`;
}

export type DateInputProps = Omit<ComponentProps<'input'>, 'type' | 'value' | 'onChange' | 'ref'> & {
  /** YYYY-MM-DD, with `withTime` followed by THH:MM. Empty while the date is incomplete. */
  value: string;
  onChange: (value: string) => void;
  withTime?: boolean;
};

/**
 * Every date that a person types, without a label or a look. A form's field is a `DateField`. It keeps a half-typed date
 * while it has the focus, so `value` may stay at the date from before the typing.
 */
export function DateInput({ value, onChange, withTime, onBlur, onKeyDown, ...input }: DateInputProps) {
  const field = useRef<HTMLInputElement>(null);
  const [typed, setTyped] = useState<string | null>(null);
  /** The form's date from before the typing, which begins anew once the field has no date. */
  const before = useRef(value);
  /** Whether the last key was a digit. */
  const isTyping = useRef(false);
  function finish(text: string) {
    const date = withWholeYear(text);
    refuseMistypedYear(date);
    if (date !== text) onChange(date);
    setTyped(null);
  }
  const finishTyped = useEffectEvent(() => typed && finish(typed));
  // Escape closes the menu around a field without leaving the field first.
  useEffect(() => () => void finishTyped(), []);
  const shown = typed ?? value;
  // React would write a `value` into the markup at each key, at which Firefox empties the other parts of the date.
  useLayoutEffect(() => {
    if (field.current && field.current.value !== shown) field.current.value = shown;
  });
  return (
    <input
      {...input}
      ref={field}
      type={withTime ? 'datetime-local' : 'date'}
      onChange={({ target }) => {
        if (!typed) before.current = value;
        // Typing 11 over the month of 12/31 gives 01/31 on the way. A form that refuses the empty date would keep that.
        if (!target.value && value !== before.current) onChange(before.current);
        setTyped(target.value);
        onChange(target.value);
      }}
      onBlur={(event) => {
        finish(event.target.value);
        onBlur?.(event);
      }}
      onKeyDown={(event) => {
        // Enter may save the form while the field has the focus. Behind a Tab, it may open the calendar instead.
        if (event.key === 'Enter') {
          if (isTyping.current) leaveAndReturn(event.currentTarget);
          else finish(event.currentTarget.value);
        }
        isTyping.current = /^\d$/.test(event.key);
        onKeyDown?.(event);
      }}
    />
  );
}

/** Firefox gives a year of two digits only once the field is left. */
function leaveAndReturn(field: HTMLInputElement) {
  // Whoever notes the date on entering the field must find the new one.
  flushSync(() => field.blur());
  field.focus();
}
