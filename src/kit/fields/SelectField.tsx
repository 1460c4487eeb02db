/*
 * Joins a caption, an optional aside and a hint to an `AppSelect` through one generated id, and
 * passes the remaining props to the select.
 */
import { type ComponentProps, type ReactNode, useId } from 'react';
import { AppSelect } from './AppSelect';
import { Captioned } from './Field';

type SelectFieldProps<Value extends string> = { label: string; aside?: ReactNode; hint?: string } & ComponentProps<
  typeof AppSelect<Value>
>;

/** A select with its label above. */
export function SelectField<Value extends string>({ label, aside, hint, ...select }: SelectFieldProps<Value>) {
  // Differs for each field, so two on a page stay apart.
  const id = useId();
  return (
    <Captioned id={id} label={label} aside={aside} hint={hint}>
      <AppSelect id={id} className="w-full" {...select} />
    </Captioned>
  );
}
