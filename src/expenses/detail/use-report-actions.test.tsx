import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { ExpenseReport } from '../expense-report';
import { useReportActions } from './use-report-actions';

afterEach(() => vi.unstubAllGlobals());

it('says who decides next, when a report has several approvers', async () => {
  const report = { id: 3, number: 'EXP-3', status: 'awaiting_approval', total_usd: 90 } as ExpenseReport;
  vi.stubGlobal('fetch', async () => Response.json({ ...report, approvers: ['Cy Lund'] }));
  const onToast = vi.fn();
  const nothing = () => {};
  const { result } = renderHook(() => useReportActions(report, async () => 'token', onToast, nothing, nothing));
  await act(() => result.current.act('approve'));
  expect(onToast).toHaveBeenCalledExactlyOnceWith('You approved EXP-3. It now waits for Cy Lund.');
});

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
      () => {},
    ),
  );
  await act(() => result.current.act('pay'));
  expect(onToast).toHaveBeenCalledExactlyOnceWith('This report is paid.');
});
