/*
 * Checks how API rows become the records that the screens use: ids gain a prefix, and missing
 * values turn into a dash, an empty text or zero.
 */
import { expect, it } from 'vitest';
import { purchaseOrderFromApi, purchaseRequestFromApi } from './purchase-api';

const purchase = { id: 5, supplier_id: 6, supplier_name: 'Promo', owner_user_id: 7, can_delete: true };

it('reads purchase orders and requests', () => {
  // The empty number comes back as "Draft", because an empty string counts as missing there.
  const order = { ...purchase, number: '', items: 'Mugs', quantity: '200', cost: 80, status: 'Draft' };
  expect(purchaseOrderFromApi(order)).toMatchObject({
    id: 'live-5',
    number: 'Draft',
    supplierId: 'live-6',
    workId: '',
    workName: '—',
    deliveryDate: '—',
    ownerUserId: '7',
    canDelete: true,
  });
  // Null is a possible answer for these fields, and must not reach the screens.
  const empty = { ...order, supplier_name: null, items: null, quantity: null, cost: null, access: null };
  expect(purchaseOrderFromApi(empty)).toMatchObject({ supplierName: '', items: '', quantity: '', cost: 0, access: [] });
  const request = { ...purchase, description: 'Mugs', estimated_cost: 80, reason: '', approval_status: 'Pending' };
  // The row has no requester, so the owner's name stands in.
  expect(purchaseRequestFromApi({ ...request, work_id: 12, work_name: 'Gifts', owner_name: 'Ana' })).toMatchObject({
    requester: 'Ana',
    workId: 'live-12',
    workName: 'Gifts',
    estimatedCost: 80,
    requiredDate: '—',
    approvalStatus: 'Pending',
  });
});
