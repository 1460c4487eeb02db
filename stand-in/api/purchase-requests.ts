import type { ApiPurchaseRequest } from '../../src/purchasing/purchase-api.ts';
import { nameOf, type PurchaseRequest } from '../data/business.ts';
import { type Decision, decidePurchase } from '../data/decisions.ts';
import { demand } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { invalid, read, refuse } from '../routing/answers.ts';
import { type Call, records } from '../routing/records.ts';

const { routes, find, answer } = records<PurchaseRequest, ApiPurchaseRequest>({
  path: '/purchase-requests',
  noun: 'purchase request',
  all: ({ purchaseRequests }) => purchaseRequests,
  see: 'view_purchase_requests',
  manage: 'manage_purchase_requests',
  show(c, { owners, guests, visibility, requested_at, ...row }) {
    const { companies, works } = businessOf(c.var.organization);
    return {
      ...row,
      supplier_name: nameOf(companies, row.supplier_id),
      work_name: nameOf(works, row.work_id),
      owner_name: owners[0]?.name,
    };
  },
});

function decide(c: Call, decision: Decision) {
  const request = find(c);
  demand(c, 'manage_purchase_requests', 'decide about purchase requests');
  if (request.approval_status !== 'Pending') refuse(409, 'Somebody has already decided about this.');
  decidePurchase(businessOf(c.var.organization), request, decision, c.var.person);
  return c.json(answer(c, request));
}

export const purchaseRequests = routes
  .post('/purchase-requests', async (c) => {
    demand(c, 'manage_purchase_requests', 'ask for purchases');
    const fields = await read(
      c,
      { supplier_id: 'number', description: 'string', estimated_cost: 'number' },
      { reason: 'string', requester: 'string', work_id: 'number', required_date: 'string' },
    );
    const { nextId, companies, purchaseRequests } = businessOf(c.var.organization);
    if (!companies.some(({ id }) => id === fields.supplier_id)) invalid('supplier_id', 'This vendor does not exist');
    const request: PurchaseRequest = {
      ...fields,
      reason: fields.reason ?? '',
      id: nextId(),
      owners: [c.var.person],
      guests: [],
      visibility: 'public',
      approval_status: 'Pending',
      requested_at: new Date().toISOString(),
    };
    purchaseRequests.unshift(request);
    return c.json(answer(c, request), 201);
  })
  .post('/purchase-requests/:id{\\d+}/approve', (c) => decide(c, 'approved'))
  .post('/purchase-requests/:id{\\d+}/reject', (c) => decide(c, 'rejected'));
