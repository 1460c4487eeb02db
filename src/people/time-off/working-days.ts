import { DAY_MS } from '../../lib/formats/due';
import { pluralize } from '../../lib/formats/plural';

/** Days are counted in UTC, where no clock change makes one longer or shorter. */
const dayOf = (text: string) => new Date(`${text.slice(0, 10)}T00:00:00Z`);

const SUNDAY = 0;
const SATURDAY = 6;

/** Counts Monday to Friday, with both ends included. Public holidays count as working days. */
export function workingDaysLabel(start: string, end: string) {
  const first = dayOf(start);
  const days = (dayOf(end).getTime() - first.getTime()) / DAY_MS + 1;
  // Whole weeks are not walked through: a year that is still being typed, such as 0002, spans 700,000 days.
  let count = Math.floor(days / 7) * 5;
  for (let day = 0; day < days % 7; day++) {
    const weekday = (first.getUTCDay() + day) % 7;
    if (weekday !== SUNDAY && weekday !== SATURDAY) count++;
  }
  return count > 0 ? pluralize(count, 'working day') : '—';
}
