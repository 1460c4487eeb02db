import { companyTypeOf } from '../companies/company-list';
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { type Sparse, withDefaults } from '../lib/sparse';
import { type ApiComment, toPlatformComment } from '../records/comments/comment-list';
import { monthDayLabel } from '../state/day-labels';
import { linkedId, liveId } from '../state/ids';
import type { OlderPaymentPlan, PaymentItem, PaymentPlan, StoredPaymentPlan } from '../state/payment-plan';
import { type ApiSharing, fromApiAccessRecord } from '../state/sharing';
import { BLANK_REQUEST, type PlatformWork, type WorkActivity, type WorkOffer, type WorkRequest } from '../state/work';

/** An entry of a record's history, as works and bills carry it. */
export type ApiActivity = {
  id: number;
  at: string | null;
  actor: string | null;
  via?: string | null;
  label: string | null;
  detail?: string | null;
  visibility: string | null;
  kind: string | null;
  suggested_reply?: string | null;
};

/** The stage records have the same shape in the API as in the workspace. */
export type StageRecords = Pick<PlatformWork, 'request' | 'offer' | 'agreements' | 'financials'>;

/** A work with all that the API can tell of it. */
export type FullWork = ApiSharing &
  StageRecords & {
    id: number;
    name: string;
    company_id: number | null;
    company_name: string;
    companies: { id: number; name: string | null; type: string }[];
    type: string;
    stage: PlatformWork['stage'];
    value: number;
    owner: string;
    next_action: string;
    due_date: string | null;
    start_date?: string | null;
    attention: PlatformWork['attention'];
    skipped_stages: PlatformWork['stage'][];
    fulfillment_steps: PlatformWork['fulfillmentSteps'];
    purchases: {
      id: number;
      supplier_id: number | null;
      supplier_name?: string | null;
      po_number?: string | null;
      description?: string | null;
      cost?: number | null;
      status: string | null;
      expected_delivery?: string | null;
    }[];
    activity: ApiActivity[];
    comments: ApiComment[];
    documents: {
      id: number;
      company_id: number | null;
      name: string | null;
      type: string | null;
      date: string | null;
      shared_with: string[] | null;
      signature_status?: string | null;
      can_delete?: boolean | null;
    }[];
    payment: StoredPaymentPlan | null;
    ask_for_approval?: boolean | null;
  };

type Unlabelled<Row extends { label: string }> = Sparse<Row, 'label'>;
type Milestones = Extract<OlderPaymentPlan, { kind: 'milestone' }>;

/** A plan in an answer of the server. Its list and the labels in it may be missing. */
export type ApiPaymentPlan =
  | (Omit<PaymentPlan, 'items'> & { items?: Unlabelled<PaymentItem>[] | null })
  | (Omit<Milestones, 'milestones'> & { milestones?: Unlabelled<Milestones['milestones'][number]>[] | null })
  | Extract<OlderPaymentPlan, { kind: 'recurring' }>;

const labelled = <Row extends { label?: string | null }>(rows?: Row[] | null) =>
  (rows ?? []).map((row) => ({ ...row, label: row.label ?? '' }));

/** Reads a plan from an answer. One of no known kind counts as none. */
export function planFromApi(plan?: ApiPaymentPlan | null): StoredPaymentPlan | undefined {
  if (plan?.kind === 'items') return { ...plan, items: labelled(plan.items) };
  if (plan?.kind === 'milestone') return { ...plan, milestones: labelled(plan.milestones) };
  return plan?.kind === 'recurring' ? plan : undefined;
}

type FilledWork = Omit<FullWork, 'request' | 'offer' | 'payment'> & {
  request?: Sparse<WorkRequest, keyof WorkRequest> | null;
  offer?: Sparse<WorkOffer, 'id' | 'workId' | 'status' | 'options'> | null;
  payment?: ApiPaymentPlan | null;
};

/** What stands for each field that an answer leaves out. */
const ABSENT = {
  company_name: '',
  companies: [],
  type: '',
  stage: 'request',
  value: 0,
  owner: '',
  next_action: '',
  attention: 'clear',
  skipped_stages: [],
  fulfillment_steps: [],
  purchases: [],
  activity: [],
  comments: [],
  documents: [],
  agreements: [],
  financials: { revenue: 0, supplierCost: 0, otherCosts: 0, expectedProfit: 0, marginPct: 0 },
} satisfies Partial<FullWork>;

export type ApiWork = Sparse<FilledWork, keyof typeof ABSENT>;

export const toWorkActivity = (row: ApiActivity, workId: string): WorkActivity => ({
  id: String(row.id),
  workId,
  at: row.at ?? '',
  actor: row.actor ?? '',
  via: row.via || undefined,
  label: row.label ?? '',
  detail: row.detail ?? undefined,
  // An unknown visibility is treated as internal.
  visibility: row.visibility === 'customer' || row.visibility === 'supplier' ? row.visibility : 'internal',
  kind: row.kind ?? '',
  suggestedReply: row.suggested_reply ?? undefined,
});

export function toPlatformWork(answer: ApiWork): PlatformWork {
  const id = liveId(answer.id);
  const row = withDefaults(answer, ABSENT);
  const { name, type, stage, value, owner, attention, agreements, financials } = row;
  return {
    ...fromApiAccessRecord(row),
    id,
    name,
    type,
    stage,
    value,
    owner,
    attention,
    agreements,
    financials,
    request: withDefaults(row.request ?? {}, BLANK_REQUEST),
    offer: withDefaults(row.offer ?? {}, { id: '', workId: id, status: 'draft', options: [] }),
    companyId: linkedId(row.company_id),
    companyName: row.company_name,
    companies: row.companies.map((company) => ({
      id: liveId(company.id),
      name: company.name ?? '',
      type: companyTypeOf(company.type),
    })),
    nextAction: row.next_action,
    dueDate: row.due_date || '—',
    startDate: row.start_date || undefined,
    skippedStages: row.skipped_stages.length ? row.skipped_stages : undefined,
    fulfillmentSteps: row.fulfillment_steps,
    purchases: row.purchases.map((purchase) => ({
      id: liveId(purchase.id),
      supplierId: linkedId(purchase.supplier_id),
      supplierName: purchase.supplier_name ?? '',
      poNumber: purchase.po_number ?? '',
      description: purchase.description ?? '',
      cost: purchase.cost ?? 0,
      status: purchase.status ?? '',
      expectedDelivery: purchase.expected_delivery || '—',
    })),
    activity: row.activity.map((entry) => toWorkActivity(entry, id)),
    comments: row.comments.map((comment) => toPlatformComment(comment, id)),
    documents: row.documents.map((document) => ({
      id: String(document.id),
      workId: id,
      companyId: linkedId(document.company_id),
      name: document.name ?? '',
      type: document.type ?? '',
      date: document.date ? monthDayLabel(document.date) : '—',
      sharedWith: document.shared_with ?? [],
      signatureStatus: document.signature_status ?? undefined,
      canDelete: Boolean(document.can_delete),
    })),
    payment: planFromApi(row.payment),
    askForApproval: Boolean(row.ask_for_approval),
  };
}

type WorkAnswer = Sparse<ApiWork, 'name'>;
export const workOf = (answer: WorkAnswer): ApiWork => withDefaults(answer, { name: '' });

export const listWorks = async (getToken: TokenGetter) => (await apiGet<WorkAnswer[]>('/works', getToken)).map(workOf);
