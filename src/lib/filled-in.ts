import { isEqual } from './is-equal';

/** What a reading (of a contract, an invoice or a mail) has set in a form, and what stood there before. */
export type FilledIn<Form> = { values: Partial<Form>; before: Partial<Form> };

const keysOf = <Form extends object>(values: Partial<Form>) => Object.keys(values) as (keyof Form)[];
const isUntouched = <Form extends object>(form: Form, { values }: FilledIn<Form>, key: keyof Form) =>
  key in values && isEqual(form[key], values[key]);

/**
 * Sets the values of a reading in a form. With `earlier`, the reading adds to that one, and `takeOut` then puts back
 * what stood there before both.
 */
export function fillIn<Form extends object>(
  form: Form,
  values: Partial<Form>,
  earlier: FilledIn<Form> = { values: {}, before: {} },
): { form: Form; filledIn: FilledIn<Form> } {
  const before = { ...earlier.before };
  for (const key of keysOf(values)) if (!isUntouched(form, earlier, key)) before[key] = form[key];
  return { form: { ...form, ...values }, filledIn: { values: { ...earlier.values, ...values }, before } };
}

/** Takes a reading out of a form again. A value that the person has edited since stays. */
export function takeOut<Form extends object>(form: Form, filledIn: FilledIn<Form>): Form {
  const back = keysOf(filledIn.values).filter((key) => isUntouched(form, filledIn, key));
  return { ...form, ...Object.fromEntries(back.map((key) => [key, filledIn.before[key]])) };
}
