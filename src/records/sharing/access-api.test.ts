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
import {
  type AccessPatch,
  type ApiSharing,
  fromApiAccessRecord,
  fromApiGrants,
  ownerIdsOf,
  type Visibility,
} from '../../state/sharing';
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
])('a %s keeps the owners, and stays as private, as a colleague has made it meanwhile', async (_, list, save) => {
  const standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const idOf = async (email: string) => String((await (await testSession(standIn, email)).getMe()).user.id);
  const ana = String((await getMe()).user.id);
  const [fin, bea, ada] = [
    await idOf('finance+ana@x.co'),
    await idOf('business+ana@x.co'),
    await idOf('admin+ana@x.co'),
  ];
  const old = (await list(getToken)).find(({ visibility }) => visibility === 'public') ?? { id: 0 };
  const change = (ownerUserIds: string[], seen?: AccessPatch['seen'], visibility: Visibility = 'public') =>
    save(old.id, { visibility, ownerUserIds, seen }, getToken);

  const seen = await change([ana, fin]);
  expect(ownerIdsOf(seen.ownerUserId, seen.access)).toEqual([ana, fin]);
  await change([ana, bea], undefined, 'private');
  const now = await change([ana, fin, ada], seen);
  expect(now.visibility).toBe('private');
  expect(new Set(ownerIdsOf(now.ownerUserId, now.access))).toEqual(new Set([ana, bea, ada]));
});

it.each([
  { what: 'tells nothing of it', answer: { id: 7, status: 'Needs Review' } },
  { what: 'tells nothing of the people', answer: { id: 7, visibility: 'private', owner_user_id: 5 } },
  { what: 'is refused', answer: null },
])(
  'a private bill stays private and with its people when one more is ticked, if the read of it $what',
  async ({ answer }) => {
    const sent: unknown[] = [];
    vi.stubGlobal('fetch', async (_: string, { method, body }: RequestInit) => {
      if (method === 'PUT') sent.push(JSON.parse(String(body)));
      return Response.json(answer ?? { detail: 'Not for you.' }, { status: answer || method === 'PUT' ? 200 : 403 });
    });
    const seen = { visibility: 'private', ownerUserId: '5', access: grants(2) } as const;
    await putBillAccess(7, { visibility: 'private', access: grants(2, 3), seen }, async () => 'token');
    const access = [2, 3].map((user_id) => ({ user_id, role: 'Access' }));
    expect(sent).toEqual([{ visibility: 'private', access }]);
  },
);

const grants = (...ids: number[]) => fromApiGrants(ids.map((user_id) => ({ user_id, name: '', role: 'Access' })));
const stored = { visibility: 'private', ownerUserId: '5', access: grants(2) } as const;

type Sharing = {
  what: string;
  /** The sharing that the person saw, and what they chose. */
  seen: AccessPatch['seen'];
  chosen: AccessPatch;
  sent: { visibility: Visibility; ids?: number[] };
};
it.each<Sharing>([
  {
    what: 'nothing is changed',
    seen: { visibility: 'public' },
    chosen: { visibility: 'public' },
    sent: { visibility: 'private', ids: [2] },
  },
  {
    what: 'it is made public',
    seen: { visibility: 'private' },
    chosen: { visibility: 'public' },
    sent: { visibility: 'public' },
  },
  {
    what: 'one person is added and another removed',
    seen: { visibility: 'private', access: grants(2, 3) },
    chosen: { visibility: 'private', access: grants(3, 4) },
    sent: { visibility: 'private', ids: [4] },
  },
  {
    what: 'an owner becomes a guest',
    seen: { visibility: 'private', ownerUserId: '5' },
    chosen: { visibility: 'private', access: grants(5), ownerUserIds: ['6'] },
    sent: { visibility: 'private', ids: [5, 2] },
  },
])('while a colleague shares a record with one other person, $what', ({ seen, chosen, sent }) => {
  const { visibility, access } = rebasedAccess({ ...chosen, seen }, stored);
  expect({ visibility, ids: access?.map(({ userId }) => Number(userId)) }).toEqual(sent);
});

it('leaves the owners as they are when each of two people removes the other', () => {
  const seen = fromApiAccessRecord({ owner_user_id: 5, access: [{ user_id: 6, name: '', role: 'Owner' }] });
  const save = () => rebasedAccess({ visibility: 'private', ownerUserIds: ['6'], seen }, stored);
  expect(save).toThrow('nobody would be left');
});
