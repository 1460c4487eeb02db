import { parseEmailList } from '../lib/formats/email-list';
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { agrees, holds } from '../lib/requests/holds';
import { asShown } from '../lib/requests/same-record';
import { apiChange, apiCreate, apiRemove, ifThere } from '../lib/requests/writes';
import { accessSaver } from '../records/sharing/access-api';
import {
  type ApiExpenseReport,
  type ExpenseActivityItem,
  type ExpenseReport,
  type ExpenseReview,
  isEditable,
  reportFromApi,
  totalOf,
} from './expense-report';

const REPORTS = '/expense-reports';

type Mail = { subject?: string; message?: string; cc?: string; send_me_a_copy: boolean };
type ExpenseNoticeRequest = Mail & { to: string };
export type ExpenseNoticeResult = { from: string; notified: string[] };
export type ExpenseMarkPaidRequest = Mail & { email_claimant: boolean };

export const listExpenseReports = async (getToken: TokenGetter) =>
  (await apiGet<ApiExpenseReport[]>(REPORTS, getToken)).map(reportFromApi);
export const getExpenseReport = async (id: number, getToken: TokenGetter) =>
  reportFromApi(await apiGet<ApiExpenseReport>(`${REPORTS}/${id}`, getToken));
/** The claimant can revise a report while somebody looks at it, and a colleague can pay it. `show` gets it as it is now. */
export const checkExpenseReport = (shown: ExpenseReport, getToken: TokenGetter, show: (now: ExpenseReport) => void) =>
  asShown({
    shown,
    read: () => ifThere(getExpenseReport(shown.id, getToken)),
    sees: (now) => [totalOf(now), now.claimant_email, now.status],
    show,
    what: 'This report',
  });
export const listExpenseReportActivity = (id: number, getToken: TokenGetter) =>
  apiGet<ExpenseActivityItem[]>(`${REPORTS}/${id}/activity`, getToken);

/** Starts an empty draft. `userId` tells the caller's draft from a colleague's when the answer is lost. */
export const createExpenseReport = (userId: number | undefined, getToken: TokenGetter) =>
  apiCreate(REPORTS, {}, getToken, {
    read: () => listExpenseReports(getToken),
    isLike: ({ status, claimant_user_id }) => status === 'draft' && claimant_user_id === userId,
    authorOf: ({ claimant_user_id }) => claimant_user_id,
  }).then(reportFromApi);
export const removeExpenseReport = (id: number, getToken: TokenGetter) => apiRemove(`${REPORTS}/${id}`, getToken);
export const putExpenseReportAccess = accessSaver(REPORTS, 'claimant_user_id');

/** A report after a write. With `found`, the answer was lost, and only a read shows what became of the write. */
export type ExpenseOutcome = ExpenseReport & { found?: { reason?: string; isMailed?: boolean } };
const outcomeFromApi = (row: ApiExpenseReport & Pick<ExpenseOutcome, 'found'>): ExpenseOutcome => ({
  ...reportFromApi(row),
  found: row.found,
});

type Step = { name: string; body?: object; isDone: (now: ExpenseReport) => boolean };

const takeStep = (id: number, { name, body = {}, isDone }: Step, getToken: TokenGetter) =>
  apiChange<ExpenseOutcome>('POST', `${REPORTS}/${id}/${name}`, body, getToken, {
    read: async () => ({ ...(await getExpenseReport(id, getToken)), found: {} }),
    isDone,
  }).then(outcomeFromApi);

export async function uploadExpenseReceipt(id: number, file: File, getToken: TokenGetter) {
  // The list of reports imports this file, and does not need the upload's script.
  const { uploadFile } = await import('../files/file-api');
  return uploadFile(file, { purpose: 'expense_receipt', subjectType: 'expense_report', subjectId: id }, getToken);
}
export function attachExpenseReceipt(id: number, fileId: number, getToken: TokenGetter) {
  const isDone = ({ receipts }: ExpenseReport) => receipts.some(({ file_id }) => file_id === fileId);
  return takeStep(id, { name: `receipts/${fileId}`, isDone }, getToken);
}

function hasReadAll({ status, receipts, review }: ExpenseReport) {
  const readIds = (review?.receipts ?? []).map((row) => row.id);
  return status === 'review' && receipts.every((receipt) => readIds.includes(receipt.id));
}
export const extractExpenseReport = (id: number, getToken: TokenGetter) =>
  takeStep(id, { name: 'extract', isDone: hasReadAll }, getToken);

export function saveExpenseReview(id: number, review: ExpenseReview, getToken: TokenGetter) {
  // Download addresses differ from one answer to the next.
  const receipts = review.receipts.map(({ download_url, ...row }) => row);
  return apiChange('PUT', `${REPORTS}/${id}/review`, review, getToken, {
    read: () => getExpenseReport(id, getToken),
    isDone: (now) => holds(now.review, { receipts }),
  }).then(reportFromApi);
}
export const confirmExpenseReport = (id: number, review: ExpenseReview, getToken: TokenGetter) =>
  takeStep(id, { name: 'confirm', body: review, isDone: (now) => !isEditable(now) }, getToken);

const approvalsOf = ({ approval_steps }: ExpenseReport) =>
  approval_steps?.filter(({ status }) => status === 'approved').length ?? 0;

/** The actions without a body, and how a report read afterwards shows that each has arrived. */
const ACTIONS = {
  approve: (now, before) => now.status === 'approved' || approvalsOf(now) > approvalsOf(before),
  'request-changes': (now) => isEditable(now) || now.status === 'ready',
  reject: ({ status }) => status === 'rejected',
  'skip-approval': ({ status }) => status === 'approved',
  pay: (now, before) =>
    now.status === 'paid' || (now.status === 'paying' && (before.status !== 'paying' || !now.reimbursement_retryable)),
  'quickbooks-bill': ({ qbo_bill_id }) => Boolean(qbo_bill_id),
} satisfies Record<string, (now: ExpenseReport, before: ExpenseReport) => boolean>;
export type ExpenseAction = keyof typeof ACTIONS;

export const actOnExpenseReport = (report: ExpenseReport, action: ExpenseAction, getToken: TokenGetter) =>
  takeStep(report.id, { name: action, isDone: (now) => ACTIONS[action](now, report) }, getToken);

/** A mail of the report's activity that went out, as far as the server knows. */
const isSentMail = ({ kind, detail }: Partial<ExpenseActivityItem>) =>
  kind === 'email_sent' && detail?.status !== 'failed';

/** Marks a report as paid. When the answer is lost, the activity tells whether the claimant's e-mail went out. */
export const markExpenseReportPaid = (id: number, body: ExpenseMarkPaidRequest, getToken: TokenGetter) =>
  apiChange<ExpenseOutcome>('POST', `${REPORTS}/${id}/mark-paid`, body, getToken, {
    async read(reason) {
      const report = await getExpenseReport(id, getToken);
      const mail = { to: [report.claimant_email], subject: body.subject };
      const activity = body.email_claimant ? await listExpenseReportActivity(id, getToken) : [];
      const isMailed = activity.some((item) => isSentMail(item) && item.detail && agrees(item.detail, mail));
      return { ...report, found: { reason, isMailed } };
    },
    isDone: ({ status }) => status === 'paid',
  }).then(outcomeFromApi);

/** Sends an e-mail about a report. When the answer is lost, the activity tells whether it went out, but not from where. */
export function sendExpenseNotice(
  id: number,
  kind: 'approval' | 'payment',
  body: ExpenseNoticeRequest,
  getToken: TokenGetter,
) {
  type Row = ExpenseNoticeResult & Partial<ExpenseActivityItem> & { id?: string };
  return apiCreate<Row>(`${REPORTS}/${id}/notify-${kind}`, body, getToken, {
    read: async () =>
      (await listExpenseReportActivity(id, getToken)).map((item) => ({
        ...item,
        id: `${item.at} ${item.summary}`,
        detail: item.detail ?? undefined,
        from: '',
        notified: [],
      })),
    isLike: isSentMail,
    shows: { detail: { to: parseEmailList(body.to), subject: body.subject } },
    authorOf: ({ actor_name }) => actor_name,
  });
}
