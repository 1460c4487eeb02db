import type { ApiPurchaseOrder } from '../../src/purchasing/purchase-api.ts';
import { nameOf, type PurchaseOrder } from '../data/business.ts';
import { demand } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { refuse } from '../routing/answers.ts';
import { type Call, records } from '../routing/records.ts';

const { routes, find, answer } = records<PurchaseOrder, ApiPurchaseOrder>({
  path: '/purchase-orders',
  noun: 'purchase order',
  all: ({ purchaseOrders }) => purchaseOrders,
  see: 'view_purchase_orders',
  manage: 'manage_purchase_orders',
  canDelete: (_, { status }) => status === 'Draft' || status === 'Sent',
  show(c, { owners, guests, visibility, ...row }) {
    const { companies, works } = businessOf(c.var.organization);
    return { ...row, supplier_name: nameOf(companies, row.supplier_id), work_name: nameOf(works, row.work_id) };
  },
});

function step(c: Call, from: string[], to: string) {
  const order = find(c);
  demand(c, 'manage_purchase_orders', 'change purchase orders');
  if (!from.includes(order.status)) refuse(409, `This order is already ${order.status.toLowerCase()}.`);
  order.status = to;
  return order;
}

export const purchaseOrders = routes
  .post('/purchase-orders/:id{\\d+}/send', (c) => {
    const order = step(c, ['Draft'], 'Sent');
    const numbers = businessOf(c.var.organization).purchaseOrders.map(({ number }) => Number(number?.slice(3)) || 0);
    order.number ||= `PO-${Math.max(100, ...numbers) + 1}`;
    return c.json(answer(c, order));
  })
  .post('/purchase-orders/:id{\\d+}/confirm', (c) => c.json(answer(c, step(c, ['Sent'], 'Confirmed'))))
  .post('/purchase-orders/:id{\\d+}/receive', (c) => {
    const partial = c.req.query('partial') === 'true';
    return c.json(answer(c, step(c, ['Confirmed', 'Partial'], partial ? 'Partial' : 'Received')));
  });
