import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { ExpenseReport } from '../expense-report';
import { ReportDocuments } from './ReportDocuments';

it('shows each receipt once, and both of two that have the same name', () => {
  const receipts = [7, 8, 7].map((file_id, id) => ({ id, file_id, filename: 'receipt.pdf' }));
  render(<ReportDocuments report={{ receipts } as ExpenseReport} onOpen={() => {}} />);
  expect(screen.getAllByText('receipt.pdf')).toHaveLength(2);
});
