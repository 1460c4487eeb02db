import { expect, it, vi } from 'vitest';
import { asked, openWorkspace, refuseOnce } from '../../../tests/open-workspace';
import type { Server } from '../state';

const moves = () => asked.filter((request) => /^(PUT|PATCH)/.test(request));

/** Loads the page anew for somebody whose approver still stands in the invoice defaults. */
async function openWithOldApprover(require_approval: boolean) {
  const { w } = await openWorkspace('ana@x.co', '/app/settings');
  const server = w.getState().server as Server;
  const approver = server.me.user.id;
  const headers = { Authorization: `Bearer ${await server.getToken(false)}` };
  const save = (method: string, path: string, body: object) =>
    fetch(path, { method, body: JSON.stringify(body), headers });
  await save('PUT', '/approval-chains/invoice', { enabled: false, steps: [] });
  await save('PATCH', '/invoice-template', { require_approval, default_approver_id: approver });
  vi.resetModules();
  asked.length = 0;
  const { loadInvoiceApprovals } = await import('./approval-move');
  return { w, server, approver, loadInvoiceApprovals };
}

it('leaves approval off for whoever had it off, although the invoice defaults name an approver', async () => {
  const { w, server, loadInvoiceApprovals } = await openWithOldApprover(false);
  const change = await loadInvoiceApprovals(server);
  expect(moves()).toEqual([]);
  const { approvalRules } = change(w.getState().data);
  expect(approvalRules.find(({ id }) => id === 'rule-invoice')).toMatchObject({ enabled: false, steps: [] });
});

it('moves the approver of the invoice defaults into the chain once, and repeats only what failed', async () => {
  const { w, server, approver, loadInvoiceApprovals } = await openWithOldApprover(true);
  refuseOnce('PATCH /invoice-template');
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
