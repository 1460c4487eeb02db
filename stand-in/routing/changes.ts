import type { Context } from 'hono';
import { invalid, readBody } from './answers.ts';

/** The type of a field. Strings, dates, objects and ids can be cleared with null. */
type Kind = 'string' | 'date' | 'number' | 'boolean' | 'list' | 'object' | 'id';
export type Fields<Row> = { [Field in keyof Row]?: Kind };

const FITS: Record<Kind, (value: unknown) => boolean> = {
  string: (value) => value === null || typeof value === 'string',
  date: (value) => value === null || /^\d{4}-\d\d-\d\d$/.test(String(value)),
  number: (value) => typeof value === 'number',
  boolean: (value) => typeof value === 'boolean',
  list: Array.isArray,
  object: (value) => typeof value === 'object' && !Array.isArray(value),
  id: (value) => value === null || typeof value === 'number',
};

/** Reads the known fields of a body that updates a record. Omitted fields are not returned. */
export async function readChanges<Row>(c: Context, fields: Fields<Row>): Promise<Partial<Row>> {
  const changes = Object.entries(await readBody(c)).filter(([field]) => field in fields);
  for (const [field, value] of changes) {
    const kind = fields[field as keyof Row];
    if (kind && !FITS[kind](value)) invalid(field, `Input should be a valid ${kind}`);
    if (field === 'name' && !`${value ?? ''}`.trim()) invalid(field, 'Value error, a name is needed');
  }
  return Object.fromEntries(changes) as Partial<Row>;
}
