import { clampToRange, type PageBox } from '../files/preview/page-geometry.ts';

/** The kinds of field, in the order of the palettes. */
export const SIGNATURE_FIELDS = [
  { id: 'signature', label: 'Signature' },
  { id: 'initial', label: 'Initial' },
  { id: 'date', label: 'Date' },
  { id: 'name', label: 'Name' },
  { id: 'email', label: 'Email' },
  { id: 'company', label: 'Company' },
  { id: 'title', label: 'Title' },
  { id: 'text', label: 'Text' },
  { id: 'checkbox', label: 'Checkbox' },
] as const;
export type FieldType = (typeof SIGNATURE_FIELDS)[number]['id'];

/** The entry of `SIGNATURE_FIELDS` for a type that comes from the server or from a drop. */
export const findFieldType = (type: string) => SIGNATURE_FIELDS.find(({ id }) => id === type);

export const fieldRequiredByDefault = (type: string) => type === 'signature' || type === 'date';

export const isRequired = ({ required, field_type }: { required?: boolean | null; field_type: string }) =>
  required ?? fieldRequiredByDefault(field_type);

const SIZES: Partial<Record<FieldType, { width: number; height: number }>> = {
  checkbox: { width: 2.2, height: 2.2 },
  signature: { width: 26, height: 3.4 },
  initial: { width: 10, height: 3.4 },
  date: { width: 14, height: 3.2 },
};

/** The size of a new field, in percent of the page. */
export const defaultFieldSize = (type: FieldType) => SIZES[type] ?? { width: 28, height: 3.2 };

/** The field in the nearest usable size with which it stays on its page. */
export const resized = <Field extends PageBox>(field: Field, width: number, height: number): Field => ({
  ...field,
  width: clampToRange(width, 1.2, Math.min(80, 100 - field.x)),
  height: clampToRange(height, 1.2, Math.min(40, 100 - field.y)),
});

/** The indexes of a document's pages. */
export const pagesOf = ({ page_count }: { page_count: number }) =>
  Array.from({ length: page_count }, (_, page) => page);
