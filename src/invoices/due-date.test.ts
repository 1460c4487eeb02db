import { expect, it } from 'vitest';
import { dueDateGoingOut } from './due-date';

const now = new Date(2026, 11, 27, 23, 30);

it.each([
  ['2027-01-15', 'Net 30', '2027-01-15'],
  ['2026-12-27', 'net_30', '2026-12-27'],
  [null, 'net_15', '2027-01-11'],
  [null, '2 weeks after invoice date', '2027-01-10'],
  [null, 'due_on_receipt', '2026-12-27'],
  ['2026-12-01', 'due_on_receipt', '2026-12-27'],
  ['2026-12-01', 'Due on receipt', '2026-12-27'],
])('an invoice due on %s, "%s", goes out due on %s', (due_date, terms, expected) =>
  expect(dueDateGoingOut({ due_date, terms }, now)).toBe(expected),
);

it('an invoice whose due date has passed does not go out', () => {
  const invoice = { due_date: '2026-01-15', terms: 'Net 30' };
  expect(() => dueDateGoingOut(invoice, now)).toThrow('The due date, Jan 15, 2026, has passed.');
});
