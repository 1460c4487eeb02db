/*
 * Runs the purchase steps of the sample workspace, from a submitted request to a partial receipt.
 * Each case starts from the seed with its approval rules and orders emptied, so the result depends
 * on the approvers given and any order found was drafted by the test. Every step returns the next
 * data object, which is fed to the following one.
 */
import { expect, it } from 'vitest';
import { submitPurchaseRequest } from '../state/approval-updates';
import { PLATFORM_SEED } from '../state/sample/seed';
import {
  approveSampleRequest,
  confirmSampleOrder,
  receiveSampleOrder,
  rejectSampleRequest,
  sendSampleOrder,
} from './sample-purchases';

/**
 * Submits a request and returns the data with its id. It reads the first request in the list, so
 * it relies on a new one being put at the front.
 */
function requested(...approvers: string[]) {
  const fields = { requester: 'Ana', supplierId: 's', supplierName: 'Oak Mill', description: 'Boards', reason: '' };
  const data = submitPurchaseRequest(
    { ...PLATFORM_SEED, approvalRules: [], purchaseOrders: [] },
    { ...fields, estimatedCost: 50, workId: PLATFORM_SEED.works[0]?.id ?? '', workName: '', requiredDate: '—' },
    approvers.map((approverName) => ({ approverName, required: true })),
  );
  return { data, id: data.purchaseRequests[0]?.id ?? '' };
}

// With one approver, the first approval settles the request and drafts an order. With two, the
// second step still waits, so the request stays Pending and no order exists.
it.each([
  [[], 'Approved', 1],
  [['Bo'], 'Approved', 1],
  [['Bo', 'Cy'], 'Pending', 0],
])('approving a request with the approvers %j leaves it %s', (approvers, status, orders) => {
  const { data, id } = requested(...approvers);
  const next = approveSampleRequest(data, id);
  expect([next.purchaseRequests[0]?.approvalStatus, next.purchaseOrders.length]).toEqual([status, orders]);
});

it('an order goes from draft to receipt, and its work tells each step', () => {
  const { data, id } = requested();
  const drafted = approveSampleRequest(data, id);
  const orderId = drafted.purchaseOrders[0]?.id ?? '';
  // Reads from the inside out: sent, confirmed, then received in part.
  const next = receiveSampleOrder(confirmSampleOrder(sendSampleOrder(drafted, orderId), orderId), orderId, 'partial');
  expect(next.purchaseOrders).toMatchObject([{ status: 'Partial', items: 'Boards', cost: 50 }]);
  // The newest activity comes first, so the steps appear in reverse. The slice leaves out what the
  // work had recorded before.
  expect(next.works[0]?.activity.slice(0, 4).map(({ kind }) => kind)).toEqual([
    'receiving',
    'po_confirmed',
    'po_sent',
    'po_created',
  ]);
  // `toBe` compares identity: an unknown id must give back the very same object, not an equal
  // copy.
  expect(rejectSampleRequest(data, 'unknown')).toBe(data);
});
