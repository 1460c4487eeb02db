import { expect, it, vi } from 'vitest';
import { asked, openWorkspace, refuseOnce } from '../../../tests/open-workspace';

it('moves the approver of the invoice defaults into the chain once, and repeats only what failed', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/settings');
  const { server } = w.getState();
  const approver = server?.me.user.id ?? 0;
  const save = (method: string, path: string, body: object) =>
    fetch(path, { method, body: JSON.stringify(body), headers: { Authorization: `Bearer ${token}` } });
  const token = await server?.getToken(false);
  await save('PUT', '/approval-chains/invoice', { enabled: true, steps: [] });
  await save('PATCH', '/invoice-template', { require_approval: true, default_approver_id: approver });
  const moves = () => asked.filter((request) => /^(PUT|PATCH)/.test(request));

  vi.resetModules(); // The page is loaded anew.
  asked.length = 0;
  refuseOnce('PATCH /invoice-template');
  const { loadInvoiceApprovals } = await import('./approval-move');
  if (!server) throw new Error('There is no server');
  await Promise.all([loadInvoiceApprovals(server), loadInvoiceApprovals(server)]);
  expect(moves()).toEqual(['PUT /approval-chains/invoice', 'PATCH /invoice-template']);

  const change = await loadInvoiceApprovals(server);
  expect(moves()).toEqual(['PUT /approval-chains/invoice', 'PATCH /invoice-template', 'PATCH /invoice-template']);
  const { approvalRules, invoiceTemplate } = change(w.getState().data);
  expect(approvalRules.find(({ id }) => id === 'rule-invoice')?.steps).toMatchObject([
    { approverUserId: String(approver), minAmount: 0 },
  ]);
  expect(invoiceTemplate.requireApproval).toBe(false);

  await loadInvoiceApprovals(server);
  expect(moves()).toHaveLength(3);
});
