import type { ProposedInvoice } from '../../contracts/contract-draft';
import { deleteFile } from '../../files/file-api';
import { localIsoDate } from '../../lib/formats/dates';
import { editsOf } from '../../lib/is-equal';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { holds } from '../../lib/requests/holds';
import { samePress } from '../../lib/requests/presses';
import { looksSame } from '../../lib/requests/same-record';
import { isLiveId, liveId, liveNumber } from '../../state/ids';
import type { InvoiceLine } from '../../state/ledger';
import { agreedOf } from '../detail/invoice-facts';
import { createInvoice, getInvoice, patchInvoice, submitInvoice } from '../invoice-api';
import {
  type InvoiceChanges,
  type InvoiceLinePayload,
  invoiceLinesToApi,
  invoicePayloadToApi,
  isFilled,
} from '../invoice-payload';
import type { InvoiceRecord } from '../invoice-record';
import { attachmentChanges, toStoredEntry } from './attachments';
import type { Editor, Opened } from './editor';
import { attachToInvoice, resolveBillingContact } from './editor-api';
import { dueDateOf, formOf, type InvoiceForm } from './invoice-form';
import { billDiscountPercent } from './lines/invoice-lines';
import { unreadableField } from './lines/unreadable-field';
import { draftsCreated, proposalInvoiceLines } from './reading-rules';

export const NO_LINES = 'Add at least one line item before submitting.';
const OPTIONS_LOADING = 'Payment options are still loading.';

type Contents = { terms: string; dueDate: string; lines: InvoiceLinePayload[] };

const contentsOf = (form: InvoiceForm, lines: InvoiceLine[]): Contents => ({
  terms: form.terms,
  dueDate: localIsoDate(dueDateOf(form)),
  lines: invoiceLinesToApi(lines, form.taxExempt, form.taxRate),
});

/** The body of an invoice, but for its contact. */
const bodyOf = ({ settings }: Editor, form: InvoiceForm, contents: Contents) =>
  invoicePayloadToApi({
    ...contents,
    ...settings.linksOf(form),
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
const payloadOf = async (editor: Editor, contents: Contents, getToken: TokenGetter) => ({
  ...bodyOf(editor, editor.form, contents),
  contact_id: await resolveBillingContact(editor, getToken),
});

/** The account that was chosen out of several, unless the invoice has it. It is set on an invoice that exists. */
const accountOf = ({ form: { accountId, storedAccountId }, settings: { accounts } }: Editor) =>
  accounts.length > 1 && accountId !== null && accountId !== storedAccountId && { stripe_account_row_id: accountId };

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
  return {
    ...editsOf(bodyOf(editor, form, contentsOf(form, lines)), bodyOf(editor, before, contentsOf(before, opened.lines))),
    ...(!keepsContact && { contact_id: await resolveBillingContact(editor, getToken) }),
    ...accountOf(editor),
  };
}

/** A link that either side has added stays, and one that either side has removed goes. */
function mergedLinks(opened: InvoiceRecord, stored: InvoiceRecord, mine: number[]) {
  const before = opened.linked_file_ids ?? [];
  const theirs = stored.linked_file_ids ?? [];
  const isKept = (id: number) => !before.includes(id) || (mine.includes(id) && theirs.includes(id));
  return [...new Set([...theirs, ...mine])].filter(isKept);
}

/** Changes a saved invoice. `stored` is how the server has it now. */
async function changeInvoice(
  editor: Editor,
  opened: Opened,
  stored: InvoiceRecord,
  lines: InvoiceLine[],
  getToken: TokenGetter,
) {
  const changes = await changesOf(editor, opened, lines, getToken);
  if (changes.lines && !holds(stored.lines, opened.invoice.lines)) {
    editor.setOpened({ ...opened, invoice: { ...opened.invoice, lines: stored.lines } });
    throw new Error('A colleague has changed the items of this invoice. Save again to replace them with yours.');
  }
  if (changes.linked_file_ids) {
    changes.linked_file_ids = mergedLinks(opened.invoice, stored, changes.linked_file_ids);
  }
  const saved = Object.keys(changes).length > 0 ? await patchInvoice(stored.id, changes, getToken) : stored;
  editor.setOpened({ invoice: saved, choices: editor.form, lines });
  return saved;
}

/** Each finished step shows in the form at once, so that a save after a failure does only what remains. */
async function syncInvoiceAttachments({ form, change }: Editor, invoiceId: number, getToken: TokenGetter) {
  const { upload, remove } = attachmentChanges(form.attachments, form.storedFileIds);
  for (const { id, file } of upload) {
    const stored = await attachToInvoice(file, invoiceId, getToken);
    change(({ attachments, storedFileIds }) => ({
      attachments: attachments.map((entry) => (entry.id === id ? toStoredEntry(stored) : entry)),
      storedFileIds: [...storedFileIds, stored.id],
    }));
  }
  for (const fileId of remove) {
    await deleteFile(fileId, getToken);
    change(({ storedFileIds }) => ({ storedFileIds: storedFileIds.filter((id) => id !== fileId) }));
  }
}

function refusalOf(editor: Editor, formLines: InvoiceLine[], submit: boolean) {
  const { form, settings } = editor;
  const email = form.contactEmail.trim();
  if (!settings.hasServerCustomer) return 'Choose a customer before saving.';
  const unreadable = unreadableField(editor, formLines);
  if (unreadable) return unreadable;
  if (email && !email.includes('@')) return 'Enter a contact email';
  if (!settings.areOptionsLoaded) return OPTIONS_LOADING;
  if (!submit) return;
  if (settings.accounts.length > 1 && form.accountId === null) return 'Choose which account receives this invoice.';
  if (!formLines.some(isFilled)) return NO_LINES;
}

type SaveOptions = {
  submit: boolean;
  /** Called when a new invoice exists but a later step failed. The next save must change it, not create another. */
  onHalfSaved: (invoiceId: number) => void;
};

export function saveLiveInvoice(editor: Editor, formLines: InvoiceLine[], { submit, onHalfSaved }: SaveOptions) {
  const { host, form, opened, getToken } = editor;
  const refusal = refusalOf(editor, formLines, submit);
  if (refusal) return editor.setError(refusal);
  if (!getToken) return;
  const account = accountOf(editor);

  editor.save(async () => {
    const stored = opened && (await getInvoice(opened.invoice.id, getToken));
    const isNew = !stored;
    const hasNews = stored && !looksSame(agreedOf(stored), agreedOf(opened.invoice));
    // The server may refuse the save for what a colleague has done, so the page behind shows it first.
    if (hasNews) host.onLiveChanged([stored]);
    let saved = stored
      ? await changeInvoice(editor, opened, stored, formLines, getToken)
      : await createInvoice(await payloadOf(editor, contentsOf(form, formLines), getToken), getToken);
    const { id } = saved;
    try {
      if (submit && hasNews) {
        editor.openInvoice(saved);
        throw new Error('A colleague has changed this invoice. Check it, then submit it again.');
      }
      await syncInvoiceAttachments(editor, id, getToken);
      if (isNew && account) saved = await patchInvoice(id, account, getToken);
      if (submit) saved = await submitInvoice(id, getToken);
    } catch (failure) {
      if (isNew) onHalfSaved(id);
      throw failure;
    } finally {
      host.onLiveChanged([saved]);
    }
    host.onOpenInvoice(liveId(id));
    host.onToast(submit ? 'Invoice submitted' : isNew ? 'Draft saved' : 'Draft updated');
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

/** Makes one draft of each proposal. `onCreated` gets every proposal that has become an invoice. */
export function createDraftsFromContract(
  editor: Editor,
  proposals: ProposedInvoice[],
  onCreated: (proposal: ProposedInvoice) => void,
) {
  const { host, form, settings, getToken } = editor;
  if (!getToken) return;
  const refusal = settings.areOptionsLoaded ? unreadableField(editor, []) : OPTIONS_LOADING;
  if (refusal) return editor.setError(refusal);
  const taxRate = form.taxExempt ? 0 : form.taxRate;
  const account = accountOf(editor);

  editor.save(async () => {
    const inThisPress = samePress();
    const created: InvoiceRecord[] = [];
    const failures: string[] = [];
    for (const proposal of proposals) {
      const lines = proposalInvoiceLines(proposal, taxRate);
      const contents = { terms: proposal.terms || form.terms, dueDate: '', lines };
      let draft: InvoiceRecord | undefined;
      let missing = 'the receiving account was not set';
      try {
        const payload = await payloadOf(editor, contents, getToken);
        draft = await inThisPress(() => createInvoice(payload, getToken));
        created.push(draft);
        onCreated(proposal);
        if (account) await patchInvoice(draft.id, account, getToken);
        missing = 'its files were not attached';
        for (const { file } of attachmentChanges(form.attachments, []).upload)
          await attachToInvoice(file, draft.id, getToken);
      } catch (failure) {
        const why = describeApiError(failure);
        failures.push(`${proposal.label}: ${draft ? `saved, but ${missing} (${why})` : why}`);
      }
    }
    const last = created.at(-1);
    if (last) {
      host.onLiveChanged(created);
      host.onOpenInvoice(liveId(last.id));
      host.onToast(draftsCreated(created.length) + (failures.length > 0 ? ` (${failures.length} failed)` : ''));
    }
    if (failures.length === 0) host.onClose();
    else editor.setError(`${failures.length} of ${proposals.length} failed: ${failures.join('; ')}`);
  });
}
