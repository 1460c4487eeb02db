import { createArDraft, createArDraftFromProposal, submitArDraft, updateArDraft } from '../../sample-ledger/drafting';
import { findArDoc, findArProfile, newInvoiceLine } from '../../sample-ledger/ledger';
import { failResult } from '../../sample-ledger/operation';
import { hydrateReceivables } from '../../sample-ledger/sample-workspace';
import type { InvoiceLine } from '../../state/ledger';
import { formatInvoiceDateDisplay } from '../../state/payment-terms';
import type { ActionResult } from '../../state/updates';
import { isFilled } from '../invoice-payload';
import { type EditorAttachment, workDocumentsOf } from './attachments';
import type { Editor } from './editor';
import { dueDateOf } from './invoice-form';
import { unreadableField } from './lines/unreadable-field';
import { draftsCreated, readCopy } from './reading-rules';
import type { Payment } from './readings';
import { contentsOf } from './save-drafts';
import { goingOut, NO_CUSTOMER, NO_LINES } from './save-live';

/** A failure at any step discards the whole save, also a draft that its first step made. */
function saveInLedger(editor: Editor, formLines: InvoiceLine[], submit: boolean): ActionResult {
  const { host, form } = editor;
  const { companyId, workId, terms, currency, poNumber } = form;
  const fail = (message: string) => failResult(host.data, message);
  if (!companyId) return fail(NO_CUSTOMER);
  const unreadable = unreadableField(editor, formLines);
  if (unreadable) return fail(unreadable);
  const doc = findArDoc(host.data, host.editingInvoiceId ?? '');
  const opened: ActionResult =
    doc && doc.docStatus !== 'opportunity'
      ? { ok: true, data: host.data, message: '', invoiceId: doc.invoiceId }
      : createArDraft(host.data, { companyId, workId: workId || undefined, opportunityId: host.seed?.opportunityId });
  const { data, invoiceId } = opened;
  if (!opened.ok || !invoiceId) return fail(opened.message);

  const lines = formLines
    .filter(isFilled)
    .map((line) => ({ ...line, taxPct: form.taxExempt ? 0 : (line.taxPct ?? form.taxRate) }));
  if (submit && lines.length === 0) return fail(NO_LINES);
  if (submit && findArProfile(data, companyId)?.poRequired && !poNumber.trim()) {
    return fail('Customer PO is required for this customer.');
  }
  const updated = updateArDraft(data, invoiceId, {
    lines: lines.length > 0 ? lines : formLines,
    terms,
    currency,
    customerPo: poNumber,
    dueDate: formatInvoiceDateDisplay(dueDateOf(form)),
    attachments: [...form.templateFiles, ...form.attachments],
  });
  const result = submit && updated.ok ? submitArDraft(updated.data, invoiceId) : updated;
  return result.ok ? { ...result, invoiceId } : fail(result.message);
}

export const saveSimulatedInvoice = (editor: Editor, lines: InvoiceLine[], submit: boolean) =>
  editor.host.onRun(() => saveInLedger(submit ? goingOut(editor) : editor, lines, submit));

let contractAttachmentSeq = 0;

/** Makes one draft of each payment, with the contract attached. */
export function saveSimulatedDrafts(editor: Editor, payments: Payment[], formLines: InvoiceLine[]) {
  const { host, form, works, reading } = editor;
  const { name = '', text = '' } = reading?.plan ?? {};
  const documentId = workDocumentsOf(works, form.workId).find((document) => document.name === name)?.id;
  contractAttachmentSeq += 1;
  const contract: EditorAttachment = {
    id: documentId ? `att-${documentId}` : `att-contract-${contractAttachmentSeq}`,
    name: name || 'contract.pdf',
    size: Math.max(1200, text.length),
    documentId,
  };
  host.onRun(() => {
    let result: ActionResult = { ok: true, data: host.data, message: '' };
    for (const payment of payments) {
      const { label, amount, dueHint } = payment;
      const { lines, terms, customDueDate } = contentsOf(editor, payment, formLines);
      result = createArDraftFromProposal(result.data, {
        lines: lines.filter(isFilled),
        terms,
        companyId: form.companyId,
        workId: form.workId || undefined,
        label,
        amount,
        dueDate: customDueDate ? formatInvoiceDateDisplay(customDueDate) : dueHint || undefined,
        currency: form.currency,
        attachments: [contract],
      });
      if (!result.ok) return failResult(host.data, result.message);
    }
    return { ...result, message: draftsCreated(payments.length) };
  });
}

const REPEATED = { sku: 'REPEAT', description: 'Repeated from prior invoice (demo)', qty: 1, unitPrice: 500 };

/** Copies the lines of the customer's document that was issued last, else those of its newest draft. */
export function repeatFromLedger(editor: Editor) {
  const { host, form, works } = editor;
  const docs = hydrateReceivables(host.data).ar.docs.filter(
    ({ companyId, lines, docStatus }) => companyId === form.companyId && lines.length > 0 && docStatus !== 'voided',
  );
  const issued = docs
    .flatMap((doc) => (doc.issuedNumber ? { doc, number: doc.issuedNumber } : []))
    .sort((a, b) => b.number.localeCompare(a.number, 'en', { numeric: true }));
  const last = issued[0]?.doc ?? docs[0];
  const lines = last?.lines.map(({ sku, description, qty, unitPrice, discountPct, customerSku }) =>
    newInvoiceLine({ sku, description, qty, unitPrice, discountPct, customerSku }),
  );
  // A work that is not on offer would show as "None", and could still make the ledger refuse the save.
  const isOffered = works.some(({ id }) => id === last?.workId);
  readCopy(editor, {
    lines: lines ?? [newInvoiceLine(REPEATED)],
    values: isOffered ? { workId: last?.workId } : {},
  });
}
