/*
 * Fits purchase orders to the shared list and drawer. An order's status decides the tone of its
 * pill and, through `stepsOf`, the actions on offer; the menu and the drawer both ask that
 * function, so they differ in wording and order but not in what can be done. `ORDERS` holds the
 * fixed texts, columns and accessors. The exported component passes its own props to the list and
 * again to the drawer, so a step taken in either place reaches the same `onAction`.
 */
import { type PillTone, StatusPill } from '../kit/StatusPill';
import { formatShortDate } from '../lib/formats/dates';
import { formatMoney } from '../lib/formats/money';
import type { PurchaseOrder } from '../state/data';
import { PurchaseDrawer, type PurchaseDrawerProps } from './PurchaseDrawer';
import { type PurchaseKind, PurchaseList, type PurchaseListProps, type PurchaseStep } from './PurchaseList';

/**
 * A status that is not named here, such as Draft, falls through to the neutral tone.
 */
function purchaseOrderStatusTone(status: string): PillTone {
  if (status === 'Received') return 'success';
  if (status === 'Cancelled') return 'danger';
  if (status === 'Partial' || status === 'Sent') return 'warning';
  return status === 'Confirmed' ? 'accent' : 'neutral';
}
const pill = ({ status }: PurchaseOrder) => <StatusPill tone={purchaseOrderStatusTone(status)}>{status}</StatusPill>;

/** An order's next steps. The row's menu and the drawer name and order the receipts differently. */
function stepsOf({ id, status }: PurchaseOrder, place: 'menu' | 'drawer'): PurchaseStep[] {
  // Closes over the order's id, so the receipts below differ only in label and mode.
  const receive = (label: string, mode: 'full' | 'partial'): PurchaseStep => ({
    label,
    action: { type: 'receive_po', id, mode },
  });
  const part = receive('Partial receipt', 'partial');
  switch (status) {
    case 'Draft':
      return [{ label: 'Send', action: { type: 'send_po', id } }];
    case 'Sent':
      return [{ label: 'Confirm', action: { type: 'confirm_po', id } }];
    case 'Confirmed':
      // The order matters in the drawer, where the first step becomes the primary button: full
      // receipt leads there, while the menu starts with the partial one.
      return place === 'menu' ? [part, receive('Receive', 'full')] : [receive('Mark received', 'full'), part];
    case 'Partial':
      // After a partial receipt only the full one is offered, whatever the place.
      return [receive(place === 'menu' ? 'Receive rest' : 'Mark received', 'full')];
    // Received, cancelled and unknown statuses have no next step. The drawer then shows its row of
    // buttons only if the order can be deleted.
    default:
      return [];
  }
}

const ORDERS: PurchaseKind<PurchaseOrder> = {
  title: 'Purchase Orders',
  subtitle: 'Orders sent to suppliers, tracked from draft to receipt',
  noun: 'purchase order',
  emptyDetail: 'Purchase orders you send to suppliers will show here.',
  searchPlaceholder: 'Search number, supplier, items…',
  statuses: ['Draft', 'Sent', 'Confirmed', 'Received'],
  statusOf: ({ status }) => status,
  // The status is among the searched texts, so typing it is another way to reach orders in Partial
  // or Cancelled, which have no filter option of their own.
  searchedTexts: ({ number, supplierName, items, status }) => [number, supplierName, items, status],
  nameOf: ({ number }) => number,
  columns: [
    { key: 'number', label: 'Number', cell: ({ number }) => number, width: 96 },
    { key: 'supplier', label: 'Supplier', cell: ({ supplierName }) => supplierName, width: 160 },
    {
      key: 'items',
      label: 'Items',
      cell: ({ items }) => <span className="block truncate">{items || '—'}</span>,
      width: 200,
    },
    { key: 'cost', label: 'Cost', cell: ({ cost }) => formatMoney(cost), align: 'right', width: 88 },
    { key: 'delivery', label: 'Delivery', cell: ({ deliveryDate }) => formatShortDate(deliveryDate), width: 96 },
    { key: 'status', label: 'Status', cell: pill, width: 104 },
  ],
  // Deletion depends on the order's own right and not on its status. Without that right the entry
  // is a falsy value, which the list passes through without adding a click handler.
  menuSteps: (order) => [
    ...stepsOf(order, 'menu'),
    order.canDelete && { label: 'Delete', action: { type: 'delete_po', id: order.id }, danger: true },
  ],
};

/**
 * Uses the delivery text as stored, so an order without a date reads "Delivery —". The table
 * column formats the same field as a short date.
 */
const card = (order: PurchaseOrder) => ({
  title: order.number,
  amount: formatMoney(order.cost),
  meta: [order.supplierName, order.items || '—', `Delivery ${order.deliveryDate}`],
  status: pill(order),
});

/**
 * `order` is taken out of the props because the shared drawer expects it as `record`; the
 * remaining props pass through untouched. The pill and the steps are worked out from the order on
 * each render, so both move on with its status.
 */
const PurchaseOrderDrawer = ({ order, ...inputs }: PurchaseDrawerProps & { order: PurchaseOrder }) => (
  <PurchaseDrawer
    {...inputs}
    record={order}
    noun={ORDERS.noun}
    title={order.number}
    subtitle={order.supplierName}
    status={pill(order)}
    facts={[
      { label: 'Items', value: order.items },
      { label: 'Quantity', value: order.quantity },
      { label: 'Cost', value: formatMoney(order.cost) },
      { label: 'Delivery', value: order.deliveryDate },
    ]}
    steps={stepsOf(order, 'drawer')}
    deleteType="delete_po"
  />
);

export const PurchaseOrdersList = (props: PurchaseListProps) => (
  <PurchaseList
    {...props}
    kind={ORDERS}
    rows={props.data.purchaseOrders}
    card={card}
    drawer={(order, onClose) => <PurchaseOrderDrawer {...props} order={order} onClose={onClose} />}
  />
);
