/*
 * Reads a JSON body as a partial change to a record. Fields that the caller's table does not name
 * are dropped, and a value other than null must have the kind that the table gives.
 */
import type { Context } from 'hono';
import { invalid } from './answers.ts';

type Kind = 'string' | 'number' | 'boolean' | 'list' | 'object';

const FITS: Record<Kind, (value: unknown) => boolean> = {
  string: (value) => typeof value === 'string',
  number: (value) => typeof value === 'number',
  boolean: (value) => typeof value === 'boolean',
  list: Array.isArray,
  // `typeof null` is 'object' too, but `readChanges` lets null through before it asks here.
  object: (value) => typeof value === 'object' && !Array.isArray(value),
};

export type Fields<Row> = { [Field in keyof Row]?: Kind };

/** The known fields of a body that changes a record. Fields that it leaves out stay, and null empties one. */
export async function readChanges<Row>(c: Context, fields: Fields<Row>): Promise<Partial<Row>> {
  // A body that does not parse becomes null, so it gets the same answer as one that is no object.
  const body: unknown = await c.req.json().catch(() => null);
  if (typeof body !== 'object' || body === null) return invalid('body', 'Input should be a valid dictionary');
  const changes = Object.entries(body).filter(([field]) => field in fields);
  for (const [field, value] of changes) {
    const kind = fields[field as keyof Row];
    if (value !== null && kind && !FITS[kind](value)) invalid(field, `Input should be a valid ${kind}`);
  }
  return Object.fromEntries(changes) as Partial<Row>;
}
