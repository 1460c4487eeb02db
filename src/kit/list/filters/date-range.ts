import { localIsoDate } from '../../../lib/formats/dates';

/** Calendar days as YYYY-MM-DD, both included; an empty text leaves that end open. */
export type DateRange = { from: string; to: string };

export type DateFilters = {
  due: DateRange;
  /** The record's own date: when an invoice was sent, the date on a bill. */
  document: DateRange;
};

const ANY: DateRange = { from: '', to: '' };

/** A range that starts on `day` of the month `months` away from today's. Day 0 is the last day of the month before. */
const between = (today: Date, [months, day]: [months: number, day: number], to = today): DateRange => ({
  from: localIsoDate(new Date(today.getFullYear(), today.getMonth() + months, day)),
  to: localIsoDate(to),
});

/** The range of the last `months` months. A missing day rolls over: three months before 31 May is 3 March. */
export const monthsBackRange = (months: number, today = new Date()) => between(today, [-months, today.getDate()]);

/** When two presets give the same range, the first one shows as chosen. */
export const DATE_PRESETS = [
  { id: 'this_month', label: 'This month', range: (today: Date) => between(today, [0, 1]) },
  {
    id: 'last_month',
    label: 'Last month',
    range: (today: Date) => between(today, [-1, 1], new Date(today.getFullYear(), today.getMonth(), 0)),
  },
  { id: 'last_30_days', label: 'Last 30 days', range: (today: Date) => between(today, [0, today.getDate() - 29]) },
  { id: 'last_3_months', label: 'Last 3 months', range: (today: Date) => monthsBackRange(3, today) },
  { id: 'last_6_months', label: 'Last 6 months', range: (today: Date) => monthsBackRange(6, today) },
  { id: 'this_year', label: 'This year', range: (today: Date) => between(today, [-today.getMonth(), 1]) },
] as const;
export type DatePreset = (typeof DATE_PRESETS)[number]['id'];

export const presetRange = (preset: string, today = new Date()) =>
  DATE_PRESETS.find(({ id }) => id === preset)?.range(today);

export function presetForRange(range: DateRange, today = new Date()): DatePreset | null {
  const preset = DATE_PRESETS.find((one) => {
    const { from, to } = one.range(today);
    return from === range.from && to === range.to;
  });
  return preset?.id ?? null;
}

export const emptyDateFilters = (): DateFilters => ({ due: ANY, document: ANY });

/** Invoice and bill lists start out filtered to the last three months. */
export const defaultDateFilters = (today = new Date()): DateFilters => ({
  due: ANY,
  document: monthsBackRange(3, today),
});

export const hasRange = ({ from, to }: DateRange) => from !== '' || to !== '';
export const hasDateFilters = ({ due, document }: DateFilters) => hasRange(due) || hasRange(document);

export function inDateRange(date: string | null | undefined, range: DateRange): boolean {
  if (!hasRange(range)) return true;
  const day = date?.trim();
  if (!day || day === '—') return false;
  return day >= range.from && (range.to === '' || day <= range.to);
}

export const matchesDateFilters = (
  dueDate: string | null | undefined,
  documentDate: string | null | undefined,
  { due, document }: DateFilters,
) => inDateRange(dueDate, due) && inDateRange(documentDate, document);
