/*
 * Calls the endpoints for purchase orders and requests, and turns their rows into the records that
 * the screens use. The mapping functions replace missing fields, so the lists and drawers need not
 * handle null. Functions that change data take the server's numeric ids, not the prefixed ones of
 * the mapped records. The writes defined here also pass a check that reads the full list again and
 * looks for the effect, since a single record is found by its id in that list.
 */
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { holds } from '../lib/requests/holds';
import { apiChange, apiCreate, apiRemove, rowOf } from '../lib/requests/writes';
import type { Sparse } from '../lib/sparse';
import { accessSaver, readListed } from '../records/sharing/access-api';
import type { PurchaseOrder, PurchaseRequest } from '../state/data';
import { linkedId, liveId } from '../state/ids';
import { type ApiSharing, fromApiAccessRecord } from '../state/sharing';

/**
 * The fields that both kinds share. A purchase can stand without any work, so those two may be
 * absent or null.
 */
type ApiPurchase = ApiSharing & {
  id: number;
  supplier_id: number;
  supplier_name: string | null;
  work_id?: number | null;
  work_name?: string | null;
};

export type ApiPurchaseOrder = ApiPurchase & {
  /** Empty for a draft. */
  number?: string | null;
  items: string;
  quantity: string;
  cost: number;
  delivery_date?: string | null;
  status: string;
};

export type ApiPurchaseRequest = ApiPurchase & {
  requester?: string | null;
  owner_name?: string | null;
  description: string;
  estimated_cost: number;
  reason: string;
  required_date?: string | null;
  approval_status: string;
};

/**
 * Ids turn into prefixed strings: 5 becomes "live-5", and a missing work id becomes an empty
 * string. The work name uses `||`, so an empty one also becomes a dash, whereas a missing supplier
 * name stays an empty text.
 */
const purchaseFromApi = (row: ApiPurchase) => ({
  ...fromApiAccessRecord(row),
  id: liveId(row.id),
  supplierId: liveId(row.supplier_id),
  supplierName: row.supplier_name ?? '',
  workId: linkedId(row.work_id),
  workName: row.work_name || '—',
});

/**
 * A draft's number can be an empty string, so `||` is needed to show "Draft" instead. The cost
 * uses `??`, as a real 0 and a missing value both end as 0 anyway.
 */
export const purchaseOrderFromApi = (row: Sparse<ApiPurchaseOrder, 'items' | 'quantity' | 'cost'>): PurchaseOrder => ({
  ...purchaseFromApi(row),
  number: row.number || 'Draft',
  items: row.items ?? '',
  quantity: row.quantity ?? '',
  cost: row.cost ?? 0,
  deliveryDate: row.delivery_date || '—',
  status: row.status,
});

/**
 * The requester falls back to the owner's name and then to a dash, and an empty string is skipped
 * at each stage.
 */
export const purchaseRequestFromApi = (
  row: Sparse<ApiPurchaseRequest, 'description' | 'estimated_cost' | 'reason'>,
): PurchaseRequest => ({
  ...purchaseFromApi(row),
  requester: row.requester || row.owner_name || '—',
  description: row.description ?? '',
  estimatedCost: row.estimated_cost ?? 0,
  reason: row.reason ?? '',
  requiredDate: row.required_date || '—',
  approvalStatus: row.approval_status,
});

export const listPurchaseOrders = (getToken: TokenGetter) => apiGet<ApiPurchaseOrder[]>('/purchase-orders', getToken);
/**
 * The callback tells whether the order is still listed, so true means that the deletion has not
 * taken effect.
 */
export const deletePurchaseOrder = (id: number, getToken: TokenGetter) =>
  apiRemove(`/purchase-orders/${id}`, getToken, async () =>
    (await listPurchaseOrders(getToken)).some((row) => row.id === id),
  );

/**
 * The position is the rank of a status, so a new one must be inserted where it falls in the course
 * of an order. Draft and Cancelled are left out on purpose of the comparison: `indexOf` gives -1
 * for them, below every listed status.
 */
const ORDER_STATUSES = ['Sent', 'Confirmed', 'Partial', 'Received'];

/** Takes a step that brings the order to `status`. An order that has come further has taken it too. */
const advanceOrder = (id: number, action: string, status: string, getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `/purchase-orders/${id}/${action}`, undefined, getToken, {
    read: async () => rowOf(await listPurchaseOrders(getToken), id),
    // When confirming, the target rank is 1. An order already at Partial has rank 2 and counts as
    // done, while one still in Draft has -1 and does not.
    isDone: (order) => ORDER_STATUSES.indexOf(order.status) >= ORDER_STATUSES.indexOf(status),
  });

/**
 * Pairs each path segment with the status it leads to; the two must be kept in step.
 */
export const purchaseOrderAction = (id: number, action: 'send' | 'confirm', getToken: TokenGetter) =>
  advanceOrder(id, action, action === 'send' ? 'Sent' : 'Confirmed', getToken);
/**
 * The action goes into the path as written, which is how the partial mode brings its query string
 * along. Leaving out `mode` means a full receipt.
 */
export const receivePurchaseOrder = (id: number, getToken: TokenGetter, mode: 'full' | 'partial' = 'full') =>
  mode === 'partial'
    ? advanceOrder(id, 'receive?partial=true', 'Partial', getToken)
    : advanceOrder(id, 'receive', 'Received', getToken);
/**
 * Built once when the module loads, and shared by all callers.
 */
export const putPurchaseOrderAccess = accessSaver('/purchase-orders', 'owner_user_id', readListed('/purchase-orders'));

export const listPurchaseRequests = (getToken: TokenGetter) =>
  apiGet<ApiPurchaseRequest[]>('/purchase-requests', getToken);
export const createPurchaseRequest = (
  body: Pick<ApiPurchaseRequest, 'supplier_id' | 'description' | 'estimated_cost' | 'reason'> & {
    requester: string;
    work_id: number | null;
    required_date: string | null;
  },
  getToken: TokenGetter,
) =>
  apiCreate('/purchase-requests', body, getToken, {
    read: () => listPurchaseRequests(getToken),
    // The supplier and the description identify the new request, since its id is not known yet.
    // The cost, reason and dates are not compared.
    isLike: (row) => holds(row, { supplier_id: body.supplier_id, description: body.description }),
  });
export const deletePurchaseRequest = (id: number, getToken: TokenGetter) =>
  apiRemove(`/purchase-requests/${id}`, getToken, async () =>
    (await listPurchaseRequests(getToken)).some((row) => row.id === id),
  );
export const purchaseRequestAction = (
  id: number,
  action: 'approve' | 'reject',
  getToken: TokenGetter,
): Promise<unknown> =>
  apiChange('POST', `/purchase-requests/${id}/${action}`, undefined, getToken, {
    read: async () => rowOf(await listPurchaseRequests(getToken), id),
    // Compared by equality and not by rank, because approval and rejection are alternatives and
    // neither lies further along than the other.
    isDone: (row) => row.approval_status === (action === 'approve' ? 'Approved' : 'Rejected'),
  });
export const putPurchaseRequestAccess = accessSaver(
  '/purchase-requests',
  'owner_user_id',
  readListed('/purchase-requests'),
);
