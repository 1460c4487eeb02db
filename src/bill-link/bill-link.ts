// Opening a bill link. What the vendor does with it afterwards is in bill-link-api.ts, outside the page's first load.
import { isApiConfigured } from '../lib/build-settings';
import { leavePage } from '../lib/device/leave-page';
import { ApiError } from '../lib/requests/api-error';
import { answerLost, callLink, type LinkCall } from '../lib/requests/link-call';
import { type Sparse, withDefaults } from '../lib/sparse';
import type { ApiAddressFields } from '../records/address/address-fields';

export type BillLinkFile = { id: number; filename: string };
export type BillLinkBank = Record<'bank_name' | 'last4' | 'holder_name' | 'currency' | 'status', string | null>;
export type BankConnectLink = { url: string };

export type BillLinkState = ApiAddressFields & {
  organization_name: string;
  organization_id: number;
  supplier_name: string;
  contact_name: string | null;
  number: string | null;
  payment_terms: string | null;
  /** The note and the lines are filled only while the bill is being revised. */
  notes: string | null;
  lines: { description: string | null; amount: number | string | null }[];
  revising: boolean;
  submitted: boolean;
  cancelled: boolean;
  expired: boolean;
  /** The link was made for a member who logs a vendor's bill. */
  logging: boolean;
  purpose: string;
  payouts_ready: boolean;
  /** A bank connection was started, finished or not. */
  bank_connected: boolean;
  bank: BillLinkBank | null;
  files: BillLinkFile[];
  bill_id: number | null;
};

type FilesAnswer = { files?: Sparse<BillLinkFile, 'filename'>[] | null };
export type ApiBillLink = Sparse<
  Omit<BillLinkState, 'files'>,
  'organization_name' | 'supplier_name' | 'purpose' | 'lines'
> &
  FilesAnswer;

export const withFiles = <Answer extends FilesAnswer>(answer: Answer) => ({
  ...answer,
  files: (answer.files ?? []).map((file) => withDefaults(file, { filename: 'File' })),
});

export async function callBillLink(token: string, path: string, call: Partial<LinkCall> = {}) {
  if (!isApiConfigured) throw new ApiError(0, 'This link cannot be opened from here.');
  const { failureText = 'Something went wrong. Try again.' } = call;
  const headers = call.body instanceof FormData ? undefined : { Accept: 'application/json' };
  return callLink(`/bill-links/${encodeURIComponent(token)}${path}`, { ...call, headers, failureText }).catch(
    (failure) => {
      const isSilent = failure instanceof ApiError && failure.message.trim() === '';
      throw isSilent ? new ApiError(failure.status, failureText) : failure;
    },
  );
}

export const billLinkRequest = async <Answer>(...call: Parameters<typeof callBillLink>): Promise<Answer> =>
  (await callBillLink(...call)).json().catch(answerLost);

async function requestBillLink(...call: Parameters<typeof callBillLink>): Promise<BillLinkState> {
  const link = await billLinkRequest<ApiBillLink>(...call);
  return withDefaults(withFiles(link), { organization_name: '', supplier_name: '', purpose: '', lines: [] });
}

export const readBillLink = (token: string) => requestBillLink(token, '');

const bankLinkQuery = (next: string, sig: string) => (next && sig ? `?${new URLSearchParams({ next, sig })}` : '');

/** Starts a bank connection, or gives the next step of an unfinished one. */
export const billBankLink = (token: string, next = '', sig = '') =>
  billLinkRequest<BankConnectLink>(token, `/bank${bankLinkQuery(next, sig)}`, { method: 'POST' });

const syncBillBank = (token: string, next: string, sig: string) =>
  requestBillLink(token, `/bank/sync${bankLinkQuery(next, sig)}`, { method: 'POST' });

export type OpenedBillLink = {
  link: BillLinkState;
  isBackFromBank: boolean;
  /** The address asks for the lines to be read out of the first attached file. */
  extracts: boolean;
};

/** Reads the link, or goes on with the bank connection if the page's query comes from there. */
export async function loadBillLink(token: string, query: URLSearchParams): Promise<OpenedBillLink> {
  const bank = query.get('bank');
  const next = query.get('next') ?? '';
  const sig = query.get('sig') ?? '';
  if (bank === '1') return { link: await syncBillBank(token, next, sig), isBackFromBank: true, extracts: false };
  if (bank === 'refresh') await leavePage((await billBankLink(token, next, sig)).url);
  return { link: await readBillLink(token), isBackFromBank: false, extracts: query.get('extract') === '1' };
}
