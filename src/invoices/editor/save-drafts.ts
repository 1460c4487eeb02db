import { describeApiError } from '../../lib/requests/api-error';
import { liveId } from '../../state/ids';
import type { InvoiceLine } from '../../state/ledger';
import { createInvoice, patchInvoice } from '../invoice-api';
import type { InvoiceRecord } from '../invoice-record';
import { attachmentChanges } from './attachments';
import type { Editor } from './editor';
import { attachToInvoice } from './editor-api';
import { unreadableField } from './lines/unreadable-field';
import { draftsCreated, linesOfPayment } from './reading-rules';
import type { Payment } from './readings';
import { accountOf, OPTIONS_LOADING, payloadOf } from './save-live';

/**
 * What a draft of one payment bills. The form's items and its due date belong to the payment that is open in it. Terms
 * that were changed by hand go to all payments, which otherwise have their own.
 */
export function contentsOf({ form, reading, settings }: Editor, payment: Payment, formLines: InvoiceLine[]) {
  const isOpen = payment.id === reading?.plan?.openId;
  const isAsRead = form.terms === (reading?.choices.values.terms ?? settings.usualTerms);
  return {
    lines: isOpen ? formLines : linesOfPayment(payment),
    terms: isOpen || !isAsRead ? form.terms : payment.terms || settings.usualTerms,
    customDueDate: isOpen ? form.customDueDate : null,
  };
}

/** Makes one draft of each ticked payment of a contract. */
export function createDraftsFromContract(editor: Editor, payments: Payment[], formLines: InvoiceLine[]) {
  const { host, form, settings, getToken, markPayment } = editor;
  if (!getToken) return;
  const isFormUsed = payments.some(({ id }) => id === editor.reading?.plan?.openId);
  const refusal = settings.areOptionsLoaded ? unreadableField(editor, isFormUsed ? formLines : []) : OPTIONS_LOADING;
  if (refusal) return editor.setError(refusal);
  // The stored account is that of an invoice which this editor has saved before.
  const account = accountOf({ ...editor, form: { ...form, storedAccountId: undefined } });

  editor.save(async () => {
    // Without a common batch, a draft whose answer got lost would hold up the ones after it.
    const batch = {};
    const created: InvoiceRecord[] = [];
    const failures: string[] = [];
    for (const payment of payments) {
      const { lines, ...fields } = contentsOf(editor, payment, formLines);
      let draft: InvoiceRecord | undefined;
      let missing = 'the receiving account was not set';
      try {
        // The due date counts from the day on which the draft is submitted, unless one was picked.
        const ofPayment = { ...editor, form: { ...form, ...fields, dateBasis: 'date_sent' as const } };
        const payload = await payloadOf(ofPayment, lines, getToken);
        draft = await createInvoice(payload, getToken, batch);
        created.push(draft);
        markPayment(payment.id, { isTicked: false, hasDraft: true });
        if (account) await patchInvoice(draft.id, account, getToken);
        missing = 'its files were not attached';
        for (const { file } of attachmentChanges(form.attachments, []).upload)
          await attachToInvoice(file, draft.id, getToken);
      } catch (failure) {
        const why = describeApiError(failure);
        failures.push(`${payment.label}: ${draft ? `saved, but ${missing} (${why})` : why}`);
      }
    }
    const last = created.at(-1);
    if (last) {
      host.onLiveChanged(created);
      host.onOpenInvoice(liveId(last.id));
      host.onToast(draftsCreated(created.length) + (failures.length > 0 ? ` (${failures.length} failed)` : ''));
    }
    if (failures.length === 0) host.onClose();
    else editor.setError(`${failures.length} of ${payments.length} failed: ${failures.join('; ')}`);
  });
}
