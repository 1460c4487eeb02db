import { localDay } from '../lib/formats/dates';

const dayLabel = (options: Intl.DateTimeFormatOptions) => {
  // Parses and formats in UTC, so that no time zone shifts the day.
  const format = new Intl.DateTimeFormat('en-US', { ...options, timeZone: 'UTC' });
  return (text: string) => {
    const date = new Date(`${localDay(text)}T00:00:00Z`);
    return Number.isNaN(date.getTime()) ? text : format.format(date);
  };
};

/** Formats a date, or a timestamp's local day, as "Oct 1". Any other text is returned unchanged. */
export const monthDayLabel = dayLabel({ month: 'short', day: 'numeric' });
/** Formats a date as "Thu, Oct 1". */
export const weekdayDateLabel = dayLabel({ weekday: 'short', month: 'short', day: 'numeric' });
/** Formats a date as "Oct 1, 2026" in every locale. */
export const fullDayLabel = dayLabel({ month: 'short', day: 'numeric', year: 'numeric' });
