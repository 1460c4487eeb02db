import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { PlatformBill } from '../../state/bill';
import { BillPaper } from './BillPaper';

const LINES = [
  { id: '1', description: 'Shelves', amount: 900 },
  { id: '2', description: '', amount: 80.5 },
];

it.each<[Partial<PlatformBill>, string[]]>([
  [{ lines: LINES, description: 'Fittings' }, ['Shelves$900.00', '—$80.50']],
  [{ lines: [], description: 'Fittings', workName: 'Tap room' }, ['Fittings$980.50']],
  [{ workName: 'Tap room' }, ['Tap room$980.50']],
])('the paper of a bill with %j lists %j above the total', (bill, lines) => {
  render(<BillPaper bill={{ ...bill, number: 'B-1', supplierName: 'Oak', amount: 980.5 } as PlatformBill} />);
  const rows = screen.getAllByRole('row').map(({ textContent }) => textContent);
  expect(rows).toEqual(['DescriptionAmount', ...lines, 'Total$980.50']);
});
