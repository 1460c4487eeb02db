import { expect, it, vi } from 'vitest';
import { BLANK_REQUEST } from '../state/work';
import { workPartyLabel } from '../state/work-updates';
import { extractWorkFile } from './work-api';
import { type ApiWork, toPlatformWork } from './work-list';

const bare: ApiWork = {
  id: 12,
  name: 'Mugs',
  company_id: null,
  company_name: '',
  type: 'order',
  stage: 'offer',
  value: 500,
  owner: 'Ana',
  owner_user_id: null,
  next_action: 'Send',
  due_date: null,
  attention: 'clear',
  skipped_stages: [],
  request: BLANK_REQUEST,
  offer: { id: 'off-1', workId: '', status: 'draft', options: [] },
  agreements: [],
  fulfillment_steps: [],
  purchases: [],
  financials: { revenue: 500, supplierCost: 0, otherCosts: 0, expectedProfit: 500, marginPct: 0 },
  activity: [],
  comments: [],
  documents: [],
  payment: null,
};

it('reads a work that stands alone', () => {
  const work = toPlatformWork(bare);
  expect(work).toMatchObject({ id: 'live-12', companyId: '', companies: [], dueDate: '—', nextAction: 'Send' });
  expect(work).toMatchObject({ skippedStages: undefined, payment: undefined, startDate: undefined, canDelete: false });
  expect(workPartyLabel(work)).toBe('Stand-alone');
});

it.each([
  ['null', null],
  ['missing', undefined],
])('reads a work whose other fields are all %s', (_, empty) => {
  const { id, name, company_id, due_date, ...others } = bare;
  const sparse = Object.fromEntries(Object.keys(others).map((field) => [field, empty]));
  expect(toPlatformWork({ ...sparse, id, name, company_id, due_date })).toMatchObject({
    companyName: '',
    companies: [],
    owner: '',
    stage: 'request',
    value: 0,
    payment: undefined,
    documents: [],
    request: bare.request,
    offer: { status: 'draft', options: [] },
    activity: [],
    comments: [],
  });
});

it.each<[object, object | undefined]>([
  [{}, undefined],
  [
    { kind: 'items', items: null },
    { kind: 'items', items: [] },
  ],
  [
    { kind: 'items', items: [{ label: null, amount: 5 }] },
    { kind: 'items', items: [{ label: '', amount: 5 }] },
  ],
  [{ kind: 'milestone' }, { kind: 'milestone', milestones: [] }],
])('reads the plan %j', (payment, plan) => {
  expect(toPlatformWork({ ...bare, payment } as ApiWork).payment).toEqual(plan);
});

it('reads what belongs to a work', () => {
  const work = toPlatformWork({
    ...bare,
    company_id: 4,
    companies: [{ id: 4, name: 'Orvik', type: 'vendor' }],
    skipped_stages: ['request'],
    purchases: [{ id: 1, supplier_id: 6, status: 'Draft' }],
    activity: [
      { id: 2, at: 'x', actor: 'Ana', via: '', label: 'Sent', detail: null, visibility: 'secret', kind: 'note' },
    ],
    documents: [{ id: 3, company_id: 4, name: 'a.pdf', type: 'Contract', date: '2026-03-07', shared_with: [] }],
  });
  expect(work).toMatchObject({
    companyId: 'live-4',
    companies: [{ id: 'live-4', name: 'Orvik', type: 'customer' }],
    skippedStages: ['request'],
    purchases: [{ id: 'live-1', supplierId: 'live-6', supplierName: '', cost: 0, expectedDelivery: '—' }],
    activity: [{ id: '2', workId: 'live-12', via: undefined, detail: undefined, visibility: 'internal' }],
    documents: [{ id: '3', companyId: 'live-4', date: 'Mar 7', canDelete: false }],
  });
});

it('sends a file again with a fresh token when the first one has run out', async () => {
  const file = new File(['x'], 'a.pdf');
  const server = vi.fn<typeof fetch>().mockResolvedValueOnce(new Response(null, { status: 401 }));
  server.mockResolvedValueOnce(Response.json({ name: 'Mugs' }));
  vi.stubGlobal('fetch', server);
  expect(await extractWorkFile(file, async (fresh) => (fresh ? 'new' : 'old'), 'en')).toEqual({ name: 'Mugs' });
  const sent = server.mock.calls.map(([, ask]) => ({
    token: new Headers(ask?.headers).get('Authorization'),
    file: ask?.body instanceof FormData && ask.body.get('file'),
  }));
  expect(sent).toEqual([
    { token: 'Bearer old', file },
    { token: 'Bearer new', file },
  ]);
  vi.unstubAllGlobals();
});
