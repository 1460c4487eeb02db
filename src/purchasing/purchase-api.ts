import { apiDelete, apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { accessSaver } from '../records/sharing/access-api';
import type { PurchaseOrder, PurchaseRequest } from '../state/data';
import { linkedId, liveId } from '../state/ids';
import { type ApiSharing, fromApiAccessRecord } from '../state/sharing';

type ApiPurchase = ApiSharing & {
  id: number;
  supplier_id: number;
  supplier_name: string;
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

const purchaseFromApi = (row: ApiPurchase) => ({
  ...fromApiAccessRecord(row),
  id: liveId(row.id),
  supplierId: liveId(row.supplier_id),
  supplierName: row.supplier_name,
  workId: linkedId(row.work_id),
  workName: row.work_name || '—',
});

export const purchaseOrderFromApi = (row: ApiPurchaseOrder): PurchaseOrder => ({
  ...purchaseFromApi(row),
  number: row.number || 'Draft',
  items: row.items,
  quantity: row.quantity,
  cost: row.cost,
  deliveryDate: row.delivery_date || '—',
  status: row.status,
});

export const purchaseRequestFromApi = (row: ApiPurchaseRequest): PurchaseRequest => ({
  ...purchaseFromApi(row),
  requester: row.requester || row.owner_name || '—',
  description: row.description,
  estimatedCost: row.estimated_cost,
  reason: row.reason,
  requiredDate: row.required_date || '—',
  approvalStatus: row.approval_status,
});

export const listPurchaseOrders = (getToken: TokenGetter) => apiGet<ApiPurchaseOrder[]>('/purchase-orders', getToken);
export const deletePurchaseOrder = (id: number, getToken: TokenGetter) =>
  apiDelete<void>(`/purchase-orders/${id}`, getToken);
export const purchaseOrderAction = (id: number, action: 'send' | 'confirm', getToken: TokenGetter) =>
  apiPost(`/purchase-orders/${id}/${action}`, undefined, getToken);
export const receivePurchaseOrder = (id: number, getToken: TokenGetter, mode: 'full' | 'partial' = 'full') =>
  apiPost(`/purchase-orders/${id}/receive${mode === 'partial' ? '?partial=true' : ''}`, undefined, getToken);
export const putPurchaseOrderAccess = accessSaver('/purchase-orders');

export const listPurchaseRequests = (getToken: TokenGetter) =>
  apiGet<ApiPurchaseRequest[]>('/purchase-requests', getToken);
export const createPurchaseRequest = (
  body: Pick<ApiPurchaseRequest, 'supplier_id' | 'description' | 'estimated_cost' | 'reason'> & {
    requester: string;
    work_id: number | null;
    required_date: string | null;
  },
  getToken: TokenGetter,
) => apiPost<ApiPurchaseRequest>('/purchase-requests', body, getToken);
export const deletePurchaseRequest = (id: number, getToken: TokenGetter) =>
  apiDelete<void>(`/purchase-requests/${id}`, getToken);
export const purchaseRequestAction = (id: number, action: 'approve' | 'reject', getToken: TokenGetter) =>
  apiPost(`/purchase-requests/${id}/${action}`, undefined, getToken);
export const putPurchaseRequestAccess = accessSaver('/purchase-requests');
