/*
 * Checks that a day label keeps the date as written, whatever the offset.
 */
import { expect, it } from 'vitest';
import { formatDayLabel } from './employee';

it.each([
  ['2027-03-05T23:59:00-11:00', 'Mar 5, 2027'],
  ['some day next week', 'some day next week'],
])('shows the day of %s', (text, label) => expect(formatDayLabel(text)).toBe(label));
