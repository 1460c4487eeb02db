import { formatMoneyExact } from '../lib/formats/money';
import { describeApiError } from '../lib/requests/api-error';
import { type Finding, writeOnce } from '../lib/requests/write-once';
import { type Sparse, withDefaults } from '../lib/sparse';
import type { ApiAddressFields } from '../records/address/address-fields';
import {
  type BankConnectLink,
  type BillLinkFile,
  billLinkRequest,
  callBillLink,
  readBillLink,
  withFiles,
} from './bill-link';

export type SentLine = { description: string; amount: string };
export type BillExtraction = { lines: { description: string | null; amount: string | null }[] | null };

export type BillSubmitBody = ApiAddressFields &
  Record<'contact_name' | 'company_name' | 'number' | 'payment_terms' | 'notes', string> & { lines: SentLine[] };

export type BillSubmitResult = {
  number: string;
  bill_id: number | null;
  organization_id: number;
  files: BillLinkFile[];
  /** The address proposed for the e-mail about the bill. */
  owner_email: string;
  self_email: string;
  supplier_name: string;
  amount_label: string;
};

export type BillNotifyBody = Record<'to' | 'cc' | 'self_email' | 'subject' | 'message', string> & {
  copy_self: boolean;
};

const NO_TEXTS = { owner_email: '', self_email: '', supplier_name: '' };

export function submitBillLink(token: string, body: BillSubmitBody) {
  const total = formatMoneyExact(body.lines.reduce((sum, { amount }) => sum + Number(amount), 0));
  /**
   * Finds out whether a bill has arrived whose answer was lost. A link takes only one bill, so there is none to mistake
   * for it. The proposed e-mail addresses can't be read again.
   */
  async function check(): Promise<Finding<BillSubmitResult>> {
    const { submitted, number, bill_id, organization_id, supplier_name, files } = await readBillLink(token);
    if (!submitted) return 'missing';
    return {
      answer: {
        number: number ?? '',
        bill_id,
        organization_id,
        files,
        owner_email: '',
        self_email: '',
        supplier_name,
        amount_label: total,
      },
    };
  }
  async function send() {
    type Answer = Sparse<BillSubmitResult, 'number' | 'files' | 'amount_label' | keyof typeof NO_TEXTS>;
    const result = await billLinkRequest<Answer>(token, '', { method: 'POST', body });
    return withDefaults(withFiles(result), { ...NO_TEXTS, number: body.number, amount_label: total });
  }
  return writeOnce<BillSubmitResult>({ place: `bill ${token}`, body, adds: true, prepare: () => check, send }, null);
}

export const notifyBillLink = (token: string, body: BillNotifyBody): Promise<unknown> =>
  callBillLink(token, '/notify', { method: 'POST', body });

/**
 * Attaches a file to a bill link. `attached` lists the files that the link already has: if the answer is lost, an older
 * file of the same name must not be taken for the new one.
 */
export function uploadBillFile(token: string, file: File, attached: BillLinkFile[]) {
  async function check(): Promise<Finding<BillLinkFile>> {
    const { files } = await readBillLink(token);
    const answer = files.find(({ id, filename }) => filename === file.name && !attached.some((old) => old.id === id));
    return answer ? { answer, by: 'content' } : 'missing';
  }
  async function send() {
    const body = new FormData();
    body.append('upload', file);
    const failureText = 'The file could not be attached.';
    type Answer = Sparse<BillLinkFile, 'filename'>;
    const stored = await billLinkRequest<Answer>(token, '/files', { method: 'POST', body, failureText });
    return withDefaults(stored, { filename: file.name });
  }
  const place = `bill file ${token} ${file.name}`;
  return writeOnce({ place, body: file.size, adds: true, prepare: () => check, send }, null);
}

/** Attaches files one after another: a refused one does not hold up the others. Rejects with the names of the refused. */
export async function uploadBillFiles(
  token: string,
  files: File[],
  attached: BillLinkFile[],
  onAttached: (stored: BillLinkFile, file: File) => void,
) {
  const all = [...attached];
  const refused: string[] = [];
  let why = '';
  for (const file of files) {
    try {
      const stored = await uploadBillFile(token, file, all);
      all.push(stored);
      onAttached(stored, file);
    } catch (failure) {
      refused.push(file.name);
      why ||= describeApiError(failure);
    }
  }
  if (why) throw new Error(`Not attached: ${refused.join(', ')}. ${why}`);
  return all;
}

export function removeBillFile(token: string, id: number) {
  const check = async () =>
    (await readBillLink(token)).files.some((file) => file.id === id) ? ('missing' as const) : { answer: null };
  const send = () => callBillLink(token, `/files/${id}`, { method: 'DELETE' }).then(() => null);
  return writeOnce({ place: `bill file removal ${id}`, body: null, adds: false, prepare: () => check, send }, null);
}

export const extractBillFile = async (token: string, id: number) =>
  (await billLinkRequest<BillExtraction>(token, `/extract?file_id=${id}`, { method: 'POST' })).lines ?? [];

export const replaceBillBank = (token: string) =>
  billLinkRequest<BankConnectLink>(token, '/bank/replace', { method: 'POST' });
