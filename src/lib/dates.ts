const NONE = '—';
const DATE_ONLY = /^\d{4}-\d{2}-\d{2}$/;
const two = (value: number) => String(value).padStart(2, '0');

/** A calendar date is read at local noon, so that no time zone and no clock change moves it to another day. */
function readDay(text: string): Date | undefined {
  const trimmed = text.trim();
  return readInstant(DATE_ONLY.test(trimmed) ? `${trimmed}T12:00:00` : trimmed);
}

function readInstant(text: string): Date | undefined {
  const date = new Date(text);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

const medium = new Intl.DateTimeFormat(undefined, { dateStyle: 'medium' });
const mediumWithTime = new Intl.DateTimeFormat(undefined, { dateStyle: 'medium', timeStyle: 'short' });

/** Mar 7, 2026 in the person's own locale. A text that is no date is shown as it came. */
export function formatDate(text?: string | null): string {
  if (!text) return NONE;
  const date = readDay(text);
  return date ? medium.format(date) : text;
}

/** Mar 7, 2026, 10:04 AM. For moments: a bare calendar date would read as midnight UTC. */
export function formatDateTime(text?: string | null): string {
  if (!text) return NONE;
  const date = readInstant(text);
  return date ? mediumWithTime.format(date) : text;
}

/** Mar 7, 2026, 10:04 AM EST. */
export function formatDateTimeWithZone(text?: string | null): string {
  const shown = formatDateTime(text);
  const date = text ? readInstant(text) : undefined;
  const zone = date && shortZoneName(date);
  return zone ? `${shown} ${zone}` : shown;
}

function shortZoneName(date: Date): string | undefined {
  try {
    const parts = new Intl.DateTimeFormat(undefined, { timeZoneName: 'short' }).formatToParts(date);
    return parts.find(({ type }) => type === 'timeZoneName')?.value;
  } catch {
    return undefined;
  }
}

/** 03/07/26, whatever the locale. */
export function formatShortDate(text?: string | null): string {
  if (!text || text === NONE) return NONE;
  const date = readDay(text);
  return date ? `${two(date.getMonth() + 1)}/${two(date.getDate())}/${two(date.getFullYear() % 100)}` : text;
}

/** The calendar day of a date or moment on this device, as YYYY-MM-DD. */
export function localDay(text?: string | null): string | undefined {
  const trimmed = text?.trim();
  if (!trimmed || DATE_ONLY.test(trimmed)) return trimmed || undefined;
  const date = readInstant(trimmed);
  if (date) return `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
  const start = trimmed.slice(0, 10);
  return DATE_ONLY.test(start) ? start : undefined;
}
