import { asksForDirectAch } from '../../bill-link/payment-note';
import {
  approveBill,
  deleteBill,
  getBill,
  markBillPaid,
  putBillAccess,
  requestBillChanges,
  startBillPayment,
  startBillRevise,
  voidBill,
} from '../../bills/bill-api';
import { type ApiBill, billFromApi } from '../../bills/bill-list';
import { billSteps } from '../../bills/bill-steps';
import type { BillOperations, BillWatcher } from '../../bills/detail/use-bill-steps';
import { paymentQuestion } from '../../bills/payment-question';
import { confirmVendorCompliance } from '../../companies/vendor-compliance';
import { askConfirm } from '../../kit/pop-ups/ask';
import type { TokenGetter } from '../../lib/requests/api';
import { asShown } from '../../lib/requests/same-record';
import { ifReadable } from '../../lib/requests/writes';
import { addComment, deleteComment, editComment } from '../../records/comments/comment-api';
import type { PlatformBill } from '../../state/bill';
import { weekdayDateLabel } from '../../state/day-labels';
import { isLiveId, liveNumber } from '../../state/ids';
import { type AccessPatch, withAccess } from '../../state/sharing';
import { showFound } from '../lists/change-list';
import { refreshRow, reload, showAndReload } from '../lists/loader';
import { showNotice } from '../notice';
import { navigationShell, personMay } from '../person';
import type { State, Workspace } from '../state';
import { settleRecordChat } from './record-chats';
import { mentionsIn, tokenFor, withFailureNotice } from './requests';

const findBill = (w: Workspace, id: string) => w.getState().lists.bills.value.find((bill) => bill.id === id);

/** Changes a bill at once, so that a step is not offered again while the list reloads behind it. */
const showBill = (w: Workspace, id: string, changes: Partial<PlatformBill>) =>
  showAndReload(w, 'bills', (bills) => bills.map((bill) => (bill.id === id ? { ...bill, ...changes } : bill)));

/** What people agree to, as the server has it now. A bill's own answer may leave out what its list tells. */
function agreedNow(answer: ApiBill, shown: PlatformBill) {
  const now = billFromApi(answer);
  return {
    supplierName: answer.supplier_name === undefined ? shown.supplierName : now.supplierName,
    amount: answer.amount === undefined ? shown.amount : now.amount,
    dueDate: answer.due_date === undefined ? shown.dueDate : now.dueDate,
    lines: answer.lines === undefined ? shown.lines : now.lines,
    evidence: answer.evidence === undefined ? shown.evidence : now.evidence,
    // A bill without a note may lack this field, so it must not keep an old one.
    notes: now.notes,
    status: now.status,
  };
}
/** A bill in the list may lack some of it. */
type Agreed = Partial<ReturnType<typeof agreedNow>>;

/** What people see of a bill: its paper, and the steps that are left. Its lines and files may come in any order. */
const seenOf = (bill: Agreed) => [
  bill.supplierName,
  bill.amount,
  bill.dueDate,
  bill.notes,
  bill.lines?.map(({ description, amount }) => `${description.trim()}: ${amount}`).sort(),
  bill.evidence?.map(({ filename }) => filename).sort(),
  billSteps(bill, false),
];

/** A vendor can revise a bill while somebody looks at it. Rejects if it is not what was shown, and then shows it. */
const checkBill = (w: Workspace, shown: PlatformBill, getToken: TokenGetter, onChanged?: BillWatcher) =>
  asShown<Agreed>({
    shown,
    async read() {
      // Whoever sees a bill in the list may be refused the bill itself. The server then decides about the press.
      const answer = await ifReadable(getBill(liveNumber(shown.id), getToken));
      return answer && agreedNow(answer, shown);
    },
    sees: seenOf,
    show(now) {
      showFound(w, 'bills', shown.id, now);
      onChanged?.({ ...shown, ...now });
    },
    what: 'This bill',
  });

/** Deletes a bill that is still as it was shown when "Delete" was pressed. */
export function billDeletion(w: Workspace, id: string) {
  const shown = findBill(w, id);
  return async (number: number, getToken: TokenGetter) => {
    if (shown) await checkBill(w, shown, getToken);
    await deleteBill(number, getToken);
  };
}

/** The bills with a payment under way. The bill's page can't keep this: it may be closed and opened meanwhile. */
const paying = new Set<string>();

async function payBill(w: Workspace, shown: PlatformBill, getToken: TokenGetter) {
  const { id, supplierId: vendor } = shown;
  if (paying.has(id)) return;
  paying.add(id);
  try {
    const answer = isLiveId(vendor) ? await confirmVendorCompliance(liveNumber(vendor), getToken, 'Pay') : 'unasked';
    if (!answer) return;
    // One question is enough, unless the vendor wants the money elsewhere.
    const isConfirmed = answer !== 'unasked' && !asksForDirectAch(shown);
    if (!isConfirmed && !(await askConfirm(paymentQuestion(shown)))) return;
    await checkBill(w, shown, getToken);
    const { status, expected_on } = await startBillPayment(liveNumber(id), getToken);
    if (status === 'paid') {
      showBill(w, id, { status: 'Paid' });
      return showNotice(w, 'Bill paid.', 'success');
    }
    showBill(w, id, { status: 'Payment Processing', paymentExpectedOn: expected_on ?? undefined });
    const notice = expected_on
      ? `Payment processing. Expected to clear around ${weekdayDateLabel(expected_on)} (an estimate; the bank decides).`
      : 'Payment processing. The vendor is paid when the bank debit clears.';
    showNotice(w, notice, 'success');
  } finally {
    paying.delete(id);
  }
}

export async function approveForPayment(w: Workspace, shown: PlatformBill, anyway: boolean, getToken: TokenGetter) {
  await checkBill(w, shown, getToken);
  await approveBill(liveNumber(shown.id), anyway, getToken);
  showBill(w, shown.id, { status: 'Ready to Pay' });
  showNotice(w, anyway ? 'Bill approved with exception' : 'Bill approved for payment');
}

/** The operations on a bill that the person's permissions allow. */
export function billOperations(
  w: Workspace,
  person: Pick<State, 'server' | 'navigationPreview'>,
  getToken: TokenGetter,
): BillOperations {
  const isMember = navigationShell(person) === 'workspace';
  const mayManage = personMay(person, 'manage_bills');
  const operations: BillOperations = {};
  if (isMember && personMay(person, 'approve_bills')) {
    operations.onApproveBill = (shown, anyway) => approveForPayment(w, shown, anyway, getToken);
  }
  if (personMay(person, 'manage_payments')) {
    operations.onPayBill = (shown) => payBill(w, shown, getToken);
    operations.onMarkBillPaid = async (shown) => {
      await checkBill(w, shown, getToken);
      await markBillPaid(liveNumber(shown.id), getToken);
      showBill(w, shown.id, { status: 'Paid' });
      showNotice(w, 'Bill marked paid.', 'success');
    };
  }
  if (mayManage) {
    operations.onVoidBill = async (shown, message, onChanged) => {
      await checkBill(w, shown, getToken, onChanged);
      await voidBill(liveNumber(shown.id), message, getToken);
      showBill(w, shown.id, { status: 'Voided' });
      showNotice(w, 'Bill voided.');
    };
    operations.onStartBillRevise = async (id) => {
      const link = await startBillRevise(liveNumber(id), getToken);
      reload(w, 'bills');
      return link;
    };
  }
  if (mayManage && isMember) {
    operations.onAskBillChanges = async (shown, message, onChanged) => {
      await checkBill(w, shown, getToken, onChanged);
      const { isMailed, reason } = await requestBillChanges(liveNumber(shown.id), message, getToken);
      showBill(w, shown.id, { status: 'Needs Review' });
      const notice = isMailed
        ? 'Asked for changes — email sent and bill is Needs Review.'
        : `The bill is Needs Review. ${reason ?? 'Ask the vendor whether the email arrived.'}`;
      showNotice(w, notice);
    };
  }
  return operations;
}

/** Rejects when the server refuses, so that a change of many bills can count its failures. */
export async function saveBillAccess(w: Workspace, id: string, patch: AccessPatch) {
  const getToken = tokenFor(w, id);
  if (!getToken) throw new Error('A request can be shared once its bill has arrived');
  await withFailureNotice(w, putBillAccess(liveNumber(id), patch, getToken));
  const shown = findBill(w, id);
  void settleRecordChat(w, 'bill', id, shown?.number);
  if (shown) showBill(w, id, withAccess(shown, patch, w.getState().data.teamMembers));
}

export function billComments(w: Workspace, billId: string, getToken: TokenGetter) {
  const read = async () => {
    const shown = findBill(w, billId);
    const { comments, activity } = billFromApi(await getBill(liveNumber(billId), getToken));
    return shown ? { ...shown, comments, activity } : null;
  };
  const refreshed = (request: Promise<unknown>) => request.then(() => void refreshRow(w, 'bills', billId, read));
  return {
    onAddComment: (id: string, text: string) =>
      refreshed(addComment('bill', liveNumber(id), text, getToken, mentionsIn(w, text))),
    onEditComment: (id: number, text: string) =>
      refreshed(withFailureNotice(w, editComment(id, text, getToken, mentionsIn(w, text)))),
    onDeleteComment: (id: number) => refreshed(withFailureNotice(w, deleteComment(id, getToken))),
  };
}
