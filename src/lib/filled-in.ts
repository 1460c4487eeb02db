import { isEqual, isPlain } from './is-equal';
import { isSameParty } from './parties';

/** What a reading (of a contract, an invoice or a mail) has set in a form, and what stood there before. */
export type FilledIn<Form> = { values: Partial<Form>; before: Partial<Form> };

const keysOf = <Form extends object>(values: Partial<Form>) => Object.keys(values) as (keyof Form)[];

const isTexts = (value: unknown) =>
  isPlain(value) && Object.values(value).every((one) => one === undefined || typeof one === 'string');

/**
 * Takes a reading out of a form again. A value that the person has edited since stays, but an address or a contact goes
 * as a whole: what was corrected in it belongs to that party too.
 */
export function takeOut<Form extends object>(form: Form, { values, before }: FilledIn<Form>): Form {
  const isRead = (key: keyof Form) => isTexts(values[key]) || isEqual(form[key], values[key]);
  const back = keysOf(values).map((key) => [key, isRead(key) ? before[key] : form[key]]);
  return { ...form, ...Object.fromEntries(back) };
}

/**
 * Sets the values of a reading in a form. With `earlier`, the reading adds to that one, and `takeOut` then puts back
 * what stood there before both: `typed`, which is all that the person has entered.
 */
export function fillIn<Form extends object>(
  form: Form,
  values: Partial<Form>,
  earlier: FilledIn<Form> = { values: {}, before: {} },
  typed = takeOut(form, earlier),
): { form: Form; filledIn: FilledIn<Form> } {
  const before = { ...earlier.before };
  for (const key of keysOf(values)) before[key] = typed[key];
  return { form: { ...form, ...values }, filledIn: { values: { ...earlier.values, ...values }, before } };
}

/** Whether a reading names another party than the earlier one did. A reading that names nobody adds to the earlier one. */
export const namesAnother = (earlier: string | null | undefined, name: string | null | undefined) =>
  Boolean(earlier?.trim() && name?.trim()) && !isSameParty(earlier ?? '', name ?? '');
