import { expect, it } from 'vitest';
import { holdAnswer, openWorkspace } from '../../../tests/open-workspace';
import { saveBillAccess } from './bills';
import { savePurchaseOrderAccess, savePurchaseRequestAccess } from './record-actions';
import { saveWorkAccess } from './works';

it.each([
  ['bills', saveBillAccess, '/api/bills'],
  ['works', saveWorkAccess, '/api/works'],
  ['purchaseOrders', savePurchaseOrderAccess, '/api/purchase-orders'],
  ['purchaseRequests', savePurchaseRequestAccess, '/api/purchase-requests'],
] as const)('shows the new access of %s before they are loaded again', async (list, save, path) => {
  const { w } = await openWorkspace('ana@x.co', '/app/work?orders=purchase_orders');
  const rows = () => w.getState().lists[list].value;
  const id = rows().find((row) => /^live-\d+$/.test(row.id) && row.visibility !== 'private')?.id ?? '';
  const release = holdAnswer(`GET ${path}`);
  await save(w, id, { visibility: 'private', access: [] });
  expect(rows().find((row) => row.id === id)?.visibility).toBe('private');
  release();
});
