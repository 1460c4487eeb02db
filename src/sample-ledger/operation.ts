// What all operations of the ledger share. An operation returns new data and never changes its input.

import type { Approval, AuditEntry, PlatformData } from '../state/data';
import type { ArActivity, ArDoc, ArLedger } from '../state/ledger';
import { can, normalizeRole } from '../state/roles';
import { type ActionResult, appendAudit, currentUserName, JUST_NOW } from '../state/updates';
import { deriveReceivables } from './derive';
import { findArDoc, type LedgerData, makeArId } from './ledger';
import { hydrateReceivables } from './sample-workspace';

const time = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' });
/** The current time, as in "Sep 19, 3:05 PM". */
export const arTimeLabel = () => time.format(new Date());

export const canManageInvoices = ({ user }: PlatformData) => can(normalizeRole(user.role), 'manage_invoices');

export const failResult = (data: PlatformData, message: string): ActionResult => ({ ok: false, data, message });

export const okResult = (data: PlatformData, message: string): ActionResult => ({
  ok: true,
  data: deriveReceivables(data),
  message,
});

/** The refusal of a person who may not manage invoices. `what` ends the sentence: "send reminders". */
export const notPermitted = (data: PlatformData, what: string) =>
  failResult(data, `You don't have permission to ${what}.`);

/** Loads the ledger and runs `operate` on one document, or refuses an unknown invoice. */
export function onArDoc(
  given: PlatformData,
  invoiceId: string,
  operate: (data: LedgerData, doc: ArDoc) => ActionResult,
): ActionResult {
  const data = hydrateReceivables(given);
  const doc = findArDoc(data, invoiceId);
  return doc ? operate(data, doc) : failResult(data, 'Invoice not found.');
}

export const changeLedger = (data: LedgerData, lists: Partial<ArLedger>): LedgerData => ({
  ...data,
  ar: { ...data.ar, ...lists },
});

export const replaceArDoc = (data: LedgerData, doc: ArDoc): LedgerData =>
  changeLedger(data, { docs: data.ar.docs.map((each) => (each.invoiceId === doc.invoiceId ? doc : each)) });

/** What an invoice's activity is going to tell of a change. */
export type NewActivity = Pick<ArActivity, 'label' | 'detail'> & Partial<Pick<ArActivity, 'simulated'>>;

export function addArDocActivity(doc: ArDoc, data: PlatformData, activity: NewActivity): ArDoc {
  const { label, detail, simulated = false } = activity;
  const entry = { id: makeArId(), at: arTimeLabel(), actor: currentUserName(data), label, detail, simulated };
  return { ...doc, activity: [entry, ...doc.activity] };
}

/** Stores a changed document together with the activity entry that tells of the change. */
export const saveArDoc = (data: LedgerData, doc: ArDoc, activity: NewActivity) =>
  replaceArDoc(data, addArDocActivity(doc, data, activity));

export const appendArAudit = (
  data: PlatformData,
  entry: Pick<AuditEntry, 'action' | 'objectType' | 'objectLabel' | 'after'>,
) => appendAudit(data, { id: makeArId(), at: arTimeLabel(), source: 'user', ...entry });

type ApprovalRequest = Pick<
  Approval,
  'objectType' | 'objectId' | 'objectLabel' | 'workName' | 'amount' | 'reason' | 'aiSummary'
>;

export const findInvoiceRow = (data: PlatformData, doc: ArDoc) => data.invoices.find(({ id }) => id === doc.invoiceId);

/** Files an approval request of one step about a document or one of its credits. */
export function fileApproval(data: LedgerData, doc: ArDoc, approverName: string, request: ApprovalRequest): LedgerData {
  const approval: Approval = {
    ...request,
    id: makeArId(),
    companyName: findInvoiceRow(data, doc)?.companyName ?? '',
    workId: doc.workId,
    requestedBy: currentUserName(data),
    requestedAt: arTimeLabel(),
    status: 'pending',
    ageLabel: JUST_NOW,
    steps: [{ id: makeArId(), approverName, role: 'Finance', status: 'pending' }],
  };
  return { ...data, approvals: [approval, ...data.approvals] };
}
