import { expect, it } from 'vitest';
import { workPartyLabel } from '../state/work-updates';
import { type ApiWork, toPlatformWork } from './work-api';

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
  request: {
    summary: '',
    productsNeeded: [],
    quantity: '',
    budget: '',
    targetDelivery: '',
    requirements: [],
    attachments: [],
    customerNotes: '',
    aiUnderstanding: '',
    sources: [],
  },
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
