// Two people at one record. A page that has been open for some minutes may show what a colleague has changed since. So a
// save lays only the person's own changes over the record (`saveOver`), and a press that can't be taken back first makes
// sure that the record is still what the person saw (`asShown`).
//
// `shown` is what the fields were filled with, or what stood there when the dialog opened. After a save or a stop it is
// the answer. It is never the page's list, which may have been read again since.

import { isPlain } from '../is-equal';
import { plain } from './holds';

const isEmpty = (value: unknown) => plain(value) === '' || (Array.isArray(value) && value.length === 0);

/** Whether two values read the same to a person: servers trim texts, and store nothing as null. */
export function looksSame(a: unknown, b: unknown): boolean {
  if (Object.is(plain(a), plain(b)) || (isEmpty(a) && isEmpty(b))) return true;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((one, index) => looksSame(one, b[index]));
  }
  return isPlain(a) && isPlain(b) && Object.keys({ ...a, ...b }).every((key) => looksSame(a[key], b[key]));
}

/** Tells the rows of a list apart, also when they stand elsewhere. Undefined for a row that was added just now. */
type KeyOf = (row: never) => unknown;
/**
 * A field without an entry here is one value, such as an address. "fields" is a record whose fields are values, and an
 * object holds the parts of the record in that field.
 */
export type Parts<Form> = { [Field in keyof Form]?: KeyOf | 'fields' | Parts<Form[Field]> };

type States<Value> = { shown: Value; typed: Value; stored: Value };
/** `clashes` is true when both sides have changed the same. The value is then the typed one. */
type Merged<Value> = { value: Value; clashes: boolean };

function mergeValue<Value>({ shown, typed, stored }: States<Value>): Merged<Value> {
  if (looksSame(typed, shown)) return { value: stored, clashes: false };
  return { value: typed, clashes: !looksSame(stored, shown) && !looksSame(stored, typed) };
}

/** Puts the keys that only `others` has behind the ones that they follow there. */
function weave(keys: unknown[], others: unknown[]) {
  const woven = [...keys];
  for (const [at, key] of others.entries()) {
    if (!woven.includes(key)) woven.splice(at === 0 ? 0 : woven.indexOf(others[at - 1]) + 1, 0, key);
  }
  return woven;
}

/** Tells rows with the same key apart by their order, so that none of them is lost. */
const distinctKeys = (keys: unknown[]) =>
  keys.map((key, at) => {
    const before = keys.slice(0, at).filter((other) => other === key).length;
    // Nobody can type "\0". With a blank in its place, a second "Visit" would get the key of a row named "Visit 1".
    return before ? `${key}\0${before}` : key;
  });

function mergeRows(states: States<unknown[]>, keyOf: KeyOf): Merged<unknown[]> {
  const byKey = (rows: unknown[]) => {
    const keys = distinctKeys(rows.map((row) => keyOf(row as never) ?? row));
    return new Map(keys.map((key, at) => [key, rows[at]]));
  };
  const [shown, typed, stored] = [byKey(states.shown), byKey(states.typed), byKey(states.stored)];
  const shared = (rows: Map<unknown, unknown>) => [...rows.keys()].filter((key) => shown.has(key) && typed.has(key));
  const isReordered = !looksSame(shared(typed), shared(shown));
  const [first, second] = isReordered ? [typed, stored] : [stored, typed];
  const merged = weave([...first.keys()], [...second.keys()]).map((key) =>
    mergeValue({ shown: shown.get(key), typed: typed.get(key), stored: stored.get(key) }),
  );
  return {
    value: merged.flatMap(({ value }) => (value === undefined ? [] : [value])),
    clashes: merged.some(({ clashes }) => clashes),
  };
}

function mergePart(states: States<unknown>, part: KeyOf | 'fields' | Parts<object> | undefined): Merged<unknown> {
  const { shown, typed, stored } = states;
  if (typeof part === 'function') {
    return mergeRows({ shown: listOf(shown), typed: listOf(typed), stored: listOf(stored) }, part as KeyOf);
  }
  if (part && isPlain(shown) && isPlain(typed) && isPlain(stored)) {
    return mergeEdits({ shown, typed, stored }, part === 'fields' ? {} : part);
  }
  return mergeValue(states);
}
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Lays what was typed since `shown` over the record as it is `stored` now. */
export function mergeEdits<Form extends object>(states: States<Form>, parts: Parts<Form> = {}): Merged<Form> {
  const fields = Object.keys({ ...states.stored, ...states.typed }) as (keyof Form)[];
  const merged = fields.map((field) => {
    const { shown, typed, stored } = states;
    return [
      field,
      mergePart({ shown: shown[field], typed: typed[field], stored: stored[field] }, parts[field]),
    ] as const;
  });
  return {
    value: Object.fromEntries(merged.map(([field, { value }]) => [field, value])) as Form,
    clashes: merged.some(([, { clashes }]) => clashes),
  };
}

type Save<Form, Answer> = {
  shown: Form;
  typed: Form;
  parts?: Parts<Form>;
  /** Reads the record in the form's fields. */
  read: () => Promise<Form>;
  /** Stores the merged fields. `stored` is how the server has them now. */
  send: (merged: Form, stored: Form) => Promise<Answer>;
  /** Called when the save stops: the form goes on with `merged` in its fields, and `stored` as what was shown. */
  show: (merged: Form, stored: Form) => void;
  /** The record inside a sentence, such as "this template". */
  what: string;
};

/** The part of a save that only the form knows. */
export type FormEdit<Form> = Pick<Save<Form, unknown>, 'shown' | 'typed' | 'show'>;

/** Saves what the person has changed. If a colleague has changed the same, it stops once: the next press replaces it. */
export async function saveOver<Form extends object, Answer>(save: Save<Form, Answer>): Promise<Answer> {
  const { shown, typed, parts, read, send, show, what } = save;
  const stored = await read();
  const { value, clashes } = mergeEdits({ shown, typed, stored }, parts);
  if (!clashes) return send(value, stored);
  show(value, stored);
  throw new Error(`A colleague has changed ${what} too. Your entries are kept: save again to replace theirs.`);
}

type Press<Row> = {
  shown: Row;
  /** Gives null for a record that is gone: an earlier press may have deleted it, although its answer was lost. */
  read: () => Promise<Row | null>;
  /** What the person agrees to: the amount, recipient, text or version. */
  sees: (row: Row) => unknown;
  /** Puts the changed record on the screen. The next press goes by it. */
  show: (now: Row) => void;
  what: string;
};

/** `what` is the record at the start of a sentence, such as "This invoice". */
export const changedSinceOpened = (what: string) =>
  new Error(`${what} has changed since you opened it. Look at it again.`);

/** Reads a record before something is done with it that can't be taken back. Stops once if it is not what was shown. */
export async function asShown<Row>({ shown, read, sees, show, what }: Press<Row>): Promise<Row> {
  const now = await read();
  if (now === null) return shown;
  if (looksSame(sees(now), sees(shown))) return now;
  show(now);
  throw changedSinceOpened(what);
}
