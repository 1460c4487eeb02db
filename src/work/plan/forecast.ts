import { localIsoDate } from '../../lib/formats/dates';
import { parseLooseDisplayDate } from '../../lib/formats/loose-date';

const DAYS_IN = { days: 1, weeks: 7, months: 30 };
export type EstimateUnit = keyof typeof DAYS_IN;

export const estimateToDays = (amount = 0, unit: EstimateUnit = 'days') =>
  Number.isFinite(amount) && amount > 0 ? Math.round(amount * DAYS_IN[unit]) : 0;

export const forecastDateFromEstimateDays = (days: number, today = new Date()) =>
  localIsoDate(new Date(today.getFullYear(), today.getMonth(), today.getDate() + Math.max(0, Math.round(days))));

/** The ISO date of a hint that is nothing but a date. "Due March 15" gives none. */
export function forecastDateFromDueHint(hint = ''): string | undefined {
  const date = parseLooseDisplayDate(hint);
  return date ? localIsoDate(date) : undefined;
}
