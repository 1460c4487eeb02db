import { confirmDelete } from '../../kit/pop-ups/ask';
import type { Saving } from '../../kit/use-saving';
import { openBlob, saveBlobToDevice } from '../../lib/device/save-file';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError, describeApiError } from '../../lib/requests/api-error';
import { getBillingSchedule } from '../../work/billing/billing-api';
import { approveInvoice, deleteInvoice, downloadInvoicePdf, getInvoice, patchInvoice } from '../invoice-api';
import type { InvoiceRecord } from '../invoice-record';
import { type InvoiceFile, type Refusal, setRemindersStopped, withPaymentAccount } from './detail-api';
import { contentKey, pendingSteps, viewOf } from './invoice-facts';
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

/**
 * Call before sending or approving: an invoice never goes out without a receiving account, if there is one. Until it is
 * issued, a colleague can change it, and nobody may issue or approve what they have not seen.
 */
export async function ensurePaymentAccount({ invoice, getToken, show }: Detail) {
  const ready = await withPaymentAccount(invoice.id, getToken);
  show(ready);
  if (viewOf(invoice) !== 'issued' && contentKey(ready) !== contentKey(invoice)) {
    throw new Error('This invoice has changed since you opened it. Look at it again.');
  }
  return ready;
}

/** Keeps the buttons busy until a decision's new status shows. If this read fails, the next reload says so. */
const showNewStatus = ({ invoice, getToken, show }: Detail) => getInvoice(invoice.id, getToken).then(show, () => {});

export const approveMilestone = (detail: Detail, decide: () => unknown) =>
  detail.saving.save(async () => {
    await decide();
    await showNewStatus(detail);
  });

export const approve = (detail: Detail) =>
  detail.saving.save(async () => {
    const ready = await ensurePaymentAccount(detail);
    await reloadingOnConflict(detail, approveInvoice(ready.id, detail.getToken, ready.updated_at));
    await showNewStatus(detail);
    const isLast = pendingSteps(ready).length <= 1;
    reportMoved(detail, isLast ? 'Invoice approved and issued' : 'Approved — sent to the next approver');
  });

export async function confirmDeleteInvoice({ invoice, getToken, saving, onChanged, onToast, onBack }: Detail) {
  if (!(await confirmDelete(`this invoice for ${invoice.company_name}`))) return;
  await saving.save(async () => {
    await deleteInvoice(invoice.id, getToken);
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

export const chooseAccount = ({ invoice, getToken, saving, show }: Detail, account: number, onSaved: () => void) =>
  saving.save(async () => {
    show(await patchInvoice(invoice.id, { stripe_account_row_id: account }, getToken));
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
