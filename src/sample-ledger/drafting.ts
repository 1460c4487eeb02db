import type { PlatformData } from '../state/data';
import type { PlatformInvoice } from '../state/invoice';
import { paymentTermsLabel } from '../state/invoice-template';
import type { ArAttachment, ArDoc, ArSourceLine, InvoiceLine } from '../state/ledger';
import type { ActionResult } from '../state/updates';
import { missingArSetup, validateInvoiceLines } from './checks';
import {
  DEFAULT_AR_OWNER,
  findArDoc,
  findArProfile,
  invoiceTotal,
  type LedgerData,
  makeArId,
  newArDoc,
  newInvoiceLine,
  remainingBillableQty,
} from './ledger';
import {
  addArDocActivity,
  changeLedger,
  failResult,
  fileApproval,
  findInvoiceRow,
  type NewActivity,
  okResult,
  onArDoc,
  replaceArDoc,
  saveArDoc,
} from './operation';
import { hydrateReceivables } from './sample-workspace';

/** An invoice without flags is approved automatically while its total is below this amount. */
const AUTO_APPROVAL_LIMIT = 500;

export const templateTermsLabel = (data: PlatformData) => paymentTermsLabel(data.invoiceTemplate);

const draftRefOf = (invoiceId: string, length: number) => `DRAFT-${invoiceId.slice(-length).toUpperCase()}`;

const startingStatus = ({ invoiceTemplate }: PlatformData) =>
  invoiceTemplate.newInvoiceStatus === 'ready_for_review' ? 'in_review' : 'draft';

const companyNameOf = ({ companies }: PlatformData, companyId: string) =>
  companies.find(({ id }) => id === companyId)?.name ?? companyId;

type NewDraft = {
  fields: Pick<ArDoc, 'companyId' | 'workId'> & Partial<ArDoc>;
  row: Pick<PlatformInvoice, 'companyName' | 'workName' | 'relatedQuote'>;
  activity: NewActivity;
  message: string;
};

function addDraft(data: LedgerData, { fields, row, activity, message }: NewDraft): ActionResult {
  const invoiceId = makeArId();
  const draft = newArDoc({ invoiceId, draftRef: draftRefOf(invoiceId, 4), ...fields });
  const doc = addArDocActivity(draft, data, activity);
  // `okResult` derives the row's amount, status and last activity from the document.
  const invoice: PlatformInvoice = {
    ...row,
    id: invoiceId,
    number: doc.draftRef,
    companyId: doc.companyId,
    workId: doc.workId,
    amount: 0,
    dueDate: doc.dueDate,
    lastActivity: 'Draft started',
    paymentTerms: doc.terms,
  };
  const added = changeLedger({ ...data, invoices: [invoice, ...data.invoices] }, { docs: [doc, ...data.ar.docs] });
  return { ...okResult(added, message), invoiceId };
}

/** Bills what remains of a source line, at the customer's own price and under the customer's own item code. */
export function draftLineFromSource(data: PlatformData, companyId: string, source: ArSourceLine): InvoiceLine {
  const { id, sku, description, variant, unit, packSize, orderedQty, deliveredQty } = source;
  const profile = findArProfile(data, companyId);
  const price = profile?.prices.find((each) => each.sku === sku);
  const alias = profile?.aliases.find((each) => each.sku === sku);
  return {
    id: makeArId(),
    sourceLineId: id,
    sku,
    customerSku: alias?.customerSku ?? '',
    description,
    variant,
    unit,
    packSize,
    orderedQty,
    deliveredQty,
    qty: remainingBillableQty(data, id),
    unitPrice: price?.price ?? source.listPrice,
    discountPct: price?.discountPct ?? 0,
    taxPct: 0,
    suggestion: alias && {
      text: `Use customer SKU ${alias.customerSku} for ${sku}.`,
      evidence: 'Alias on the customer AR profile.',
      decision: 'pending',
    },
  };
}

function draftFromOpportunity(data: LedgerData, doc: ArDoc): ActionResult {
  const draft: ArDoc = { ...doc, docStatus: 'draft', draftRef: draftRefOf(doc.invoiceId, 3) };
  const saved = saveArDoc(data, draft, {
    label: 'Opportunity converted to draft',
    detail: 'Still not an issued invoice number.',
  });
  return { ...okResult(saved, 'Opened draft from billing opportunity.'), invoiceId: doc.invoiceId };
}

function draftWithoutOrder(data: LedgerData, companyId: string): ActionResult {
  const profile = findArProfile(data, companyId);
  return addDraft(data, {
    fields: {
      companyId,
      workId: '',
      terms: templateTermsLabel(data) || profile?.terms || 'Net 30',
      currency: data.invoiceTemplate.currency || profile?.currency || 'USD',
      docStatus: startingStatus(data),
    },
    row: { companyName: companyNameOf(data, companyId), workName: 'No order' },
    activity: { label: 'Draft created without an order', detail: 'Lines are entered directly. Not issued.' },
    message: 'Draft created. Add lines, then save or submit. Issued number is assigned only when you send.',
  });
}

function draftFromOrder(data: LedgerData, workId: string): ActionResult {
  const source = data.ar.sources.find((each) => each.workId === workId);
  if (!source) return failResult(data, 'That order has no billable lines.');
  const { companyId } = source;
  const lines = source.lines.map((line) => draftLineFromSource(data, companyId, line)).filter(({ qty }) => qty > 0);
  if (lines.length === 0) return failResult(data, 'Nothing left to bill on this order.');
  const work = data.works.find(({ id }) => id === workId);
  const { terms = 'Net 30', currency = 'USD' } = findArProfile(data, companyId) ?? {};
  return addDraft(data, {
    fields: { companyId, workId, terms, currency, lines },
    row: { companyName: work?.companyName ?? companyNameOf(data, companyId), workName: work?.name ?? source.label },
    activity: {
      label: 'Draft created from order',
      detail: `${source.basis === 'delivered' ? 'Delivery' : 'Order'}-based quantities. Not issued.`,
    },
    message: 'Draft created. Issued number is assigned only when you send.',
  });
}

export type ArDraftRequest = { companyId: string; workId?: string; opportunityId?: string };

export function createArDraft(
  given: PlatformData,
  { companyId, workId, opportunityId = '' }: ArDraftRequest,
): ActionResult {
  const data = hydrateReceivables(given);
  const opportunity = findArDoc(data, opportunityId);
  if (opportunity?.docStatus === 'opportunity') return draftFromOpportunity(data, opportunity);
  return workId ? draftFromOrder(data, workId) : draftWithoutOrder(data, companyId);
}

export type ContractDraftInput = {
  companyId: string;
  workId?: string;
  workName?: string;
  /** The name of the proposal. */
  label: string;
  amount: number;
  terms?: string;
  dueDate?: string;
  currency?: string;
  lines: (Pick<InvoiceLine, 'description' | 'unitPrice'> & Partial<InvoiceLine>)[];
  attachments?: ArAttachment[];
};

export function createArDraftFromProposal(given: PlatformData, input: ContractDraftInput): ActionResult {
  const data = hydrateReceivables(given);
  const { companyId, workId = '', label, attachments = [] } = input;
  const profile = findArProfile(data, companyId);
  const proposed = input.lines.length > 0 ? input.lines : [{ qty: 1, description: label, unitPrice: input.amount }];
  const linked = attachments.length > 0 ? ` · linked ${attachments.map(({ name }) => name).join(', ')}` : '';
  return addDraft(data, {
    fields: {
      companyId,
      workId,
      terms: input.terms || profile?.terms || templateTermsLabel(data) || 'Net 30',
      currency: input.currency || profile?.currency || data.invoiceTemplate.currency || 'USD',
      dueDate: input.dueDate || 'Oct 18',
      lines: proposed.map(({ qty, description, unitPrice, discountPct, amount }, index) => ({
        ...newInvoiceLine({ sku: `CONTRACT-${index + 1}`, qty: qty || 1, description, unitPrice, discountPct }),
        amount,
      })),
      docStatus: startingStatus(data),
      attachments,
    },
    row: {
      companyName: companyNameOf(data, companyId),
      workName: input.workName || data.works.find(({ id }) => id === workId)?.name || label,
      relatedQuote: label,
    },
    activity: { label: 'Draft created from contract', detail: `${label}${linked}. Not issued.` },
    message: `Draft created from ${label}. Review before sending.`,
  });
}

type ArDraftFields = Partial<Pick<ArDoc, 'lines' | 'terms' | 'currency' | 'customerPo' | 'dueDate' | 'attachments'>>;

/** The part of the lines that an approval is tied to. */
const pricing = (lines: InvoiceLine[]) =>
  JSON.stringify(lines.map(({ sku, qty, unitPrice, discountPct }) => [sku, qty, unitPrice, discountPct]));

export const updateArDraft = (given: PlatformData, invoiceId: string, fields: ArDraftFields) =>
  onArDoc(given, invoiceId, (data, doc) => {
    if (doc.issuedNumber)
      return failResult(data, 'Issued invoices keep their original lines. Use a credit note to adjust.');
    const draft = { ...doc, ...fields, lines: fields.lines ?? doc.lines };
    if (pricing(draft.lines) === pricing(doc.lines)) return okResult(replaceArDoc(data, draft), 'Draft updated.');
    const next: ArDoc = { ...draft, version: doc.version + 1, approvedVersion: null, docStatus: 'draft' };
    return okResult(
      saveArDoc(data, next, { label: 'Approval invalidated', detail: 'Price, quantity, or discount changed.' }),
      'Saved. Previous approval no longer applies.',
    );
  });

/** A line that was entered directly has nothing remaining to bill, so it always raises the quantity flag. */
function approvalFlags(data: PlatformData, { lines, invoiceId }: ArDoc) {
  const flags: string[] = [];
  if (lines.some(({ discountPct }) => discountPct > 15)) flags.push('Discount above 15%');
  if (lines.some(({ qty, sourceLineId }) => qty > remainingBillableQty(data, sourceLineId, invoiceId))) {
    flags.push('Quantity above remaining');
  }
  return flags;
}

export const submitArDraft = (given: PlatformData, invoiceId: string) =>
  onArDoc(given, invoiceId, (data, doc) => {
    const missing = missingArSetup(findArProfile(data, doc.companyId)).join(', ');
    if (missing) return failResult(data, `Customer AR setup is incomplete: ${missing}.`);
    const [problem] = validateInvoiceLines(data, doc);
    if (problem) return failResult(data, problem);

    const flags = approvalFlags(data, doc);
    const amount = invoiceTotal(doc);
    if (amount < AUTO_APPROVAL_LIMIT && flags.length === 0) {
      const approved: ArDoc = { ...doc, docStatus: 'approved', approvedVersion: doc.version };
      return okResult(
        saveArDoc(data, approved, {
          label: 'Auto-approved',
          detail: 'Under policy threshold with no price or quantity flags.',
        }),
        'Auto-approved. You can send this version.',
      );
    }

    const [reason = 'Invoice above auto-approve threshold'] = flags;
    const filed = fileApproval(data, doc, DEFAULT_AR_OWNER, {
      objectType: 'invoice',
      objectId: invoiceId,
      objectLabel: doc.draftRef,
      workName: findInvoiceRow(data, doc)?.workName,
      amount,
      reason,
      aiSummary: `Version ${doc.version}. ${flags.join('. ') || 'Manual review required.'}`,
    });
    return okResult(
      saveArDoc(filed, { ...doc, docStatus: 'in_review' }, { label: 'Submitted for approval', detail: reason }),
      'Submitted. Approval is tied to this version.',
    );
  });
