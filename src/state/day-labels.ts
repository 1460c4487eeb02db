import { localDay } from '../lib/formats/dates';

const dayLabel = (options: Intl.DateTimeFormatOptions) => {
  // In UTC from end to end, so that no time zone moves the day.
  const format = new Intl.DateTimeFormat('en-US', { ...options, timeZone: 'UTC' });
  return (text: string) => {
    const date = new Date(`${localDay(text)}T00:00:00Z`);
    return Number.isNaN(date.getTime()) ? text : format.format(date);
  };
};

/** Oct 1, for a date or for the day of a moment on this device. A text that is no date stays as it is. */
export const monthDayLabel = dayLabel({ month: 'short', day: 'numeric' });
/** Thu, Oct 1. */
export const weekdayDateLabel = dayLabel({ weekday: 'short', month: 'short', day: 'numeric' });
