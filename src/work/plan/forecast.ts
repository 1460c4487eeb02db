import { localIsoDate } from '../../lib/formats/dates';
import { parseLooseDisplayDate } from '../../lib/formats/loose-date';

const DAYS_IN = { days: 1, weeks: 7, months: 30 };
export type EstimateUnit = keyof typeof DAYS_IN;

export const estimateToDays = (amount = 0, unit: EstimateUnit = 'days') =>
  Number.isFinite(amount) && amount > 0 ? Math.round(amount * DAYS_IN[unit]) : 0;

export const forecastDateFromEstimateDays = (days: number, today = new Date()) =>
  localIsoDate(new Date(today.getFullYear(), today.getMonth(), today.getDate() + Math.max(0, Math.round(days))));

/**
 * The ISO date of a hint that is nothing but a date. "Due March 15" gives none. Without a year, it is the next such day:
 * in December, "January 15" lies ahead. One that passed within the last month is still meant.
 */
export function forecastDateFromDueHint(hint = '', today = new Date()): string | undefined {
  const year = today.getFullYear();
  const earliest = new Date(year, today.getMonth(), today.getDate() - 31);
  const isWhole = /\d{4}/.test(hint);
  const date = [year - 1, year, year + 1]
    .map((one) => parseLooseDisplayDate(hint, new Date(one, 0)))
    .find((one) => one && (isWhole || one >= earliest));
  return date ? localIsoDate(date) : undefined;
}
