import { expect, it } from 'vitest';
import { asked, openWorkspace, refuseOnce, settled, standIn } from '../../../tests/open-workspace';
import type { BillOperations } from '../../bills/detail/use-bill-steps';
import type { PlatformBill } from '../../state/bill';
import { liveNumber } from '../../state/ids';
import { billOperations } from './bills';

type Take = (operations: BillOperations, shown: PlatformBill) => Promise<unknown> | undefined;

it.each<[string, PlatformBill['status'], Take]>([
  ['approved', 'Needs Approval', ({ onApproveBill }, shown) => onApproveBill?.(shown, true)],
  ['paid', 'Ready to Pay', ({ onPayBill }, shown) => onPayBill?.(shown)],
  ['marked as paid', 'Ready to Pay', ({ onMarkBillPaid }, shown) => onMarkBillPaid?.(shown)],
])('a bill is %s only with the amount that was shown', async (_, status, take) => {
  const { w } = await openWorkspace('ana@x.co', '/app/money?section=bills');
  const { server, lists } = w.getState();
  const bill = lists.bills.value.find((one) => one.status === status);
  if (!server || !bill) throw new Error('The demo data has no such bill');
  const amountNow = () => w.getState().lists.bills.value.find(({ id }) => id === bill.id)?.amount;
  const operations = billOperations(w, w.getState(), server.getToken);
  const writes = () => asked.filter((request) => request.startsWith('POST /bills/'));

  const seen = { ...bill, amount: bill.amount - 1 };
  w.setState({ lists: { ...lists, bills: { ...lists.bills, value: [seen] } } });
  await expect(take(operations, seen)).rejects.toThrow('This bill has changed since you opened it.');
  expect([amountNow(), writes()]).toEqual([bill.amount, []]);

  await settled();
  refuseOnce(`GET /bills/${liveNumber(bill.id)}`);
  await expect(take(operations, bill)).rejects.toThrow('Out of order.');
  expect(writes()).toEqual([]);

  await take(operations, bill);
  expect(writes()).toHaveLength(1);
});

it('claims no email to the vendor when the answer to a request for changes was lost', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money?section=bills');
  const { server, lists } = w.getState();
  const bill = lists.bills.value.find(({ status }) => status === 'Ready to Pay');
  if (!server || !bill) throw new Error('The demo data has no such bill');
  standIn.next(`POST /api/bills/${liveNumber(bill.id)}/request-changes`, 'lost');
  const message = { note: '', to: 'ida@x.co', cc: '', copy_self: false, subject: '', message: 'Why?' };
  await billOperations(w, w.getState(), server.getToken).onAskBillChanges?.(bill.id, message);
  expect(w.getState().notice?.message).toBe('The bill is Needs Review. Ask the vendor whether the email arrived.');
});
