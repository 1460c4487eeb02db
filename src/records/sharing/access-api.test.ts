import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { putBillAccess } from '../../bills/bill-api';
import { listBills } from '../../bills/bill-list';
import { putCompanyAccess } from '../../companies/company-api';
import { listCompanies } from '../../companies/company-list';
import { listExpenseReports, putExpenseReportAccess } from '../../expenses/expense-api';
import { putInvoiceAccess } from '../../invoices/invoice-api';
import { listInvoices } from '../../invoices/invoice-list';
import type { TokenGetter } from '../../lib/requests/api';
import { listPurchaseOrders, putPurchaseOrderAccess } from '../../purchasing/purchase-api';
import { type AccessPatch, type ApiSharing, fromApiAccessRecord, fromApiGrants } from '../../state/sharing';
import { putWorkAccess } from '../../work/work-api';
import { listWorks } from '../../work/work-list';
import { rebasedAccess } from './access-api';

afterEach(() => vi.unstubAllGlobals());

type List = (getToken: TokenGetter) => Promise<(ApiSharing & { id: number })[]>;

it.each<[string, List, typeof putBillAccess]>([
  ['bill', listBills, putBillAccess],
  ['company', listCompanies, putCompanyAccess],
  ['expense report', listExpenseReports, putExpenseReportAccess],
  ['invoice', listInvoices, putInvoiceAccess],
  ['purchase order', listPurchaseOrders, putPurchaseOrderAccess],
  ['project', listWorks, putWorkAccess],
])('a %s that a colleague has made private meanwhile stays so', async (_, list, save) => {
  const standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const ana = { userId: String((await getMe()).user.id), name: 'Ana', role: 'Access' };
  const old = (await list(getToken)).find(({ visibility }) => visibility === 'public') ?? { id: 0 };
  await save(old.id, { visibility: 'private', access: [ana] }, getToken);
  const unchanged = { visibility: 'public' as const, seen: fromApiAccessRecord(old) };
  expect(await save(old.id, unchanged, getToken)).toMatchObject({ visibility: 'private' });
});

const grants = (...ids: number[]) => fromApiGrants(ids.map((user_id) => ({ user_id, name: '', role: 'Access' })));
const stored = { visibility: 'private', access: [{ user_id: 2, name: '', role: 'Access' }] } as const;

it.each([
  ['an owner is added', { visibility: 'public' }, { visibility: 'public' }, 'private', [2]],
  ['it is made public', { visibility: 'private' }, { visibility: 'public' }, 'public', undefined],
  [
    'one person is added and another removed',
    { visibility: 'private', access: grants(2, 3) },
    { visibility: 'private', access: grants(3, 4) },
    'private',
    [4],
  ],
  [
    'an owner becomes a guest',
    { visibility: 'private', access: fromApiGrants([{ user_id: 5, name: '', role: 'Owner' }]) },
    { visibility: 'private', access: grants(5) },
    'private',
    [2, 5],
  ],
] as const)('while a colleague shares a record with one other person, %s', (_, seen, patch, visibility, ids) => {
  const sent = rebasedAccess({ ...patch, seen } as AccessPatch, { ...stored, access: [...stored.access] });
  expect({ ...sent, access: sent.access?.map(({ userId }) => Number(userId)) }).toEqual({ visibility, access: ids });
});
