import { confirmDelete } from '../../kit/pop-ups/ask';
import { forgetTyped } from '../../kit/use-typed';
import { capitalised } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import {
  deletePurchaseOrder,
  deletePurchaseRequest,
  purchaseOrderAction,
  purchaseRequestAction,
  putPurchaseOrderAccess,
  putPurchaseRequestAccess,
  receivePurchaseOrder,
} from '../../purchasing/purchase-api';
import {
  approveSampleRequest,
  confirmSampleOrder,
  receiveSampleOrder,
  rejectSampleRequest,
  sendSampleOrder,
} from '../../purchasing/sample-purchases';
import type { RecordAction } from '../../records/record-action';
import type { PlatformData } from '../../state/data';
import { liveNumber } from '../../state/ids';
import { type AccessPatch, type Shared, withAccess } from '../../state/sharing';
import { reload, showAndReload } from '../lists/loader';
import { showNotice } from '../notice';
import { correct } from '../place/go';
import type { Place } from '../place/place';
import type { ListName, Workspace } from '../state';
import { approveForPayment, billDeletion } from './bills';
import { invoiceDeletion, invoicePanelFor } from './invoices';
import { changeSample, succeeds, tokenFor } from './requests';

type Send = (id: number, getToken: TokenGetter) => Promise<unknown>;

type RecordList = 'invoices' | 'bills' | 'purchaseOrders' | 'purchaseRequests';

type Deletion = {
  noun: string;
  send: Send;
  /** The field of the place that names the open record of this kind. */
  selection: Extract<keyof Place, `selected${string}Id`>;
  list: RecordList;
};

async function deleteRecordWithConfirm(w: Workspace, id: string, { noun, send, selection, list }: Deletion) {
  const getToken = tokenFor(w, id);
  if (!getToken || !(await confirmDelete(`this ${noun}`))) return;
  if (!(await succeeds(w, send(liveNumber(id), getToken)))) return;
  // Replaces the history entry, so that Back does not lead to the deleted record.
  if (w.getState().place[selection] === id) correct(w, { [selection]: null });
  forgetTyped(`${noun} ${id}`);
  showAndReload(w, list, (rows) => rows.filter((row) => row.id !== id) as typeof rows);
  showNotice(w, `${capitalised(noun)} deleted`, 'success');
}

type Change = {
  send: Send;
  lists: ListName[];
  notice: string;
  /** Changes a record of the sample workspace. */
  sample: (data: PlatformData, id: string) => PlatformData;
  sampleNotice?: string;
};

async function changeRecord(w: Workspace, id: string, { send, lists, notice, sample, sampleNotice = notice }: Change) {
  const getToken = tokenFor(w, id);
  if (!getToken) {
    changeSample(w, (data) => sample(data, id));
    return showNotice(w, sampleNotice, 'success');
  }
  if (!(await succeeds(w, send(liveNumber(id), getToken)))) return;
  reload(w, ...lists);
  showNotice(w, notice, 'success');
}

/** Carries out what a list or a detail asks for. Notices show once the server has agreed. Never rejects. */
export async function runRecordAction(w: Workspace, action: RecordAction): Promise<void> {
  const { id } = action;
  switch (action.type) {
    case 'delete_invoice':
      return deleteRecordWithConfirm(w, id, {
        noun: 'invoice',
        send: invoiceDeletion(w, id),
        selection: 'selectedInvoiceId',
        list: 'invoices',
      });
    case 'send_invoice':
    case 'remind_invoice':
    case 'mark_invoice_paid':
      return w.setState({ invoicePanel: invoicePanelFor(w.getState().data, action.type, id) });
    case 'delete_bill':
      return deleteRecordWithConfirm(w, id, {
        noun: 'bill',
        send: billDeletion(w, id),
        selection: 'selectedBillId',
        list: 'bills',
      });
    case 'approve_bill': {
      const getToken = tokenFor(w, id);
      const bill = w.getState().lists.bills.value.find((one) => one.id === id);
      if (getToken && bill) await succeeds(w, approveForPayment(w, bill, action.anyway ?? false, getToken));
      return;
    }
    case 'delete_po':
      return deleteRecordWithConfirm(w, id, {
        noun: 'purchase order',
        send: deletePurchaseOrder,
        selection: 'selectedPurchaseOrderId',
        list: 'purchaseOrders',
      });
    case 'delete_pr':
      return deleteRecordWithConfirm(w, id, {
        noun: 'purchase request',
        send: deletePurchaseRequest,
        selection: 'selectedPurchaseRequestId',
        list: 'purchaseRequests',
      });
    case 'approve_pr':
      return changeRecord(w, id, {
        send: (number, getToken) => purchaseRequestAction(number, 'approve', getToken),
        // An approval drafts an order.
        lists: ['purchaseRequests', 'purchaseOrders'],
        notice: 'Purchase request approved',
        sample: approveSampleRequest,
        sampleNotice: 'Purchase request approved — PO drafted',
      });
    case 'reject_pr':
      return changeRecord(w, id, {
        send: (number, getToken) => purchaseRequestAction(number, 'reject', getToken),
        lists: ['purchaseRequests'],
        notice: 'Purchase request rejected',
        sample: rejectSampleRequest,
      });
    case 'send_po':
      return changeRecord(w, id, {
        send: (number, getToken) => purchaseOrderAction(number, 'send', getToken),
        lists: ['purchaseOrders'],
        notice: 'Purchase order sent',
        sample: sendSampleOrder,
      });
    case 'confirm_po':
      return changeRecord(w, id, {
        send: (number, getToken) => purchaseOrderAction(number, 'confirm', getToken),
        lists: ['purchaseOrders'],
        notice: 'PO marked confirmed',
        sample: confirmSampleOrder,
      });
    case 'receive_po':
      return changeRecord(w, id, {
        send: (number, getToken) => receivePurchaseOrder(number, getToken, action.mode),
        lists: ['purchaseOrders'],
        notice: action.mode === 'full' ? 'Marked received' : 'Partial receipt recorded',
        sample: (data) => receiveSampleOrder(data, id, action.mode),
      });
  }
}

const purchaseAccessSaver =
  (list: 'purchaseOrders' | 'purchaseRequests', put: typeof putPurchaseOrderAccess) =>
  async (w: Workspace, id: string, patch: AccessPatch) => {
    const getToken = tokenFor(w, id);
    const { teamMembers } = w.getState().data;
    const shared = <Row extends Shared & { id: string }>(row: Row) =>
      row.id === id ? withAccess(row, patch, teamMembers) : row;
    if (!getToken) return changeSample(w, (data) => ({ ...data, [list]: data[list].map(shared) }));
    if (!(await succeeds(w, put(liveNumber(id), patch, getToken)))) return;
    showAndReload(w, list, (rows) => rows.map(shared) as typeof rows);
  };

export const savePurchaseOrderAccess = purchaseAccessSaver('purchaseOrders', putPurchaseOrderAccess);
export const savePurchaseRequestAccess = purchaseAccessSaver('purchaseRequests', putPurchaseRequestAccess);
