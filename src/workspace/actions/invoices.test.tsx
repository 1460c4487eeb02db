import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { apiPatch } from '../../lib/requests/api';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import { liveNumber } from '../../state/ids';
import type { PlatformInvoice } from '../../state/invoice';
import { createStarter } from '../start';
import { createWorkspace } from '../workspace';
import { decideApprovalFromShell } from './approvals';
import { saveCompanyArProfile } from './companies';
import { invoicePanelFor } from './invoices';
import { runRecordAction } from './record-actions';

let stop = () => {};
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

async function open() {
  const standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const w = createWorkspace({ user: null, me: await getMe(), getToken }, new URL(`${TEST_ORIGIN}/app/money`));
  stop = createStarter(w)();
  return { standIn, w, getToken };
}

it('the list deletes no invoice that a colleague has raised since', async () => {
  const { w, getToken } = await open();
  vi.stubGlobal('confirm', () => true);
  const rows = () => w.getState().lists.invoices.value;
  await vi.waitUntil(() => rows().length > 0, 10_000);
  const id = rows().find(({ canDelete }) => canDelete)?.id ?? '';
  const line = { description: 'More', qty: 1, unit_price: 9900, discount_pct: 0, tax_pct: 0 };
  await apiPatch(`/invoices/${liveNumber(id)}`, { lines: [line] }, getToken);

  await runRecordAction(w, { type: 'delete_invoice', id });
  expect(w.getState().notice?.message).toMatch(/^This invoice has changed since you opened it/);
  expect(rows().find((row) => row.id === id)?.amount).toBe(9900);
  await runRecordAction(w, { type: 'delete_invoice', id });
  expect(w.getState().notice?.message).toBe('Invoice deleted');
});

it('the list deletes no invoice that a colleague has sent since', async () => {
  const { w } = await open();
  vi.stubGlobal('confirm', () => true);
  const rows = () => w.getState().lists.invoices.value;
  await vi.waitUntil(() => rows().length > 0, 10_000);
  const id = rows().find(({ canDelete }) => canDelete)?.id ?? '';
  const send = fetch;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await send(path, ask);
    return path === `/invoices/${liveNumber(id)}`
      ? Response.json({ ...(await answer.json()), status: 'sent' })
      : answer;
  });
  await runRecordAction(w, { type: 'delete_invoice', id });
  expect(w.getState().notice?.message).toMatch(/^This invoice has changed since you opened it/);
});

it('a decision is told once the server has it, and a stale one loads the lists again', async () => {
  const { standIn, w } = await open();
  const approvals = () => w.getState().lists.approvals.value;
  await vi.waitUntil(() => approvals().length > 0, 10_000);
  const id = approvals().find(({ objectType, canDecide }) => objectType === 'milestone' && canDecide)?.id ?? '';
  const reloads = () => w.getState().lists.invoices.asked;
  const before = reloads();

  standIn.next(`POST /api/approvals/${id}/decide`, { status: 409, detail: 'It has changed.' });
  await decideApprovalFromShell(w, id, 'approved');
  expect([w.getState().notice?.message, reloads()]).toEqual(['It has changed.', before + 1]);

  await decideApprovalFromShell(w, id, 'approved');
  expect([w.getState().notice?.message, reloads()]).toEqual(['Approved', before + 2]);
});

it.each([
  ['Needs Invoice', 'send_invoice', { mode: 'create', companyId: 'co-1', workId: 'work-1', opportunityId: 'inv-1' }],
  ['Rejected', 'send_invoice', { mode: 'edit', invoiceId: 'inv-1' }],
  ['Approved', 'send_invoice', { mode: 'send', invoiceId: 'inv-1' }],
  ['Rejected', 'mark_invoice_paid', { mode: 'pay', invoiceId: 'inv-1' }],
] as const)('for a simulated invoice in "%s", %s opens %j', (status, type, panel) => {
  const invoice = { id: 'inv-1', companyId: 'co-1', workId: 'work-1', status } as PlatformInvoice;
  expect(invoicePanelFor({ ...sampleWorkspace(), invoices: [invoice] }, type, 'inv-1')).toEqual(panel);
});

it("a client's billing defaults are kept in the simulated ledger, and the notice names what is missing", async () => {
  const w = createWorkspace({ user: null, me: null, getToken: null }, new URL(`${TEST_ORIGIN}/app`), sampleWorkspace());
  const profile = { companyId: 'co-1', billingContactId: '', terms: 'Net 7', currency: 'USD', owner: 'Ana' };
  await saveCompanyArProfile(w, { ...profile, poRequired: false, reminderDays: [], prices: [], aliases: [] });
  expect(w.getState().data.ar?.profiles.at(-1)).toMatchObject(profile);
  expect(w.getState().notice?.message).toMatch(/^Saved. Still missing: /);
});
