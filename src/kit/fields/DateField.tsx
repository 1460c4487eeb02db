import { useId } from 'react';
import { DateInput, type DateInputProps } from './DateInput';
import { type Caption, Captioned, fieldClass, notes } from './Field';

/** A date field with its label above and its hint or error below. */
export function DateField({ label, aside, hint, error, className = '', ...input }: Caption & DateInputProps) {
  const id = useId();
  return (
    <Captioned id={id} label={label} aside={aside} hint={hint} error={error}>
      <DateInput {...notes(id, { hint, error })} className={`${fieldClass} ${className}`} {...input} />
    </Captioned>
  );
}
