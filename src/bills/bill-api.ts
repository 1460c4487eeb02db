import { fetchAuthedBlob } from '../lib/device/save-file';
import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { apiChange, apiCreate, apiRemove } from '../lib/requests/writes';
import { accessSaver } from '../records/sharing/access-api';
import type { BillStatus } from '../state/bill';
import type { ApiBill } from './bill-list';

/** The e-mail that explains a decision to the vendor. */
export type BillMessage = {
  note: string;
  to: string;
  cc: string;
  copy_self: boolean;
  subject: string;
  message: string;
};

export const getBill = (id: number, getToken: TokenGetter) => apiGet<ApiBill>(`/bills/${id}`, getToken);
export const deleteBill = (id: number, getToken: TokenGetter) => apiRemove(`/bills/${id}`, getToken);
export const putBillAccess = accessSaver('/bills');

const PAYING: BillStatus[] = ['Payment Processing', 'Paid'];

type Step = { name: string; body?: object; leadsTo: string[] };

const takeStep = (id: number, { name, body = {}, leadsTo }: Step, getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `/bills/${id}/${name}`, body, getToken, {
    read: () => getBill(id, getToken),
    isDone: ({ status }) => leadsTo.includes(status),
  });

/** Starts paying a bill. Any returned status but "paid" means that the money is in transit until `expected_on`. */
export const startBillPayment = (id: number, getToken: TokenGetter) =>
  apiChange<{ status: string; expected_on?: string | null }>('POST', `/bills/${id}/pay`, {}, getToken, {
    read: async () => {
      const { status, payment_expected_on } = await getBill(id, getToken);
      return { status: status.toLowerCase(), expected_on: payment_expected_on };
    },
    isDone: ({ status }) => PAYING.some((paying) => paying.toLowerCase() === status),
  });
export const markBillPaid = (id: number, getToken: TokenGetter) =>
  takeStep(id, { name: 'mark-paid', leadsTo: ['Paid'] }, getToken);
export const voidBill = (id: number, message: BillMessage, getToken: TokenGetter) =>
  takeStep(id, { name: 'void', body: message, leadsTo: ['Voided'] }, getToken);

type AskedChanges = {
  /** False when the answer was lost: the bill does not tell whether the e-mail went out. */
  isMailed: boolean;
  reason?: string;
};

/** The bill may have been "Needs Review" before, so only a new entry in its history shows this write. */
export function requestBillChanges(id: number, message: BillMessage, getToken: TokenGetter): Promise<AskedChanges> {
  const path = `/bills/${id}/request-changes`;
  return apiCreate<AskedChanges & { id?: number; status?: string; actor?: string | null }>(path, message, getToken, {
    send: () => apiPost(path, message, getToken).then(() => ({ isMailed: true })),
    async read(reason) {
      const { activity, status } = await getBill(id, getToken);
      return (activity ?? []).map((entry) => ({ id: entry.id, actor: entry.actor, status, isMailed: false, reason }));
    },
    isLike: ({ status }) => status === 'Needs Review',
    shows: {},
    authorOf: ({ actor }) => actor,
  });
}

/** With `anyway`, approves the bill even if the amounts do not match. */
export const approveBill = (id: number, anyway: boolean, getToken: TokenGetter) =>
  takeStep(id, { name: 'approve', body: { anyway }, leadsTo: ['Ready to Pay', 'Scheduled', ...PAYING] }, getToken);

/** Returns the link for correcting the vendor's bill, if the server provides one. */
export async function startBillRevise(id: number, getToken: TokenGetter) {
  const answer = await apiChange<Pick<ApiBill, 'revise_link'>>('POST', `/bills/${id}/start-revise`, {}, getToken, {
    read: () => getBill(id, getToken),
    isDone: ({ revise_link }) => Boolean(revise_link?.trim()),
  });
  return answer.revise_link?.trim() || undefined;
}

export const downloadBillPdf = (id: number, getToken: TokenGetter) => fetchAuthedBlob(`/bills/${id}/pdf`, getToken);
