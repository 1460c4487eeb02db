/*
 * Carries out purchase steps on workspace data held in memory. Each step takes the whole data
 * object and returns the next one, passing it through helpers that record activity, notifications
 * and audit entries. Orders move through `advance`, which sets the status and then lets the step
 * add its own records; requests change through `decided`, and a completed approval also drafts an
 * order. The current status is not checked here, so callers must offer only the steps that fit it.
 */
import type { PlatformData, PurchaseOrder, PurchaseRequest } from '../state/data';
import { makeId } from '../state/ids';
import {
  addWorkActivity,
  appendAudit,
  currentUserName,
  dropAttention,
  JUST_NOW,
  pushNotification,
} from '../state/updates';

// What happens to a purchase of the sample workspace, where no server does it. An unknown id changes nothing.

const replaced = <Row extends { id: string }>(rows: Row[], id: string, changes: Partial<Row>) =>
  rows.map((row) => (row.id === id ? { ...row, ...changes } : row));

/** Gives an order its new status, and lets `record` note that in the workspace. */
function advance(
  data: PlatformData,
  id: string,
  status: string,
  record: (data: PlatformData, order: PurchaseOrder) => PlatformData,
) {
  // The lookup comes first, because the records made afterwards need the order's work and number.
  const order = data.purchaseOrders.find((one) => one.id === id);
  if (!order) return data;
  // `record` gets the updated data but the order as it was before, so that order's `status` is the
  // old one. The steps read only its work, number and supplier, which do not change.
  return record({ ...data, purchaseOrders: replaced(data.purchaseOrders, id, { status }) }, order);
}

export const sendSampleOrder = (data: PlatformData, id: string) =>
  advance(data, id, 'Sent', (sent, { workId, number, supplierName }) => {
    // From here on each helper gets the result of the one before. Passing `sent` again would drop
    // the records already added.
    let next = addWorkActivity(sent, workId, {
      actor: currentUserName(data),
      label: 'Purchase order sent',
      detail: number,
      kind: 'po_sent',
      visibility: 'supplier',
    });
    next = pushNotification(next, {
      kind: 'supplier_reply',
      title: 'PO sent',
      body: `${number} sent to ${supplierName}`,
      workId,
    });
    next = appendAudit(next, {
      action: 'PO sent',
      objectType: 'purchase_order',
      objectLabel: number,
      after: 'Sent',
      source: 'user',
    });
    // Aims at the attention items of the same work whose main action mentions a PO, in upper or
    // lower case.
    return dropAttention(next, (item) => item.workId === workId && /po/i.test(item.primaryAction));
  });

/**
 * The activity names the supplier as the actor and not the current user, because confirming is the
 * supplier's part. Unlike sending, this step adds no audit entry.
 */
export const confirmSampleOrder = (data: PlatformData, id: string) =>
  advance(data, id, 'Confirmed', (confirmed, { workId, number, supplierName }) => {
    const next = addWorkActivity(confirmed, workId, {
      actor: supplierName,
      label: 'Supplier confirmed PO',
      detail: number,
      kind: 'po_confirmed',
      visibility: 'supplier',
    });
    return pushNotification(next, {
      kind: 'po_confirmed',
      title: 'PO confirmed',
      body: `${supplierName} confirmed ${number}`,
      workId,
    });
  });

/**
 * Only the status tells a partial receipt from a full one; no received quantity is stored. The
 * activity is internal, whereas those for sending and confirming are visible to the supplier.
 */
export const receiveSampleOrder = (data: PlatformData, id: string, mode: 'full' | 'partial') =>
  advance(data, id, mode === 'full' ? 'Received' : 'Partial', (received, { workId, number }) =>
    addWorkActivity(received, workId, {
      actor: currentUserName(data),
      label: mode === 'full' ? 'Goods received' : 'Partial receipt recorded',
      detail: number,
      kind: 'receiving',
      visibility: 'internal',
    }),
  );

/**
 * Changes the request alone. Its approval sits in a separate list, which `approveSampleRequest`
 * updates itself.
 */
const decided = (data: PlatformData, id: string, approvalStatus: string): PlatformData => ({
  ...data,
  purchaseRequests: replaced(data.purchaseRequests, id, { approvalStatus }),
});

export function rejectSampleRequest(data: PlatformData, id: string) {
  const request = data.purchaseRequests.find((one) => one.id === id);
  if (!request) return data;
  // `request` is the copy found before the change, which is enough here as only its work and
  // description are read.
  return addWorkActivity(decided(data, id, 'Rejected'), request.workId, {
    actor: currentUserName(data),
    label: 'Purchase request rejected',
    detail: request.description,
    kind: 'approval',
    visibility: 'internal',
  });
}

/** Marks a request approved, and drafts its order. */
function draftOrder(data: PlatformData, request: PurchaseRequest) {
  const { supplierId, supplierName, workId, workName } = request;
  // The request's description becomes the order's items, and its estimate the cost. Requests hold
  // no quantity, hence the dash. The number runs from PO-300 to PO-389: a random 0.5 gives 45 and
  // so PO-345. Numbers can repeat, so orders must be found by `id`.
  const order: PurchaseOrder = {
    id: makeId('po'),
    supplierId,
    supplierName,
    workId,
    workName,
    number: `PO-${300 + Math.floor(Math.random() * 90)}`,
    items: request.description,
    quantity: '—',
    cost: request.estimatedCost,
    deliveryDate: request.requiredDate,
    status: 'Draft',
  };
  // Sets the request's status and adds the order in one object, so the activity is recorded on
  // data that has both. The new order goes to the front of the list.
  const next = { ...decided(data, request.id, 'Approved'), purchaseOrders: [order, ...data.purchaseOrders] };
  return addWorkActivity(next, workId, {
    actor: currentUserName(data),
    label: 'Purchase request approved — PO drafted',
    detail: order.number,
    kind: 'po_created',
    visibility: 'internal',
  });
}

/** Approves the first step of the request's approval. The order is drafted when no other step is waiting. */
export function approveSampleRequest(data: PlatformData, id: string) {
  const request = data.purchaseRequests.find((one) => one.id === id);
  if (!request) return data;
  // Only an approval that is still pending counts, so one that was settled earlier is not opened
  // again.
  const approval = data.approvals.find(
    ({ objectType, objectId, status }) => objectType === 'purchase_request' && objectId === id && status === 'pending',
  );
  // With no approval waiting, there are no steps to go through: the request is approved and its
  // order drafted at once.
  if (!approval) {
    return appendAudit(draftOrder(data, request), {
      action: 'Purchase request approved',
      objectType: 'purchase_request',
      objectLabel: request.description,
      source: 'user',
    });
  }

  const { workId, objectLabel } = approval;
  // Only the first step changes; the others are kept as they are. Setting `comment` to undefined
  // clears one left on that step, and `as const` keeps the status a literal type instead of a
  // plain string.
  const steps = approval.steps.map((step, at) =>
    at === 0 ? { ...step, status: 'approved' as const, decidedAt: JUST_NOW, comment: undefined } : step,
  );
  // One step that has just been approved leaves nothing pending, so the approval is approved. With
  // two, the second is still pending, and so is the whole.
  const status = steps.some((step) => step.status === 'pending') ? 'pending' : 'approved';
  let next: PlatformData = { ...data, approvals: replaced(data.approvals, approval.id, { steps, status }) };
  // Starts from `next` and not from `data`, or the updated approval would be lost.
  if (status === 'approved') next = draftOrder(next, request);
  next = pushNotification(next, {
    kind: 'approval_completed',
    title: 'Approval approved',
    body: objectLabel,
    workId,
    approvalId: approval.id,
  });
  next = appendAudit(next, {
    action: 'Approval approved',
    objectType: 'purchase_request',
    objectLabel,
    after: 'approved',
    source: 'user',
  });
  return dropAttention(
    next,
    (item) => (item.workId === workId && /approv/i.test(item.primaryAction)) || /waiting/i.test(item.event),
  );
}
