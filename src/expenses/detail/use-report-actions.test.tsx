import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { ExpenseReport } from '../expense-report';
import { useReportActions } from './use-report-actions';

afterEach(() => vi.unstubAllGlobals());

type Inputs = Parameters<typeof useReportActions>[0];
const renderActions = (inputs: Pick<Inputs, 'report'> & Partial<Inputs>) =>
  renderHook(() =>
    useReportActions({
      getToken: async () => 'token',
      onToast: vi.fn(),
      showReport: vi.fn(),
      onDone: vi.fn(),
      ...inputs,
    }),
  );

it('says who decides next, when a report has several approvers', async () => {
  const report = { id: 3, number: 'EXP-3', status: 'awaiting_approval', total_usd: 90 } as ExpenseReport;
  vi.stubGlobal('fetch', async () => Response.json({ ...report, approvers: ['Cy Lund'] }));
  const onToast = vi.fn();
  const { result } = renderActions({ report, onToast });
  await act(() => result.current.act('approve'));
  expect(onToast).toHaveBeenCalledExactlyOnceWith('You approved EXP-3. It now waits for Cy Lund.');
});

it('takes no approval of a colleague for one that has not arrived', async () => {
  const approval_steps = [{ status: 'approved' }, { status: 'pending' }];
  const report = { id: 3, status: 'awaiting_approval', total_usd: 90, approval_steps } as ExpenseReport;
  vi.stubGlobal('fetch', async (_: string, ask?: RequestInit) => {
    if (ask?.method === 'POST') throw new TypeError('Failed to fetch');
    return Response.json(report);
  });
  const onToast = vi.fn();
  const { result } = renderActions({ report, onToast });
  await act(() => result.current.act('approve'));
  expect(onToast).toHaveBeenCalledExactlyOnceWith(expect.stringContaining("can't be reached"), 'error');
});

it('pays nothing, and marks nothing as paid, when the total has changed since it was shown', async () => {
  const report = { id: 3, status: 'approved', total_usd: 90 } as ExpenseReport;
  const sent: unknown[] = [];
  vi.stubGlobal('fetch', async (_: string, ask?: RequestInit) => {
    if (ask?.method && ask.method !== 'GET') sent.push(ask.method);
    return Response.json({ ...report, total_usd: 900 });
  });
  const showReport = vi.fn();
  const { result } = renderActions({ report, showReport });
  await act(() => result.current.act('pay'));
  await act(() => result.current.markPaid({ email_claimant: false, send_me_a_copy: false }));
  expect(sent).toEqual([]);
  expect(showReport.mock.calls).toMatchObject([[{ total_usd: 900 }], [{ total_usd: 900 }]]);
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
  const { result } = renderActions({ report, onToast });
  await act(() => result.current.act('pay'));
  expect(onToast).toHaveBeenCalledExactlyOnceWith('This report is paid.');
});
