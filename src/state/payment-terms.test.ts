/*
 * Checks that custom terms count calendar days from 31 January 2026: 2 days roll over to 2
 * February, and 2 weeks, taken as 14 days, reach 14 February.
 */
import { expect, it } from 'vitest';
import { computeDueDate } from './payment-terms';

it.each([
  ['days', new Date(2026, 1, 2)],
  ['weeks', new Date(2026, 1, 14)],
] as const)('gives a customer 2 %s to pay', (customDueUnit, due) => {
  const terms = { paymentTerms: 'custom', customDueDays: 2, customDueUnit };
  expect(computeDueDate(new Date(2026, 0, 31), terms)).toEqual(due);
});
