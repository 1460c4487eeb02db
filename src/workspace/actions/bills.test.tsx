import { beforeEach, expect, it, vi } from 'vitest';
import { day } from '../../../stand-in/demo-data/days.ts';
import { asked, openWorkspace, refuseOnce, settled, standIn } from '../../../tests/open-workspace';
import type { BillSubmitBody } from '../../bill-link/bill-link-api';
import type { ApiBill } from '../../bills/bill-list';
import type { BillOperations } from '../../bills/detail/use-bill-steps';
import type { ApiAddressFields } from '../../records/address/address-fields';
import type { PlatformBill } from '../../state/bill';
import { liveNumber } from '../../state/ids';
import { reload } from '../lists/loader';
import { billOperations } from './bills';
import { runRecordAction } from './record-actions';

type Take = (operations: BillOperations, shown: PlatformBill) => Promise<unknown> | undefined;
const MESSAGE = { note: '', to: 'ida@x.co', cc: '', copy_self: false, subject: '', message: 'Why?' };
const confirm = vi.fn((_: string) => true);
beforeEach(() => {
  confirm.mockClear();
  vi.stubGlobal('confirm', confirm);
});

/** The operations on the demo's first bill with this status. */
async function openBill(status: PlatformBill['status']) {
  const { w } = await openWorkspace('ana@x.co', '/app/money?section=bills');
  const { server, lists } = w.getState();
  const bill = lists.bills.value.find((one) => one.status === status);
  if (!server || !bill) throw new Error('The demo data has no such bill');
  return { w, bill, operations: billOperations(w, w.getState(), server.getToken) };
}

it.each<[string, PlatformBill['status'], Take]>([
  ['approved', 'Needs Approval', ({ onApproveBill }, shown) => onApproveBill?.(shown, true)],
  ['paid', 'Ready to Pay', ({ onPayBill }, shown) => onPayBill?.(shown)],
  ['marked as paid', 'Ready to Pay', ({ onMarkBillPaid }, shown) => onMarkBillPaid?.(shown)],
  ['voided', 'Ready to Pay', ({ onVoidBill }, shown) => onVoidBill?.(shown, MESSAGE, () => {})],
  ['sent back', 'Ready to Pay', ({ onAskBillChanges }, shown) => onAskBillChanges?.(shown, MESSAGE, () => {})],
])('a bill is %s only as it was shown', async (_, status, take) => {
  const { w, bill, operations } = await openBill(status);
  const { lists } = w.getState();
  const amountNow = () => w.getState().lists.bills.value.find(({ id }) => id === bill.id)?.amount;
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

it('a bill is marked as paid only with the payee, day, note, lines, files and status that were shown', async () => {
  const { bill, operations } = await openBill('Ready to Pay');
  const earlier: Partial<PlatformBill>[] = [
    { supplierName: 'Oak' },
    { dueDate: '2026-01-31' },
    { notes: 'Payment (Direct ACH):\nOld bank' },
    { lines: [{ id: 'bill-line-1', description: 'Shelves', amount: bill.amount }] },
    { evidence: [{ id: 1, filename: 'old.pdf' }] },
    { status: 'Needs Review' },
  ];
  for (const seen of earlier) {
    const marked = operations.onMarkBillPaid?.({ ...bill, ...seen });
    await expect(marked, JSON.stringify(seen)).rejects.toThrow('This bill has changed since you opened it.');
  }
});

/** What a vendor sends besides the bill: its number comes from the link, and the rest is about themselves. */
type Besides = 'number' | 'contact_name' | 'company_name' | keyof ApiAddressFields;
/** Another value for each thing that a vendor can change in a bill, and how the bill then shows it. */
const OTHER: Record<Exclude<keyof BillSubmitBody, Besides>, [sent: unknown, shown: Partial<PlatformBill>]> = {
  payment_terms: ['Net 7', { dueDate: day(7) }],
  notes: ['Call first', { notes: 'Call first' }],
  lines: [
    [{ description: 'Desk', amount: '12.00' }],
    { lines: [{ id: expect.any(String), description: 'Desk', amount: 12 }] },
  ],
};
it.each(Object.entries(OTHER))(
  'shows the %s of a revised bill before anybody pays it',
  async (field, [sent, shown]) => {
    const { w, bill, operations } = await openBill('Needs Approval');
    async function revise(changes: object) {
      const link = await operations.onStartBillRevise?.(bill.id);
      const texts = { contact_name: 'Ida', company_name: 'Oak', payment_terms: 'Net 30', notes: '' };
      const body = { ...texts, lines: [{ description: 'Shelves', amount: '12.00' }], ...changes };
      await fetch(`/bill-links/${link?.split('/').at(-1)}`, { method: 'POST', body: JSON.stringify(body) });
      reload(w, 'bills');
      await settled();
      return w.getState().lists.bills.value.find(({ id }) => id === bill.id) ?? bill;
    }
    const before = await revise({});
    expect(await revise({ [field]: sent })).toMatchObject(shown);
    await expect(operations.onMarkBillPaid?.(before)).rejects.toThrow('This bill has changed since you opened it.');
  },
);

/** Lets the server tell a single bill otherwise than in its list, where each bill has two lines and two files. */
function tellBills(tellOne: (bill: ApiBill) => Response) {
  const answerOf = fetch;
  const withRows = (bill: ApiBill): ApiBill => ({
    ...bill,
    lines: ['Shelves', 'Doors'].map((description, at) => ({ id: at, description, amount: 40 })),
    evidence: ['a.pdf', 'b.pdf'].map((filename, at) => ({ id: at, filename })),
  });
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await answerOf(path, ask);
    if (path === '/bills') return Response.json((await answer.json()).map(withRows));
    return /^\/bills\/\d+$/.test(path) ? tellOne(withRows(await answer.json())) : answer;
  });
}
const refusal = (status: number) => () => Response.json({ detail: 'Not now.' }, { status });

it.each<[string, Parameters<typeof tellBills>[0]]>([
  ['tells less than the list', ({ id, status, created_at }) => Response.json({ id, status, created_at })],
  [
    'tells its rows in another order',
    (bill) => Response.json({ ...bill, lines: bill.lines?.reverse(), evidence: bill.evidence?.reverse() }),
  ],
  ['is refused', refusal(403)],
])('a bill whose own answer %s is marked as paid at the first press', async (_, tellOne) => {
  tellBills(tellOne);
  const { w, bill, operations } = await openBill('Ready to Pay');
  await operations.onMarkBillPaid?.(bill);
  expect(w.getState().notice?.message).toBe('Bill marked paid.');
});

it('stops a payment once, and not again, when a bill has other lines than in the list', async () => {
  tellBills((bill) => Response.json({ ...bill, lines: null, visibility: undefined, payouts_ready: undefined }));
  const { w, bill, operations } = await openBill('Ready to Pay');
  const shown = () => w.getState().lists.bills.value.find(({ id }) => id === bill.id) ?? bill;
  const pay = async () => operations.onPayBill?.(shown());
  await expect(pay()).rejects.toThrow('This bill has changed since you opened it.');
  reload(w, 'bills');
  await settled();
  expect(shown()).toEqual({ ...bill, lines: [] });
  await pay();
  expect(w.getState().notice?.message).toMatch(/^Bill paid|^Payment processing/);
});

it('a bill that its vendor has raised meanwhile is deleted at the second press', async () => {
  const { w, bill } = await openBill('Ready to Pay');
  const { lists } = w.getState();
  const seen = { ...bill, amount: bill.amount - 1 };
  w.setState({ lists: { ...lists, bills: { ...lists.bills, value: [seen] } } });
  const remove = async () => {
    await runRecordAction(w, { type: 'delete_bill', id: bill.id });
    return w.getState().notice?.message;
  };
  expect(await remove()).toBe('This bill has changed since you opened it. Look at it again.');
  expect(await remove()).toBe('Bill deleted');
});

const ACH = 'Payment (Direct ACH):\nBank 7. Do not use the old account.';
const DOCUMENTS = /^Missing vendor documents/;
const PAYMENT = /^Pay \$3,060.00 to Oak & Iron\?/;
it.each([
  ['names amount and payee', 'Thank you!', '', [PAYMENT, /\n\nFinance pays this from the company bank/]],
  ['names the account too', ACH, '', [PAYMENT, /to their bank in Stripe, not to the account in the note/]],
  ['asks only for missing documents', '', undefined, [DOCUMENTS]],
  ['asks for both', ACH, undefined, [DOCUMENTS, PAYMENT]],
])('before it pays, "Pay" %s', async (_, notes, supplierId, expected) => {
  const { bill, operations } = await openBill('Ready to Pay');
  const shown = { ...bill, notes, amount: 3060, supplierName: 'Oak & Iron', supplierId: supplierId ?? bill.supplierId };
  await expect(operations.onPayBill?.(shown)).rejects.toThrow('This bill has changed');
  const questions = confirm.mock.calls.flat();
  for (const part of expected) expect(questions.join('\n')).toMatch(new RegExp(part, 'm'));
  expect(questions).toHaveLength(expected.includes(DOCUMENTS) ? expected.length : 1);
});

it('claims no email to the vendor when the answer to a request for changes was lost', async () => {
  const { w, bill, operations } = await openBill('Ready to Pay');
  standIn.next(`POST /api/bills/${liveNumber(bill.id)}/request-changes`, 'lost');
  await operations.onAskBillChanges?.(bill, MESSAGE, () => {});
  expect(w.getState().notice?.message).toBe('The bill is Needs Review. Ask the vendor whether the email arrived.');
});
