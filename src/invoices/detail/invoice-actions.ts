import { useState } from 'react';
import { askConfirm, confirmDelete } from '../../kit/pop-ups/ask';
import type { Saving } from '../../kit/use-saving';
import { forgetTyped } from '../../kit/use-typed';
import { openBlob, saveBlobToDevice } from '../../lib/device/save-file';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError, describeApiError } from '../../lib/requests/api-error';
import { asShown } from '../../lib/requests/same-record';
import { ifThere } from '../../lib/requests/writes';
import { fullDayLabel } from '../../state/day-labels';
import { liveId } from '../../state/ids';
import { getBillingSchedule } from '../../work/billing/billing-api';
import { dueDateGoingOut, isDueDatePassed } from '../due-date';
import {
  type ApprovalMail,
  approveInvoice,
  deleteInvoice,
  downloadInvoicePdf,
  getInvoice,
  patchInvoice,
  submitInvoice,
} from '../invoice-api';
import type { InvoiceRecord } from '../invoice-record';
import { type InvoiceFile, type Refusal, setRemindersStopped, withPaymentAccount } from './detail-api';
import { agreedOf, pendingSteps } from './invoice-facts';
import type { MailKind } from './invoice-mail';

export type OpenDialog =
  | { is: 'mail'; kind: MailKind }
  | { is: 'ask-approval' }
  | { is: 'decision'; refusal: Refusal; target: 'invoice' | 'milestone' }
  | { is: 'payment' }
  | { is: 'void' };

/** The loaded invoice, and the ways in which its views and dialogs report to the screen. */
export type Detail = InvoiceFile & {
  getToken: TokenGetter;
  canManage: boolean;
  /** Runs the actions that have no dialog, one at a time. Its error is the screen's error line. */
  saving: Saving<'delete'>;
  open: (dialog: OpenDialog) => void;
  /** Shows the invoice that a write has answered with. */
  show: (invoice: InvoiceRecord) => void;
  reload: () => void;
  onChanged: () => void;
  onApprovalsChanged: () => void;
  /** `onToast` and `onBack` do nothing once another record is shown. */
  onToast: (message: string) => void;
  onBack: () => void;
};

/** Reports a step that has moved the invoice through its approval. */
export function reportMoved({ reload, onChanged, onApprovalsChanged, onToast }: Detail, message: string) {
  reload();
  onChanged();
  onApprovalsChanged();
  onToast(message);
}

/** A conflict means that the invoice has changed elsewhere, so the screen loads that change. */
export const reloadingOnConflict = <Answer>({ reload }: Detail, request: Promise<Answer>) =>
  request.catch((failure) => {
    if (failure instanceof ApiError && failure.status === 409) reload();
    throw failure;
  });

/** Call before a step that can't be taken back. It fails once if a colleague has changed what the person `sees`. */
export const ensureShown = (
  { invoice, getToken, show }: Detail,
  sees: (invoice: InvoiceRecord) => unknown = agreedOf,
  read: () => Promise<InvoiceRecord | null> = () => getInvoice(invoice.id, getToken),
) => asShown({ shown: invoice, read, sees, show, what: 'This invoice' });

/**
 * Call before sending or approving: it gives the invoice its receiving account, if there is one. Without the right to
 * change the invoice, it is only read: one that names no account is paid to the primary one.
 */
export async function ensurePaymentAccount(detail: Detail) {
  const { invoice, getToken, canManage } = detail;
  const prepare = canManage ? withPaymentAccount : getInvoice;
  const ready = await ensureShown(detail, agreedOf, () => prepare(invoice.id, getToken));
  detail.show(ready);
  return ready;
}

/** A dialog goes by the invoice on which it was opened: what a reload has changed behind it was not seen. */
export function useOpenedOn(detail: Detail): Detail {
  const [invoice, setInvoice] = useState(detail.invoice);
  return {
    ...detail,
    invoice,
    show(now) {
      setInvoice(now);
      detail.show(now);
    },
  };
}

/** Opens the e-mail that submits a draft. A due date that has passed is refused before anything is typed. */
export const openSubmission = ({ invoice, saving, open }: Detail, dialog: OpenDialog) =>
  saving.save(() => {
    dueDateGoingOut(invoice);
    open(dialog);
  });

/** Submits a draft with the due date that it has today, or asks again for the approval of one that waits for it. */
export async function submit(detail: Detail, invoice: InvoiceRecord, mail?: ApprovalMail) {
  const { id, status, updated_at } = invoice;
  if (status === 'in_review') return submitInvoice(id, detail.getToken, mail, updated_at);
  const due_date = dueDateGoingOut(invoice);
  if (due_date !== invoice.due_date) detail.show(await patchInvoice(id, { due_date }, detail.getToken));
  return submitInvoice(id, detail.getToken, mail);
}

/** Keeps the buttons busy until a decision's new status shows. If this read fails, the next reload says so. */
const showNewStatus = ({ invoice, getToken, show }: Detail) => getInvoice(invoice.id, getToken).then(show, () => {});

/** An invoice in review can't be edited, and its due date may have passed since it was submitted. */
const mayIssue = async (invoice: InvoiceRecord) =>
  !isDueDatePassed(invoice) ||
  askConfirm({
    title: 'Issue it past its due date?',
    message: `This invoice is due on ${fullDayLabel(invoice.due_date ?? '')}. Its reminders for the days before today are skipped.`,
    confirmLabel: 'Approve and issue',
    tone: 'accent',
  });

export async function approveMilestone(detail: Detail, decide: () => unknown) {
  if (!(await mayIssue(detail.invoice))) return;
  await detail.saving.save(async () => {
    await ensureShown(detail);
    await decide();
    await showNewStatus(detail);
  });
}

export async function approve(detail: Detail) {
  const isLast = pendingSteps(detail.invoice).length <= 1;
  if (isLast && !(await mayIssue(detail.invoice))) return;
  await detail.saving.save(async () => {
    const ready = await ensurePaymentAccount(detail);
    await reloadingOnConflict(detail, approveInvoice(ready.id, detail.getToken, ready.updated_at));
    await showNewStatus(detail);
    reportMoved(detail, isLast ? 'Invoice approved and issued' : 'Approved — sent to the next approver');
  });
}

export async function confirmDeleteInvoice(detail: Detail) {
  const { invoice, getToken, saving, onChanged, onToast, onBack } = detail;
  const client = invoice.company_name?.trim();
  if (!(await confirmDelete(client ? `this invoice for ${client}` : 'this invoice'))) return;
  await saving.save(async () => {
    await ensureShown(detail, agreedOf, () => ifThere(getInvoice(invoice.id, getToken)));
    await deleteInvoice(invoice.id, getToken);
    forgetTyped(`invoice ${liveId(invoice.id)}`);
    onChanged();
    onToast('Invoice deleted');
    onBack();
  }, 'delete');
}

export async function openInvoicePdf({ invoice, getToken, saving, onToast }: Detail, how: 'view' | 'save') {
  const name = `${invoice.number || `draft-${invoice.id}`}.pdf`;
  saving.setError(null);
  try {
    const file = await downloadInvoicePdf(invoice.id, getToken);
    const place = how === 'save' ? await saveBlobToDevice(file, name) : await openBlob(file, name);
    if (place) onToast(`Saved ${name} to ${place}`);
  } catch (failure) {
    saving.setError(describeApiError(failure));
  }
}

export const setReminderSchedule = ({ invoice, getToken, saving, show, onToast }: Detail, stop: boolean) =>
  saving.save(async () => {
    show(await setRemindersStopped(invoice.id, stop, getToken));
    onToast(stop ? 'Reminders stopped' : 'Reminders resumed');
  });

export const chooseAccount = (detail: Detail, account: number, onSaved: () => void) =>
  detail.saving.save(async () => {
    await ensureShown(detail, ({ stripe_account_row_id }) => stripe_account_row_id);
    detail.show(await patchInvoice(detail.invoice.id, { stripe_account_row_id: account }, detail.getToken));
    onSaved();
  });

/** The label of the milestone after a paid invoice's own, if that milestone has yet to be billed. */
export async function nextMilestoneLabel({ id, billing_event_id, work_id }: InvoiceRecord, getToken: TokenGetter) {
  if (!billing_event_id || !work_id) return null;
  const events = (await getBillingSchedule(work_id, getToken).catch(() => null))?.events ?? [];
  const own = events.findIndex(({ invoice_id }) => invoice_id === id);
  const next = own < 0 ? undefined : events[own + 1];
  return next?.invoice_status === 'draft' || next?.invoice_status === 'scheduled' ? next.label : null;
}
