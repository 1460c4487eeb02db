/*
 * Renders the bill filter hook over three bills and checks which numbers remain. Every case
 * overrides one filter and leaves the others empty, so a wrong result points at that filter.
 */
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { emptyDateFilters } from '../../kit/list/filters/date-range';
import type { PlatformBill } from '../../state/bill';
import { type BillFilters, useShownBills } from './use-bill-rows';
import { NO_FILTERS } from './use-bill-view';

const bill = (number: string, fields: Partial<PlatformBill>): PlatformBill => ({
  id: number,
  number,
  supplierId: '',
  supplierName: 'Oak',
  workId: '',
  workName: '—',
  amount: 100,
  dueDate: '2026-03-09',
  ...fields,
});
const BILLS = [
  bill('B-1', { status: 'Needs Review', issuedDate: '2026-02-07', description: 'Shelves' }),
  bill('B-2', { status: 'Scheduled', issuedDate: '2026-03-07', supplierName: 'Elm', workName: 'Tap room' }),
  bill('B-3', { status: 'Paid', issuedDate: '2026-03-08', supplierName: 'Ash' }),
];

// Ready to Pay also finds B-2, which is stored as Scheduled, since the filter compares the label
// and not the stored status. The last case drops B-1: it was issued on 2026-02-07, and its due
// date in March does not count for the document range.
it.each<[Partial<BillFilters>, string]>([
  [{ statuses: ['Needs Review', 'Ready to Pay'] }, 'B-1 B-2'],
  [{ vendors: ['Elm', 'Ash'] }, 'B-2 B-3'],
  [{ search: 'shelves' }, 'B-1'],
  [{ search: 'tap room' }, 'B-2'],
  [{ search: 'oak' }, 'B-1'],
  [{ dates: { ...emptyDateFilters(), document: { from: '2026-03-01', to: '2026-03-31' } } }, 'B-2 B-3'],
])('the filters %j leave the bills %s', (filters, numbers) => {
  const all = { ...NO_FILTERS, dates: emptyDateFilters() };
  const { result } = renderHook(() => useShownBills(BILLS, { ...all, ...filters }, { key: 'due', dir: 'desc' }, []));
  expect(result.current.map(({ number }) => number).join(' ')).toBe(numbers);
});
