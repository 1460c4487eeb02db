// The writes of the API client. Every one that a read can show uses these functions, inside its `*-api.ts` file, so that
// a lost answer neither repeats it nor hides it: write-once.ts has the rule. A write that no read can show (a mail, the
// reading of a document) uses plain `apiPost` and just shows its error.

import { apiDelete, apiGet, apiPatch, apiPost, apiPut, type TokenGetter } from './api';
import { ApiError, isForbidden } from './api-error';
import { holds } from './holds';
import { addOnce, type Check, type Creation, hasStatus, writeOnce } from './write-once';

/** A POST of `body` that adds a row, which shows the fields of the body unless `shows` is given. */
export const apiCreate = <Row extends { id?: unknown }>(
  path: string,
  body: object,
  getToken: TokenGetter,
  creation: Pick<Creation<Row>, 'read' | 'isLike'> & Partial<Creation<Row>>,
) =>
  addOnce(`POST ${path}`, body, getToken, {
    shows: body,
    send: () => apiPost<Row>(path, body, getToken),
    ...creation,
  });

type Change<Answer> = {
  /** Reads the changed record. The result is returned in place of the lost answer. */
  read: (reason?: string) => Promise<Answer>;
  /** Whether the read shows the change. By default, the record must hold every field of the body. */
  isDone?: (now: Answer) => boolean;
  /** Whether the step was taken at all. If it was and `isDone` fails, a colleague took it with other choices. */
  isLike?: (now: Answer) => boolean;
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
  { read, isDone = (now) => holds(now, body), isLike }: Change<Answer>,
): Promise<Answer> {
  const check: Check<Answer> = async (reason) => {
    const answer = await read(reason);
    if (isLike && !isLike(answer)) return 'missing';
    if (isDone(answer)) return { answer };
    return isLike ? 'similar' : 'missing';
  };
  const send = () => SENDERS[method]<Answer>(path, body, getToken);
  // All methods share one place, because a DELETE undoes a PUT: the PUT after it must not join the one before it.
  return writeOnce(
    { place: `change ${path}`, body: [method, body], adds: false, prepare: () => check, send },
    getToken,
  );
}

/** Gives null when the API answers that there is no such thing. */
export const ifThere = <Answer>(read: Promise<Answer>): Promise<Answer | null> =>
  read.catch((failure) => (hasStatus(failure, 404) ? null : Promise.reject(failure)));

/** Also gives null for what the person may not read: that must not keep them from a step that they may take. */
export const ifReadable = <Answer>(read: Promise<Answer>): Promise<Answer | null> =>
  ifThere(read).catch((failure) => (isForbidden(failure) ? null : Promise.reject(failure)));

/** A DELETE. Without `isThere`, the record is gone when a GET of the same path answers 404. */
export async function apiRemove(
  path: string,
  getToken: TokenGetter,
  isThere = () => apiGet(path, getToken).then(() => true),
): Promise<void> {
  const read = () => ifThere(isThere());
  await apiChange('DELETE', path, undefined, getToken, { read, isDone: (stillThere) => !stillThere });
}

/** Reads one record out of its list, where the API has no read for it alone. */
export function rowOf<Row extends { id: unknown }>(rows: Row[], id: Row['id']): Row {
  const row = rows.find((one) => one.id === id);
  if (!row) throw new ApiError(404, 'This record does not exist any more.');
  return row;
}
