import type { Context } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type { Directory, Organization, Person } from '../data/people.ts';
import type { RealtimeService } from '../realtime.ts';
import type { Messages } from '../sign-in/messages.ts';
import type { Account, SignInService } from '../sign-in/sign-in.ts';

/** What every route of the API finds in its context. */
export type Env = {
  Variables: {
    people: Directory;
    signIn: SignInService;
    account: Account;
    messages: Messages;
    realtime: RealtimeService;
    person: Person;
    /** Missing for a person without an organization; only an organization's routes can rely on it. */
    organization: Organization;
  };
};

const answer = (status: ContentfulStatusCode, body: object) =>
  new HTTPException(status, { res: Response.json(body, { status }) });

/** Ends the request with an error in the API's format. */
export function refuse(status: ContentfulStatusCode, detail: string, code?: string): never {
  throw answer(status, { detail, code });
}

/** Ends the request with a 422 validation error for one field. */
export function invalid(field: string, msg: string): never {
  throw answer(422, { detail: [{ type: 'value_error', loc: ['body', field], msg }] });
}

/** A server may send null for an empty list, so the client must be ready for that. */
export const orNull = <Row>(rows: Row[] | null | undefined) => (rows?.length ? rows : null);

type Kinds = { string: string; number: number; boolean: boolean };
type Shape = Record<string, keyof Kinds>;
type Fields<S extends Shape> = { [Name in keyof S]: Kinds[S[Name]] };

export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

export async function readBody(c: Context): Promise<Record<string, unknown>> {
  const body: unknown = await c.req.json().catch(() => null);
  return isObject(body) ? body : invalid('body', 'Input should be a valid dictionary');
}

/** Reads the fields of a JSON body. A missing required field or a wrong type ends the request. */
export async function read<S extends Shape, O extends Shape = Record<never, never>>(
  c: Context,
  required: S,
  optional?: O,
): Promise<Fields<S> & Partial<Fields<O>>> {
  const body = await readBody(c);
  const result: Record<string, unknown> = {};
  for (const [name, kind] of Object.entries<keyof Kinds>({ ...required, ...optional })) {
    const value = body[name] ?? undefined;
    if (value === undefined && name in required) invalid(name, 'Field required');
    if (value !== undefined && typeof value !== kind) invalid(name, `Input should be a valid ${kind}`);
    if (value !== undefined) result[name] = value;
  }
  return result as Fields<S> & Partial<Fields<O>>;
}
