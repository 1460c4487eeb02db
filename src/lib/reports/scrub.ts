// Link tokens let their holder sign, pay, read or sign in as somebody else, so no report may contain one. A URL nested
// in another URL is percent-encoded, possibly twice: %2Fsign%252F.
const LINK_TOKEN =
  /((?:\/|%(?:25)*2F)(?:sign|negotiate|negotiate-links|bill|bill-links|invite)(?:\/|%(?:25)*2F))[^/?#&\s"'<>\\]+/gi;
/** Matches secret query parameters, also as the ends of longer names: access_token, oobCode, X-Amz-Signature. */
const QUERY_TOKEN = /((?:token|invite|code|state|signature|sig)(?:=|%(?:25)*3D))[^&#\s"'<>\\]+/gi;
const SIGN_IN_TOKEN = /\beyJ[\w-]+\.[\w.-]+/g;
const SECRET_FIELD = /token|password|secret|proof|authorization|cookie/i;
const GONE = '…';

const scrubText = (text: string) =>
  text.replace(LINK_TOKEN, `$1${GONE}`).replace(QUERY_TOKEN, `$1${GONE}`).replace(SIGN_IN_TOKEN, GONE);

/** Copies an event, span or breadcrumb with all link, callback and session tokens removed. */
export const scrubLinkTokens = <T>(item: T): T => scrub(item, new Map()) as T;

/** `done` maps objects to their copies, because a logged object may contain itself. */
function scrub(item: unknown, done: Map<unknown, unknown>): unknown {
  if (typeof item === 'string') return scrubText(item);
  if (!isPlain(item)) return item;
  if (done.has(item)) return done.get(item);
  const copy = (Array.isArray(item) ? [] : {}) as Record<string, unknown>;
  done.set(item, copy);
  for (const [key, value] of Object.entries(item)) {
    copy[key] = typeof value === 'string' && SECRET_FIELD.test(key) ? GONE : scrub(value, done);
  }
  return copy;
}

/** Only plain data is scrubbed. Events also carry class instances, which the library leaves out of the report. */
const isPlain = (item: unknown): item is object =>
  Array.isArray(item) ||
  (typeof item === 'object' && item !== null && Object.getPrototypeOf(item) === Object.prototype);
