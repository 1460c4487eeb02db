/*
 * Pins the labels for spans that cross a weekend, lie inside one, carry a time, run backwards or
 * cannot be read as dates.
 */
import { expect, it } from 'vitest';
import { workingDaysLabel } from './working-days';

// The first row spans four days from a Friday to a Monday: no whole week, then Friday and Monday
// count and the weekend does not, which gives 2. March has four whole weeks, so 20, plus 3
// weekdays.
it.each([
  ['2027-03-05', '2027-03-08', '2 working days'],
  ['2027-03-06', '2027-03-07', '—'],
  ['2027-03-08', '2027-03-08T23:00:00Z', '1 working day'],
  ['2027-03-01', '2027-03-31', '23 working days'],
  ['2027-03-20', '2027-03-08', '—'],
  ['soon', '2027-03-08', '—'],
])('counts %s to %s as %s', (start, end, label) => expect(workingDaysLabel(start, end)).toBe(label));
