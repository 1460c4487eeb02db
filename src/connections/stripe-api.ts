import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { apiChange } from '../lib/requests/writes';
import { type Sparse, withDefaults } from '../lib/sparse';
import { publicOrigin } from '../lib/untrusted/token-link';

/** Something that Stripe still asks of an account. The server may send ids that are not listed here. */
export type StripeNoticeId = 'bank' | 'identity' | 'document' | 'review';

/** An account of the organization into which customers pay their invoices. */
export type StripeAccount = {
  id: number;
  nickname: string;
  primary: boolean;
  ready: boolean;
  payout_failed: boolean;
  notices?: StripeNoticeId[] | null;
};

/** The ways in which customers may pay. An absent one is on. */
type StripePaymentMethods = { card?: boolean | null; bank_debit?: boolean | null };

export type StripeStatus = StripePaymentMethods & {
  /** Whether invoice payments can be taken. */
  ready: boolean;
  accounts: StripeAccount[];
};
export const EMPTY_STRIPE_STATUS: StripeStatus = { ready: false, accounts: [] };

/** The signed-in person's own account, into which their expenses or bills are paid. */
export type StripeRecipient = {
  connected: boolean;
  ready: boolean;
  notices?: StripeNoticeId[] | null;
  name?: string | null;
};

/** The company's bank, from which reimbursements are pulled. */
export type StripeDebit = {
  connected: boolean;
  bank_name?: string | null;
  last4?: string | null;
  /** Whether Stripe waits for the check by small deposits. */
  pending_verification?: boolean;
  verification_url?: string | null;
  session_id?: string | null;
};

const STRIPE = '/integrations/stripe';
const RECIPIENT = `${STRIPE}/recipient`;
const DEBIT = `${STRIPE}/debit`;

/** Asks for the address of one of Stripe's own pages. */
const pageFrom = async (path: string, body: object, getToken: TokenGetter) =>
  (await apiPost<{ url: string }>(path, body, getToken)).url;

type StatusAnswer = Omit<StripeStatus, 'accounts'> & { accounts?: Sparse<StripeAccount, 'nickname'>[] | null };
const statusOf = (answer: StatusAnswer): StripeStatus => ({
  ...answer,
  accounts: (answer.accounts ?? []).map((account) => withDefaults(account, { nickname: '' })),
});

export const getStripeStatus = async (getToken: TokenGetter) => statusOf(await apiGet<StatusAnswer>(STRIPE, getToken));

/** E-mails the one-time code that `startStripeAccount` needs. */
export const requestStripeCode = (getToken: TokenGetter) => apiPost(`${STRIPE}/code`, {}, getToken);

export const startStripeAccount = (
  code: string,
  account: { nickname: string } | { account_id: number },
  getToken: TokenGetter,
) => pageFrom(`${STRIPE}/start`, { code: code.trim(), ...account }, getToken);

/** Gives a new address for an onboarding whose link has expired. */
export const refreshStripeAccount = (accountId: number | undefined, getToken: TokenGetter) =>
  pageFrom(`${STRIPE}/refresh`, { account_id: accountId }, getToken);

export const completeStripeReturn = async (state: string, getToken: TokenGetter) =>
  statusOf(await apiPost<StatusAnswer>(`${STRIPE}/return`, { state }, getToken));

export const removeStripeAccount = (accountId: number, getToken: TokenGetter) =>
  apiChange('DELETE', `${STRIPE}/accounts/${accountId}`, undefined, getToken, {
    read: () => getStripeStatus(getToken),
    isDone: ({ accounts }) => !accounts.some(({ id }) => id === accountId),
  }).then(statusOf);

export const setPrimaryStripeAccount = (accountId: number, getToken: TokenGetter) =>
  apiChange('POST', `${STRIPE}/accounts/${accountId}/primary`, {}, getToken, {
    read: () => getStripeStatus(getToken),
    isDone: ({ accounts }) => accounts.some(({ id, primary }) => id === accountId && primary),
  }).then(statusOf);

export const paymentMethodsOf = ({ card, bank_debit }: StripePaymentMethods) => ({
  card: card !== false,
  bank_debit: bank_debit !== false,
});

/** Switches a method on or off. The other one is sent as it is stored: a colleague may have switched it meanwhile. */
export async function saveStripePaymentMethods(
  changes: Partial<ReturnType<typeof paymentMethodsOf>>,
  getToken: TokenGetter,
) {
  const read = async () => paymentMethodsOf(await getStripeStatus(getToken));
  const methods = { ...(await read()), ...changes };
  await apiChange('PATCH', `${STRIPE}/payment-methods`, methods, getToken, { read });
  return methods;
}

export const getStripeRecipient = (getToken: TokenGetter) => apiGet<StripeRecipient>(RECIPIENT, getToken);

/** E-mails the one-time code that `startStripeRecipient` needs. */
export const requestStripeRecipientCode = (getToken: TokenGetter) => apiPost(`${RECIPIENT}/code`, {}, getToken);

export const startStripeRecipient = (code: string, nickname: string, getToken: TokenGetter) =>
  pageFrom(`${RECIPIENT}/start`, { code: code.trim(), nickname: nickname.trim() }, getToken);

export const refreshStripeRecipient = (getToken: TokenGetter) => pageFrom(`${RECIPIENT}/refresh`, {}, getToken);

export const completeStripeRecipientReturn = (state: string, getToken: TokenGetter) =>
  apiPost<StripeRecipient>(`${RECIPIENT}/return`, { state }, getToken);

export const nameStripeRecipient = (nickname: string, getToken: TokenGetter) =>
  apiChange('POST', `${RECIPIENT}/nickname`, { nickname }, getToken, {
    read: () => getStripeRecipient(getToken),
    isDone: ({ name }) => name === nickname,
  });

export const removeStripeRecipient = (getToken: TokenGetter) =>
  apiChange('DELETE', RECIPIENT, undefined, getToken, {
    read: () => getStripeRecipient(getToken),
    isDone: ({ connected }) => !connected,
  });

export const getStripeDebit = (getToken: TokenGetter) => apiGet<StripeDebit>(DEBIT, getToken);

export const startStripeDebit = (getToken: TokenGetter) =>
  pageFrom(`${DEBIT}/start`, { return_origin: publicOrigin() || undefined }, getToken);

/** Also asks again whether a bank that waited for its verification has passed it. */
export const completeStripeDebitReturn = (sessionId: string, getToken: TokenGetter) =>
  apiPost<StripeDebit>(`${DEBIT}/return`, { session_id: sessionId }, getToken);

export const removeStripeDebit = (getToken: TokenGetter) =>
  apiChange('DELETE', DEBIT, undefined, getToken, {
    read: () => getStripeDebit(getToken),
    isDone: ({ connected }) => !connected,
  });
