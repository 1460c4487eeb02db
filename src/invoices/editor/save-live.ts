import { deleteFile, HAS_NEWER_VERSION } from '../../files/file-api';
import { askConfirm } from '../../kit/pop-ups/ask';
import { parseDateInputValue } from '../../lib/formats/loose-date';
import { pluralize } from '../../lib/formats/plural';
import { editsOf } from '../../lib/is-equal';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { looksSame, saveOver } from '../../lib/requests/same-record';
import { isLiveId, liveId, liveNumber } from '../../state/ids';
import type { InvoiceLine } from '../../state/ledger';
import { agreedOf } from '../detail/invoice-facts';
import { dueDateGoingOut } from '../due-date';
import { createInvoice, getInvoice, patchInvoice, submitInvoice } from '../invoice-api';
import { type InvoiceChanges, invoiceLinesToApi, invoicePayloadToApi, isFilled } from '../invoice-payload';
import type { InvoiceRecord } from '../invoice-record';
import { attachmentChanges, toStoredEntry } from './attachments';
import type { Editor, Opened } from './editor';
import { attachToInvoice, resolveBillingContact } from './editor-api';
import { formOf, type InvoiceForm, storedDueDate } from './invoice-form';
import { billDiscountPercent } from './lines/invoice-lines';
import { unreadableField } from './lines/unreadable-field';

export const NO_CUSTOMER = 'Choose a customer before saving.';
export const NO_CUSTOMER_TO_REPEAT = 'Choose the customer first.';
export const NO_LINES = 'Add at least one line item before submitting.';
export const OPTIONS_LOADING = 'Payment options are still loading.';

/** The body of an invoice, but for its contact. */
const bodyOf = ({ settings }: Editor, form: InvoiceForm, lines: InvoiceLine[]) =>
  invoicePayloadToApi({
    ...settings.linksOf(form),
    lines: invoiceLinesToApi(lines, form.taxExempt, form.taxRate),
    terms: form.terms,
    dueDate: storedDueDate(form),
    companyId: liveNumber(form.companyId),
    currency: form.currency,
    customerPo: form.poNumber,
    notes: form.notes,
    billDiscountPct: billDiscountPercent(form.showDiscount, form.discountPercent),
    templateId: settings.templateId ?? undefined,
    workId: isLiveId(form.workId) ? liveNumber(form.workId) : undefined,
    linkedFileIds: attachmentChanges(form.attachments, []).linkedFileIds,
  });

/** The body of a new invoice. Making it may create the billing contact. */
export const payloadOf = async (editor: Editor, lines: InvoiceLine[], getToken: TokenGetter) => ({
  ...bodyOf(editor, editor.form, lines),
  contact_id: await resolveBillingContact(editor, getToken),
});

/** The account that was chosen out of several, unless the invoice has it. It is set on an invoice that exists. */
export function accountOf({ form, settings }: Editor): InvoiceChanges | undefined {
  const { accountId, storedAccountId } = form;
  if (settings.accounts.length < 2 || accountId === null || accountId === storedAccountId) return;
  return { stripe_account_row_id: accountId };
}

/** What the person has changed on a saved invoice: a colleague may have changed the other fields meanwhile. */
async function changesOf(
  editor: Editor,
  opened: Opened,
  lines: InvoiceLine[],
  getToken: TokenGetter,
): Promise<InvoiceChanges> {
  const { form } = editor;
  const before = formOf(opened.choices, form);
  const keepsContact = form.contactId === before.contactId && form.contactEmail === before.contactEmail;
  const changes: InvoiceChanges = editsOf(bodyOf(editor, form, lines), bodyOf(editor, before, opened.lines));
  if (!keepsContact) changes.contact_id = await resolveBillingContact(editor, getToken);
  return { ...changes, ...accountOf(editor) };
}

const withChanges = (invoice: InvoiceRecord, { lines, ...changes }: InvoiceChanges): InvoiceRecord => ({
  ...invoice,
  ...changes,
  lines: lines ? lines.map((line, id) => ({ id, ...line, amount: line.amount ?? null })) : invoice.lines,
});

/** Changes a saved invoice. `stored` is how the server has it now. */
async function changeInvoice(
  editor: Editor,
  opened: Opened,
  stored: InvoiceRecord,
  lines: InvoiceLine[],
  getToken: TokenGetter,
) {
  const changes = await changesOf(editor, opened, lines, getToken);
  const contact = changes.contact_id !== undefined && { contact_email: editor.form.contactEmail };
  const saved = await saveOver<InvoiceRecord, InvoiceRecord>({
    shown: opened.invoice,
    typed: { ...withChanges(opened.invoice, changes), ...contact },
    parts: { linked_file_ids: (id: number) => id },
    read: async () => stored,
    send({ linked_file_ids }) {
      if (Object.keys(changes).length === 0) return Promise.resolve(stored);
      const links = changes.linked_file_ids && { linked_file_ids: linked_file_ids ?? [] };
      return patchInvoice(stored.id, { ...changes, ...links }, getToken);
    },
    show: (merged) => editor.openInvoice(stored, undefined, merged),
    what: 'this invoice',
  });
  editor.setOpened({ invoice: saved, choices: editor.form, lines });
  return saved;
}

/**
 * Each finished step shows in the form at once, so that a save after a failure does only what remains. Resolves to the
 * names of the files that stay, because somebody has added a newer version since.
 */
async function syncInvoiceAttachments({ form, opened, change }: Editor, invoiceId: number, getToken: TokenGetter) {
  const { upload, remove } = attachmentChanges(form.attachments, form.storedFileIds);
  for (const { id, file } of upload) {
    const stored = await attachToInvoice(file, invoiceId, getToken);
    change(({ attachments, storedFileIds }) => ({
      attachments: attachments.map((entry) => (entry.id === id ? toStoredEntry(stored) : entry)),
      storedFileIds: [...storedFileIds, stored.id],
    }));
  }
  const kept: string[] = [];
  for (const fileId of remove) {
    try {
      await deleteFile(fileId, getToken);
      change(({ storedFileIds }) => ({ storedFileIds: storedFileIds.filter((id) => id !== fileId) }));
    } catch (failure) {
      if (!(failure instanceof ApiError) || failure.code !== HAS_NEWER_VERSION) throw failure;
      kept.push(opened?.choices.attachments.find((entry) => entry.fileId === fileId)?.name ?? 'A file');
    }
  }
  return kept;
}

function refusalOf(editor: Editor, formLines: InvoiceLine[], submit: boolean) {
  const { form, settings } = editor;
  const email = form.contactEmail.trim();
  const payment = openPayment(editor);
  if (!settings.hasServerCustomer) return NO_CUSTOMER;
  if (payment?.hasDraft)
    return `“${payment.label}” has its draft already. “Create drafts” makes those of the other payments.`;
  const unreadable = unreadableField(editor, formLines);
  if (unreadable) return unreadable;
  if (email && !email.includes('@')) return 'Enter a contact email';
  if (!settings.areOptionsLoaded) return OPTIONS_LOADING;
  if (!submit) return;
  if (settings.accounts.length > 1 && form.accountId === null) return 'Choose which account receives this invoice.';
  if (!formLines.some(isFilled)) return NO_LINES;
}

/** The contract that a new invoice was filled from. A saved invoice no longer belongs to its other payments. */
const openPlan = ({ invoiceId, reading }: Editor) => (invoiceId === null ? reading?.plan : undefined);

/** The payment of a contract that a new invoice is going to bill. */
function openPayment(editor: Editor) {
  const plan = openPlan(editor);
  return plan?.payments.find(({ id }) => id === plan.openId);
}

/** A save stores one invoice, so the person is asked about the other payments of the contract that are ticked. */
async function isMeantAlone(editor: Editor, submit: boolean) {
  const plan = openPlan(editor);
  const ticked = plan?.payments.filter(({ isTicked }) => isTicked) ?? [];
  const others = ticked.filter(({ id }) => id !== plan?.openId).map(({ label }) => label);
  if (others.length === 0) return true;
  const verb = submit ? 'Submit' : 'Save';
  return askConfirm({
    title: `${verb} only this invoice?`,
    message: `This leaves out ${others.join(', ')}. “Create ${pluralize(ticked.length, 'draft')}” makes one of each.`,
    confirmLabel: `${verb} only this one`,
    tone: 'accent',
  });
}

/** The editor of an invoice that goes out today. Refuses a due date that has passed. */
export function goingOut(editor: Editor): Editor {
  const { form } = editor;
  const dueDate = dueDateGoingOut({ terms: form.terms, due_date: storedDueDate(form) });
  return { ...editor, form: { ...form, customDueDate: parseDateInputValue(dueDate) } };
}

type SaveOptions = {
  submit: boolean;
  /** Called when a new invoice exists but a later step failed. The next save must change it, not create another. */
  onHalfSaved: (invoiceId: number) => void;
};

export async function saveLiveInvoice(editor: Editor, formLines: InvoiceLine[], { submit, onHalfSaved }: SaveOptions) {
  const { host, opened, getToken } = editor;
  const refusal = refusalOf(editor, formLines, submit);
  if (refusal) return editor.setError(refusal);
  if (!getToken || !(await isMeantAlone(editor, submit))) return;
  const account = accountOf(editor);

  editor.save(async () => {
    const sent = submit ? goingOut(editor) : editor;
    const stored = opened && (await getInvoice(opened.invoice.id, getToken));
    const isNew = !stored;
    const hasNews = stored && !looksSame(agreedOf(stored), agreedOf(opened.invoice));
    // The server may refuse the save for what a colleague has done, so the page behind shows it first.
    if (hasNews) host.onLiveChanged([stored]);
    let saved = stored
      ? await changeInvoice(sent, opened, stored, formLines, getToken)
      : await createInvoice(await payloadOf(sent, formLines, getToken), getToken);
    if (submit && hasNews) {
      host.onLiveChanged([saved]);
      editor.openInvoice(saved);
      throw new Error('A colleague has changed this invoice. Check it, then submit it again.');
    }
    const { id } = saved;
    let kept: string[] = [];
    try {
      kept = await syncInvoiceAttachments(editor, id, getToken);
      if (isNew && account) saved = await patchInvoice(id, account, getToken);
      if (submit) saved = await submitInvoice(id, getToken);
    } catch (failure) {
      const payment = openPayment(editor);
      if (payment) editor.markPayment(payment.id, { isTicked: false, hasDraft: true });
      if (isNew) onHalfSaved(id);
      throw failure;
    } finally {
      host.onLiveChanged([saved]);
    }
    host.onOpenInvoice(liveId(id));
    const doneAsDraft = isNew ? 'Draft saved' : 'Draft updated';
    const done = submit ? 'Invoice submitted' : doneAsDraft;
    host.onToast(kept.length > 0 ? `${done}. Still attached, with a newer version: ${kept.join(', ')}` : done);
    host.onClose();
  });
}

/** On a saved invoice, the choice is saved at once. */
export function chooseReceivingAccount({ host, invoiceId, getToken, change, setError }: Editor, accountId: number) {
  change({ accountId });
  setError(null);
  if (invoiceId === null || !getToken) return;
  patchInvoice(invoiceId, { stripe_account_row_id: accountId }, getToken).then(
    (saved) => {
      change({ storedAccountId: accountId });
      host.onLiveChanged([saved]);
    },
    (failure) => setError((failure instanceof Error && failure.message) || 'The account could not be saved'),
  );
}
