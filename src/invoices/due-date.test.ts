import { expect, it } from 'vitest';
import { dueDateGoingOut } from './due-date';

it.each([
  ['2027-01-15', 'Net 30', '2027-01-15'],
  ['2026-12-27', 'net_30', '2026-12-27'],
  [null, 'Net 30', null],
  ['2026-12-01', 'due_on_receipt', '2026-12-27'],
  ['2026-12-01', 'Due on receipt', '2026-12-27'],
])('an invoice due on %s, "%s", goes out due on %s', (due_date, terms, expected) =>
  expect(dueDateGoingOut({ due_date, terms }, '2026-12-27')).toBe(expected),
);

it('an invoice whose due date has passed does not go out', () => {
  const invoice = { due_date: '2026-01-15', terms: 'Net 30' };
  expect(() => dueDateGoingOut(invoice, '2026-12-27')).toThrow('The due date, Jan 15, 2026, has passed.');
});
