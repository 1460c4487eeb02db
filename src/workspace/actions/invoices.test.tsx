import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import type { PlatformInvoice } from '../../state/invoice';
import { createStarter } from '../start';
import { createWorkspace } from '../workspace';
import { decideApprovalFromShell } from './approvals';
import { saveCompanyArProfile } from './companies';
import { invoicePanelFor } from './invoices';

let stop = () => {};
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

it('a decision is told once the server has it, and a stale one loads the lists again', async () => {
  const standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const w = createWorkspace({ user: null, me: await getMe(), getToken }, new URL(`${TEST_ORIGIN}/app/money`));
  stop = createStarter(w)();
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
