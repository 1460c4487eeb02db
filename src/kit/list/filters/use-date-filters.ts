import { useState } from 'react';
import { useToday } from '../../../lib/formats/now';
import { type DateFilters, type DateRange, defaultDateFilters, presetForRange, presetRange } from './date-range';

/** Noon, because a day alone is read as midnight in UTC, which is still yesterday in the west. */
export const noonOf = (day: string) => new Date(`${day}T12:00`);

/** "Last 3 months" goes on meaning that on the next day. A range of other days stays. */
function movedTo(today: string, range: DateRange, since: string): DateRange {
  const preset = presetForRange(range, noonOf(since));
  return (preset && presetRange(preset, noonOf(today))) || range;
}

/** The date filters of a list that may stay open over midnight: it must not hide the records of the new day. */
export function useDateFilters() {
  const today = useToday();
  const [kept, setKept] = useState(() => ({ day: today, filters: defaultDateFilters(noonOf(today)) }));
  const { day, filters } = kept;
  if (day !== today) {
    const { due, document } = filters;
    setKept({ day: today, filters: { due: movedTo(today, due, day), document: movedTo(today, document, day) } });
  }
  return [filters, (next: DateFilters) => setKept({ day: today, filters: next })] as const;
}
