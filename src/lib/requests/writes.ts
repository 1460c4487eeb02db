// A write that got no answer, or a status of 500 or more, may have arrived all the same. Every write that a read can
// show goes through `apiCreate`, `apiChange` or `apiRemove`, inside its `*-api.ts` function:
//
// - After such a failure the read is made. If it shows the write, the call succeeds with what was read.
// - Otherwise the call fails with the write's own error, and the next call reads again before it sends.
// - A call that equals one still under way joins it.
//
// A write that no read can show (a mail, the reading of a document) uses plain `apiPost` and just shows its error.

import { withinTime } from '../wait';
import { apiDelete, apiGet, apiPatch, apiPost, apiPut, type TokenGetter } from './api';
import { ApiError } from './api-error';
import { getCurrentOrganizationId } from './current-organization';
import { needsMfaGate } from './two-step';

export const MAYBE_SAVED = 'Your earlier attempt may have been saved. Check that before you try again.';
export const SAVED_EARLIER = 'Your earlier attempt was saved after all. Check it before you save this one too.';

/** How long a creation waits for the records that are there before it, in milliseconds. */
const BASELINE_LIMIT = 5_000;

/** What a read says about a write. "unclear": an equal record is there, but it may be an older one. */
type Finding<Answer> = { answer: Answer } | 'missing' | 'unclear';
type Check<Answer> = () => Promise<Finding<Answer>>;

type Write<Answer> = {
  /** Writes with the same `place` and `body` are the same write. */
  place: string;
  body: unknown;
  /** Whether each body adds a record. Without `adds`, a later body replaces an earlier one. */
  adds: boolean;
  /** Runs just before `send`, and gives the read that would show the write. */
  prepare: () => Check<Answer> | Promise<Check<Answer>>;
  send: () => Promise<Answer>;
};

/** A failed write that may have arrived. `isUnread` is true until a read has shown that the write is missing. */
type Doubt = { check: Check<unknown>; isUnread: boolean };
/** The writes to one place, by their body. */
type Place = { underWay: Map<string, Promise<unknown>>; doubts: Map<string, Doubt> };

// A token getter stands for one person's sign-in, so the next person inherits nothing.
const placesByPerson = new WeakMap<object, Map<string, Place>>();
const VISITOR = {};

function placeOf(name: string, getToken: TokenGetter | null): Place {
  const places = placesByPerson.get(getToken ?? VISITOR) ?? new Map<string, Place>();
  placesByPerson.set(getToken ?? VISITOR, places);
  const key = `${getCurrentOrganizationId()} ${name}`;
  const place = places.get(key) ?? { underWay: new Map(), doubts: new Map() };
  places.set(key, place);
  return place;
}

const hasStatus = (failure: unknown, ...statuses: number[]): failure is ApiError =>
  failure instanceof ApiError && statuses.includes(failure.status);
/** A `SyntaxError` comes from a success whose body could not be read. */
export const mayHaveArrived = (failure: unknown) =>
  failure instanceof SyntaxError || (failure instanceof ApiError && (failure.status === 0 || failure.status >= 500));

const watchers = new Set<() => void>();
function announceUnseenWrite() {
  for (const watcher of watchers) watcher();
}
/** Tells when the server may hold a write whose caller got an error: what the screens show may then be out of date. */
export function watchUnseenWrites(watcher: () => void): () => void {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

/** A read that the server refuses will never show the write: waiting for it would block the write for good. */
async function find(doubt: Doubt): Promise<Finding<unknown>> {
  const finding = await doubt.check().catch((failure) => {
    if (hasStatus(failure, 403, 404) && !needsMfaGate(failure.code)) return 'missing' as const;
    throw failure;
  });
  doubt.isUnread = finding !== 'missing';
  return finding;
}

/** Reads what became of the earlier attempts at a place. Gives the answer if one with this very body has arrived. */
async function settleDoubts({ doubts }: Place, body: string) {
  const own = doubts.get(body);
  for (const [earlierBody, doubt] of own ? [[body, own] as const] : [...doubts]) {
    // A write that was missing is looked for once more, because a slow server may have finished it since.
    const finding = await find(doubt).catch((failure) => {
      if (doubt.isUnread) throw failure;
      return 'missing' as const;
    });
    doubts.delete(earlierBody);
    if (finding === 'missing') continue;
    if (own && finding !== 'unclear') return finding;
    // Only the person knows whether an edited text corrects the saved record or is meant as a second one.
    announceUnseenWrite();
    throw new ApiError(409, finding === 'unclear' ? MAYBE_SAVED : SAVED_EARLIER, 'earlier_attempt');
  }
}

async function attempt<Answer>({ prepare, send }: Write<Answer>, place: Place, body: string): Promise<unknown> {
  const earlier = place.doubts.size > 0 && (await settleDoubts(place, body));
  if (earlier) return earlier.answer;
  const doubt = { check: await prepare(), isUnread: true };
  try {
    return await send();
  } catch (failure) {
    if (!mayHaveArrived(failure)) throw failure;
    const finding = await find(doubt).catch(() => 'unclear' as const);
    if (typeof finding === 'object') return finding.answer;
    place.doubts.set(body, doubt);
    if (finding === 'unclear') announceUnseenWrite();
    throw failure;
  }
}

/** Guards a write of several steps, such as an upload, against repeats. `getToken` is null on a page without sign-in. */
export function writeOnce<Answer>(write: Write<Answer>, getToken: TokenGetter | null): Promise<Answer> {
  const place = placeOf(write.place, getToken);
  const body = JSON.stringify(write.body) ?? '';
  // A change replaces earlier ones: after off, on, off, the second "off" is sent even if the first is still under way.
  for (const earlier of write.adds ? [] : [place.underWay, place.doubts]) {
    for (const other of earlier.keys()) if (other !== body) earlier.delete(other);
  }
  const answer: Promise<unknown> =
    place.underWay.get(body) ??
    attempt(write, place, body).finally(() => {
      if (place.underWay.get(body) === answer) place.underWay.delete(body);
    });
  place.underWay.set(body, answer);
  return answer as Promise<Answer>;
}

type Creation<Row> = {
  /** The list in which the new record would stand. */
  read: () => Promise<Row[]>;
  /** Recognises the new record. Compare only fields that the server stores unchanged, or it is stored twice. */
  isIt: (row: Row) => boolean;
  /** Replaces the POST of `body` as JSON with another request. `path` and `body` then only name the write. */
  send?: () => Promise<Row>;
};

/** The ids of a list, or nothing when it fails or is slow: the write is sent all the same. */
async function idsOf(read: () => Promise<{ id: unknown }[]>) {
  const ids = read().then((rows) => new Set(rows.map(({ id }) => id)));
  return withinTime(
    BASELINE_LIMIT,
    ids.catch(() => undefined),
    undefined,
  );
}

/**
 * A POST that adds a row each time it arrives: a record, a payment, an entry of a history. The list is read before the
 * write too, so that an older, equal row is not taken for the new one.
 */
export function apiCreate<Row extends { id: unknown }>(
  path: string,
  body: unknown,
  getToken: TokenGetter,
  { read, isIt, send = () => apiPost<Row>(path, body, getToken) }: Creation<Row>,
): Promise<Row> {
  async function prepare(): Promise<Check<Row>> {
    const before = await idsOf(read);
    return async () => {
      const answer = (await read()).find((row) => !before?.has(row.id) && isIt(row));
      if (!answer) return 'missing';
      return before ? { answer } : 'unclear';
    };
  }
  return writeOnce({ place: `POST ${path}`, body, adds: true, prepare, send }, getToken);
}

type Change<Answer> = {
  /** Reads the changed record. The result is returned in place of the lost answer. */
  read: () => Promise<Answer>;
  /** Whether the read shows the change. By default, the record must hold every field of the body. */
  isDone?: (now: Answer) => boolean;
};

const SENDERS = { POST: apiPost, PUT: apiPut, PATCH: apiPatch, DELETE: sendDelete };
function sendDelete<Answer>(path: string, _body: unknown, getToken: TokenGetter) {
  return apiDelete<Answer>(path, getToken);
}

/** A write that leads to a wanted state: fields saved, a bill approved. It costs no request while all goes well. */
export function apiChange<Answer>(
  method: keyof typeof SENDERS,
  path: string,
  body: unknown,
  getToken: TokenGetter,
  { read, isDone = (now) => holds(now, body) }: Change<Answer>,
): Promise<Answer> {
  const check: Check<Answer> = async () => {
    const answer = await read();
    return isDone(answer) ? { answer } : 'missing';
  };
  const send = () => SENDERS[method]<Answer>(path, body, getToken);
  // All methods share one place, because a DELETE undoes a PUT: the PUT after it must not join the one before it.
  return writeOnce(
    { place: `change ${path}`, body: [method, body], adds: false, prepare: () => check, send },
    getToken,
  );
}

/** A DELETE. Without `isThere`, the record is gone when a GET of the same path answers 404. */
export async function apiRemove(
  path: string,
  getToken: TokenGetter,
  isThere = () => apiGet(path, getToken).then(() => true),
): Promise<void> {
  const read = () => isThere().catch((failure) => (hasStatus(failure, 404) ? false : Promise.reject(failure)));
  await apiChange('DELETE', path, undefined, getToken, { read, isDone: (stillThere) => !stillThere });
}

/** Reads one record out of its list, where the API has no read for it alone. */
export function rowOf<Row extends { id: unknown }>(rows: Row[], id: Row['id']): Row {
  const row = rows.find((one) => one.id === id);
  if (!row) throw new ApiError(404, 'This record does not exist any more.');
  return row;
}

/** Whether `stored` has all that was `sent`. Servers trim texts, and store an empty text as null. */
export function holds(stored: unknown, sent: unknown): boolean {
  if (Array.isArray(sent)) {
    return Array.isArray(stored) && stored.length === sent.length && sent.every((one, at) => holds(stored[at], one));
  }
  if (typeof sent === 'object' && sent !== null) {
    if (typeof stored !== 'object' || stored === null) return false;
    return Object.entries(sent).every(
      ([name, value]) => value === undefined || holds(Reflect.get(stored, name), value),
    );
  }
  const plain = (value: unknown) => (typeof value === 'string' ? value.trim() : (value ?? ''));
  return plain(stored) === plain(sent);
}
