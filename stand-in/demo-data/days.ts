const DAY = 86_400_000;

const at = (offset: number) => {
  const date = new Date();
  date.setDate(date.getDate() + offset);
  return date;
};

/** The date `offset` days from today, as YYYY-MM-DD. */
export function day(offset: number): string {
  const date = at(offset);
  const two = (part: number) => String(part).padStart(2, '0');
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

const longDay = new Intl.DateTimeFormat('en-US', { month: 'long', day: 'numeric' });
/** The date `offset` days from today, as "October 1". */
export const dayName = (offset: number) => longDay.format(at(offset));

/** The ISO timestamp `offset` days from now. The offset may be fractional. */
export const moment = (offset: number) => new Date(Date.now() + offset * DAY).toISOString();
