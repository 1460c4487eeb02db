import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { ExpenseReport } from '../expense-report';
import { useReportActions } from './use-report-actions';

afterEach(() => vi.unstubAllGlobals());

it('claims no reimbursement when a colleague has marked the report as paid', async () => {
  const report = { id: 3, status: 'approved', total_usd: 90 } as ExpenseReport;
  let status = 'approved';
  vi.stubGlobal('fetch', async (_: string, ask?: RequestInit) => {
    if (ask?.method !== 'POST') return Response.json({ ...report, status });
    status = 'paid';
    return Response.json({}, { status: 500 });
  });
  const onToast = vi.fn();
  const { result } = renderHook(() =>
    useReportActions(
      report,
      async () => 'token',
      onToast,
      () => {},
    ),
  );
  await act(() => result.current.act('pay'));
  expect(onToast).toHaveBeenCalledExactlyOnceWith('This report is paid.');
});
