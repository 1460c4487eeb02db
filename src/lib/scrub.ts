// Whoever holds such a link can sign, pay or read without signing in, so it must not leave the page in a report.
const LINK_TOKEN = /\/(sign|negotiate|negotiate-links|bill|bill-links|invite|invitations)\/[^/?#\s"'<>\\]+/gi;
const QUERY_TOKEN = /((?:^|[?&#])(?:token|code|state)=)[^&#\s"'<>\\]+/gi;

const scrubText = (text: string) => text.replace(LINK_TOKEN, '/$1/…').replace(QUERY_TOKEN, '$1…');

/** The same event, transaction or breadcrumb without the tokens of pages opened from a link and of callbacks. */
export function scrubLinkTokens<T>(item: T): T {
  if (typeof item === 'string') return scrubText(item) as T;
  if (Array.isArray(item)) return item.map(scrubLinkTokens) as T;
  // Only plain records are copied: an event also carries live objects, which the report leaves out by itself.
  if (item === null || typeof item !== 'object' || Object.getPrototypeOf(item) !== Object.prototype) return item;
  return Object.fromEntries(Object.entries(item).map(([key, value]) => [key, scrubLinkTokens(value)])) as T;
}
