import { type ComponentProps, useId } from 'react';
import { AppSelect } from './AppSelect';
import { Captioned } from './Field';

type SelectFieldProps<Value extends string> = { label: string } & ComponentProps<typeof AppSelect<Value>>;

/** A select with its label above. */
export function SelectField<Value extends string>({ label, ...select }: SelectFieldProps<Value>) {
  const id = useId();
  return (
    <Captioned id={id} label={label}>
      <AppSelect id={id} className="w-full" {...select} />
    </Captioned>
  );
}
