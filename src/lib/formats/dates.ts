type DateText = string | null | undefined;

const NONE = '—';
const DATE_ONLY = /^\d{4}-\d{2}-\d{2}$/;
const two = (value: number) => String(value).padStart(2, '0');

/** Parses only texts that begin with an ISO date, because browsers read "Due 5" as a day in May 2001. */
function readInstant(text: string): Date | undefined {
  if (!/^\s*\d{4}-\d{2}-\d{2}/.test(text)) return undefined;
  const date = new Date(text.trim());
  return Number.isNaN(date.getTime()) ? undefined : date;
}

/** A calendar date is read at local noon, so that no time zone and no clock change moves it to another day. */
const readDay = (text: string) => readInstant(DATE_ONLY.test(text.trim()) ? `${text.trim()}T12:00:00` : text);

/** Formats a date text. An empty value becomes a dash, and an unparsable text is returned unchanged. */
function shown(text: DateText, read: (text: string) => Date | undefined, write: (date: Date) => string): string {
  if (!text) return NONE;
  const date = read(text);
  return date ? write(date) : text;
}

/**
 * Makes a format that follows the clock of the device. One of `Intl` keeps the time zone in which it was made, and would
 * show the wrong day on a page that is still open after a flight.
 */
export function clockFormat(locale: 'en-US' | undefined, options: Intl.DateTimeFormatOptions) {
  const format = new Intl.DateTimeFormat(locale, { ...options, timeZone: 'UTC' });
  // The moment at which a clock in UTC shows what this device's clock shows at `date`.
  return (date: Date) => format.format(date.getTime() - date.getTimezoneOffset() * 60_000);
}

const medium = clockFormat(undefined, { dateStyle: 'medium' });
const mediumWithTime = clockFormat(undefined, { dateStyle: 'medium', timeStyle: 'short' });

function zoneName(date: Date): string {
  try {
    const parts = new Intl.DateTimeFormat(undefined, { timeZoneName: 'short' }).formatToParts(date);
    return parts.find(({ type }) => type === 'timeZoneName')?.value ?? '';
  } catch {
    return '';
  }
}

/** Formats a date in the user's locale: "Mar 7, 2026". */
export const formatDate = (text?: DateText) => shown(text, readDay, medium);

/** Formats a timestamp: "Mar 7, 2026, 10:04 AM". A date without a time would be read as midnight UTC. */
export const formatDateTime = (text?: DateText) => shown(text, readInstant, mediumWithTime);

/** Formats a timestamp with its time zone: "Mar 7, 2026, 10:04 AM EST". */
export const formatDateTimeWithZone = (text?: DateText) =>
  shown(text, readInstant, (date) => `${mediumWithTime(date)} ${zoneName(date)}`.trimEnd());

/** Formats a date as "03/07/26" in every locale. */
export const formatShortDate = (text?: DateText) =>
  shown(text, readDay, (date) => `${two(date.getMonth() + 1)}/${two(date.getDate())}/${two(date.getFullYear() % 100)}`);

/** The calendar day on this device, as YYYY-MM-DD. */
export const localIsoDate = (date: Date) =>
  `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

/** The local calendar day of a date or timestamp string, as YYYY-MM-DD. */
export function localDay(text?: DateText): string | undefined {
  const trimmed = text?.trim();
  if (!trimmed) return undefined;
  if (DATE_ONLY.test(trimmed)) return trimmed;
  const date = readInstant(trimmed);
  if (date) return localIsoDate(date);
  const start = trimmed.slice(0, 10);
  return DATE_ONLY.test(start) ? start : undefined;
}
