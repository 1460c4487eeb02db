// Whoever holds one of these can sign, pay, read or come in as somebody else, so none may leave the page in a report.
// An address inside another address is written in percent signs, perhaps twice: %2Fsign%252F.
const LINK_TOKEN =
  /((?:\/|%(?:25)*2F)(?:sign|negotiate|negotiate-links|bill|bill-links|invite)(?:\/|%(?:25)*2F))[^/?#&\s"'<>\\]+/gi;
/** Also the ends of longer names: access_token, oobCode, X-Amz-Signature. */
const QUERY_TOKEN = /((?:token|invite|code|state|signature|sig)(?:=|%(?:25)*3D))[^&#\s"'<>\\]+/gi;
const SIGN_IN_TOKEN = /\beyJ[\w-]+\.[\w.-]+/g;
const SECRET_FIELD = /token|password|secret|proof|authorization|cookie/i;
const GONE = '…';

const scrubText = (text: string) =>
  text.replace(LINK_TOKEN, `$1${GONE}`).replace(QUERY_TOKEN, `$1${GONE}`).replace(SIGN_IN_TOKEN, GONE);

/** The same event, span or breadcrumb without the tokens of pages opened from a link, of callbacks and of the session. */
export const scrubLinkTokens = <T>(item: T): T => scrub(item, new Map()) as T;

/** `done` holds the copies already begun: what somebody logged may contain itself. */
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

/** An event also carries live objects, which the report leaves out by itself. */
const isPlain = (item: unknown): item is object =>
  Array.isArray(item) ||
  (typeof item === 'object' && item !== null && Object.getPrototypeOf(item) === Object.prototype);
