const DAY = 86_400_000;

const at = (offset: number) => {
  const date = new Date();
  date.setDate(date.getDate() + offset);
  return date;
};

/** The calendar day that many days from today: 2026-10-01. */
export function day(offset: number): string {
  const date = at(offset);
  const two = (part: number) => String(part).padStart(2, '0');
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

const longDay = new Intl.DateTimeFormat('en-US', { month: 'long', day: 'numeric' });
/** The same day in words: October 1. */
export const dayName = (offset: number) => longDay.format(at(offset));

/** The time that many days from now; a fraction gives hours. */
export const moment = (offset: number) => new Date(Date.now() + offset * DAY).toISOString();
