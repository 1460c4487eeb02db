// The rule for writes. A write that got no answer, or a status of 500 or more, may have arrived all the same. So
// `writeOnce` then reads what the server holds, and reports a success only if it finds the person's own write there:
//
// - A write that sets a state is done when the state is as wanted, whoever set it.
// - A write that adds a record is recognised by an id that only this write has. Without one, the record must agree in
//   all that it shows of the write, and be found right after the failure or at a later press in the same form. If a
//   read has shown it missing before that press, the record must also name this person as its author.
// - A record that is only similar may be somebody else's. The person is told once, as `MAYBE_SAVED`, and the next press
//   sends.
//
// If nothing is found, the call fails with the write's own error, and the next call reads again before it sends: also
// when it sends something else, which may be a correction. A call that equals one still under way joins it, if both come
// from the same form. The table in writes.test.ts tells all this as short stories.

import { withStop } from '../formats/full-stop';
import { withinTime } from '../wait';
import { apiGetQuietly, type TokenGetter } from './api';
import { ApiError, isUnanswered, textByStatus } from './api-error';
import { getCurrentOrganizationId } from './current-organization';
import { agrees } from './holds';
import { type Series, seriesNow } from './presses';
import { needsMfaGate } from './two-step';

export const MAYBE_SAVED = 'Your last attempt may have been saved. Check that before you try again.';
export const SAVED_EARLIER = 'Your earlier attempt was saved after all. Check it before you save this one too.';

/** How long a creation waits for the records that are there before it, in milliseconds. */
const BASELINE_LIMIT = 5_000;
/** The second click of a double click comes within this time of the first, in milliseconds. */
const DOUBLE_CLICK = 500;

/**
 * What a read says about a write. An answer with `by` was recognised by its content, or by its author too; one without
 * has an id or a state that settles it. "similar": such a record is there, but it may be somebody else's.
 */
export type Finding<Answer> = { answer: Answer; by?: 'content' | 'author' } | 'missing' | 'similar';
/** `reason` is what the server said when the write failed, if it said anything. */
export type Check<Answer> = (reason?: string) => Promise<Finding<Answer>>;

type Write<Answer> = {
  /** Writes with the same `place` and `body` are the same write. */
  place: string;
  body: unknown;
  /** Whether each body adds a record. Without `adds`, a later body replaces an earlier one. */
  adds: boolean;
  /** The same object for all records that one press adds. One whose answer was lost then does not hold up the others. */
  batch?: object;
  /** Runs just before `send`, and gives the read that would show the write. */
  prepare: () => Check<Answer> | Promise<Check<Answer>>;
  send: () => Promise<Answer>;
};

type Origin = { series: Series; batch: object | undefined };

/** A failed write that may have arrived. It is kept until the same write is pressed again. */
type Doubt = {
  check: Check<unknown>;
  reason?: string;
  origin: Origin;
  /** Whether a read has shown the write missing. */
  wasMissing: boolean;
  /** Whether another write to this place has been held up for it. */
  isTold: boolean;
};
/** The writes to one place, by their body. A warning is kept with the time at which the person was told. */
type Place = {
  underWay: Map<string, { answer: Promise<unknown>; origin: Origin }>;
  doubts: Map<string, Doubt>;
  warnings: Map<string, { failure: ApiError; at: number }>;
};

// A token getter stands for one person's sign-in, so the next person inherits nothing.
const placesByPerson = new WeakMap<object, Map<string, Place>>();
const VISITOR = {};

function placeOf(name: string, getToken: TokenGetter | null): Place {
  const places = placesByPerson.get(getToken ?? VISITOR) ?? new Map<string, Place>();
  placesByPerson.set(getToken ?? VISITOR, places);
  const key = `${getCurrentOrganizationId()} ${name}`;
  const place = places.get(key) ?? { underWay: new Map(), doubts: new Map(), warnings: new Map() };
  places.set(key, place);
  return place;
}

export const hasStatus = (failure: unknown, ...statuses: number[]): failure is ApiError =>
  failure instanceof ApiError && statuses.includes(failure.status);
/** A `SyntaxError` comes from a success whose body could not be read. */
export const mayHaveArrived = (failure: unknown) => failure instanceof SyntaxError || isUnanswered(failure);

/** What the server itself said about the failure, as a sentence, if it said anything. */
const reasonGiven = (failure: unknown) =>
  failure instanceof ApiError && failure.status >= 500 && failure.message !== textByStatus(failure.status)
    ? withStop(failure.message)
    : undefined;

/** `isReachable` is false when the read after the write has failed too. */
type Watcher = (isReachable: boolean) => void;
const watchers = new Set<Watcher>();
function announceUnseenWrite(isReachable: boolean) {
  for (const watcher of watchers) watcher(isReachable);
}
/** Tells when the server may hold a write whose caller got an error: what the screens show may then be out of date. */
export function watchUnseenWrites(watcher: Watcher): () => void {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

/** Stops a press once. The next one sends, unless it is the second click of a double click. */
function warn({ warnings }: Place, body: string, text: string): never {
  const failure = new ApiError(409, text, 'earlier_attempt');
  warnings.set(body, { failure, at: Date.now() });
  announceUnseenWrite(true);
  throw failure;
}

/** A read that the server refuses will never show the write: waiting for it would block the write for good. */
async function find(doubt: Doubt): Promise<Finding<unknown>> {
  const finding = await doubt.check(doubt.reason).catch((failure) => {
    if (hasStatus(failure, 403, 404) && !needsMfaGate(failure.code)) return 'missing' as const;
    throw failure;
  });
  if (finding === 'missing') doubt.wasMissing = true;
  return finding;
}

/** Looks for a write at a later press. Gives its answer if it is the person's own. */
async function findLater(doubt: Doubt, origin: Origin) {
  const { wasMissing } = doubt;
  const finding = await find(doubt);
  if (typeof finding === 'string' || !finding.by) return finding;
  const isSameForm = origin.series !== undefined && origin.series === doubt.origin.series;
  return isSameForm && (finding.by === 'author' || !wasMissing) ? finding : 'similar';
}

/** Reads what became of the earlier attempts at a place. Gives the answer if this very write has arrived. */
async function settleDoubts(place: Place, body: string, origin: Origin) {
  const own = place.doubts.get(body);
  if (own) {
    const finding = await findLater(own, origin);
    place.doubts.delete(body);
    if (finding === 'similar') warn(place, body, MAYBE_SAVED);
    if (finding !== 'missing') return finding;
  }
  for (const doubt of place.doubts.values()) {
    const isSameBatch = origin.batch !== undefined && origin.batch === doubt.origin.batch;
    if (doubt.isTold || isSameBatch) continue;
    const finding = await findLater(doubt, origin);
    doubt.isTold = true;
    // Only the person knows whether an edited text corrects the saved record or is meant as a second one.
    if (finding !== 'missing') warn(place, body, finding === 'similar' ? MAYBE_SAVED : SAVED_EARLIER);
  }
  return 'missing';
}

async function attempt<Answer>({ prepare, send }: Write<Answer>, place: Place, body: string, origin: Origin) {
  const warning = place.warnings.get(body);
  if (warning && Date.now() - warning.at < DOUBLE_CLICK) throw warning.failure;
  place.warnings.delete(body);
  if (place.underWay.has(body) && !warning) warn(place, body, MAYBE_SAVED);
  const earlier = await settleDoubts(place, body, origin);
  if (earlier !== 'missing') return earlier.answer;

  const doubt: Doubt = { check: await prepare(), origin, wasMissing: false, isTold: false };
  try {
    return await send();
  } catch (failure) {
    if (!mayHaveArrived(failure)) throw failure;
    doubt.reason = reasonGiven(failure);
    const finding = await find(doubt).catch(() => 'unread' as const);
    if (typeof finding === 'object') return finding.answer;
    if (finding === 'similar') warn(place, body, [doubt.reason, MAYBE_SAVED].filter(Boolean).join(' '));
    place.doubts.set(body, doubt);
    if (finding === 'unread') announceUnseenWrite(false);
    throw failure;
  }
}

/** Forgets what is known of a place, except the write with this body. */
function forgetOthers({ underWay, doubts }: Place, body: string) {
  for (const other of underWay.keys()) if (other !== body) underWay.delete(other);
  for (const other of doubts.keys()) if (other !== body) doubts.delete(other);
}

/** Guards a write of several steps, such as an upload, against repeats. `getToken` is null on a page without sign-in. */
export function writeOnce<Answer>(write: Write<Answer>, getToken: TokenGetter | null): Promise<Answer> {
  const place = placeOf(write.place, getToken);
  const body = JSON.stringify(write.body) ?? '';
  // A change replaces earlier ones: after off, on, off, the second "off" is sent even if the first is still under way.
  if (!write.adds) forgetOthers(place, body);
  const origin = { series: seriesNow(), batch: write.batch };
  const running = place.underWay.get(body);
  const isRepeat = running && (!write.adds || running.origin.series === origin.series);
  if (isRepeat) return running.answer as Promise<Answer>;

  const answer = attempt(write, place, body, origin).finally(() => {
    // A later write may have taken this place.
    if (place.underWay.get(body)?.answer === answer) place.underWay.delete(body);
  });
  place.underWay.set(body, { answer, origin });
  return answer as Promise<Answer>;
}

/** The ways in which a record can name the signed-in person: by id, e-mail address or name. */
const namesByPerson = new WeakMap<TokenGetter, Promise<unknown[]>>();
function namesOf(getToken: TokenGetter) {
  const known = namesByPerson.get(getToken);
  if (known) return known;
  type Me = { user: { id: number; email: string; display_name: string } };
  const names = apiGetQuietly<Me>('/me', getToken).then(({ user }) => [user.id, user.email, user.display_name]);
  namesByPerson.set(getToken, names);
  names.catch(() => namesByPerson.delete(getToken));
  return names;
}

export type Creation<Row> = {
  /** The list in which the new record would stand. */
  read: (reason?: string) => Promise<Row[]>;
  /** A loose comparison: no write is sent over a new record like it without a warning. */
  isLike: (row: Row) => boolean;
  /** What a record shows of the write, under the record's own names. */
  shows: { [Field in keyof Row]?: unknown };
  /** The id, e-mail address or name of a record's author. */
  authorOf?: (row: Row) => unknown;
  /** The same object for all records that one press adds. See `Write`. */
  batch?: object;
  send: () => Promise<Row>;
};

/** The ids of a list, or nothing when it fails or is slow: the write is sent all the same. */
async function idsOf(read: () => Promise<{ id?: unknown }[]>) {
  const ids = read().then((rows) => new Set(rows.map(({ id }) => id)));
  return withinTime(
    BASELINE_LIMIT,
    ids.catch(() => undefined),
    undefined,
  );
}

/**
 * A write that adds a row each time it arrives: a record, a payment, an entry of a history. The list is read before the
 * write too, so that an older, equal row is not taken for the new one.
 */
export function addOnce<Row extends { id?: unknown }>(
  place: string,
  body: unknown,
  getToken: TokenGetter | null,
  { read, isLike, shows, authorOf = () => undefined, batch, send }: Creation<Row>,
): Promise<Row> {
  async function prepare(): Promise<Check<Row>> {
    const before = await idsOf(read);
    return async (reason) => {
      const alike = (await read(reason)).filter((row) => !before?.has(row.id) && isLike(row));
      if (alike.length === 0) return 'missing';
      const equal = before ? alike.filter((row) => agrees(row, shows)) : [];
      const names = getToken && equal.some(authorOf) ? await namesOf(getToken) : [];
      const own = equal.find((row) => names.includes(authorOf(row)));
      if (own) return { answer: own, by: 'author' };
      const unsigned = equal.find((row) => !authorOf(row));
      return unsigned ? { answer: unsigned, by: 'content' } : 'similar';
    };
  }
  return writeOnce({ place, body, adds: true, batch, prepare, send }, getToken);
}
