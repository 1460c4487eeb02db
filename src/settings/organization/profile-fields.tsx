/*
 * Draws an organization's logo and the address part of its form. Nothing is stored here: each
 * input takes its value and change handler from the `input` function that the caller passes, so an
 * edit goes straight to the caller's profile.
 */
import { fieldClass } from '../../kit/fields/Field';
import type { inputsOf, TypedField } from './organization-fields';

/**
 * An empty `url` gives a dashed box of the same size as the picture, so the layout keeps its
 * shape.
 */
export const LogoPicture = ({ url, without }: { url: string; without: string }) =>
  url ? (
    <img src={url} alt="Organization logo" className="size-24 rounded-lg border border-line bg-white object-contain" />
  ) : (
    <p className="flex size-24 items-center justify-center rounded-lg border border-edge border-dashed text-ink-3 text-xs">
      {without}
    </p>
  );

type AddressInputsProps = {
  legend: string;
  /** The placeholders, which also name the inputs. */
  names: { street: string; suite: string; postalCode: string };
  input: ReturnType<typeof inputsOf>;
};

export function AddressInputs({ legend, names, input }: AddressInputsProps) {
  // A placeholder disappears once something is typed, so the same text is also set as the
  // accessible name.
  const line = (field: TypedField, name: string, width = '') => (
    <input aria-label={name} placeholder={name} className={`${fieldClass} ${width}`} {...input(field)} />
  );
  return (
    <fieldset className="col-span-full min-w-0">
      <legend className="mb-1.5 font-medium text-ink text-xs">{legend}</legend>
      <div className="grid grid-cols-2 gap-2 sm:grid-cols-4">
        {line('addressLine1', names.street, 'col-span-full')}
        {line('addressLine2', names.suite, 'col-span-full')}
        {line('city', 'City')}
        {line('state', 'State')}
        {line('postalCode', names.postalCode)}
        {line('country', 'Country')}
      </div>
    </fieldset>
  );
}
