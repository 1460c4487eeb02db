/*
 * Counts the distinct item ids for several state codes, so a repeated id fails just like a missing
 * item.
 */
import { expect, it } from 'vitest';
import { complianceChecklist } from './checklist';

it.each([
  ['', 5],
  ['PR', 5],
  ['TX', 10],
  ['NY', 11],
  ['CA', 12],
])('has a checklist for "%s" of %i items', (code, count) => {
  expect(new Set(complianceChecklist(code).map(({ id }) => id)).size).toBe(count);
});
