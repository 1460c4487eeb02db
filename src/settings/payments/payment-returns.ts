// Each function here reads one connection when the panel opens, after finishing the return that concerns it.
import {
  completeStripeDebitReturn,
  completeStripeRecipientReturn,
  completeStripeReturn,
  getStripeDebit,
  getStripeRecipient,
  getStripeStatus,
  refreshStripeAccount,
  refreshStripeRecipient,
} from '../../connections/stripe-api';
import { leavePage } from '../../lib/device/leave-page';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { wait } from '../../lib/wait';
import { type Change, checked, learned, type PaymentReturn, paymentReturnMode, settled } from './payments-state';

const POLLS = 6;
const POLL_MS = 300;

export type Run = {
  address?: PaymentReturn;
  getToken: TokenGetter;
  /** The signal is aborted when the panel is gone, or a newer run has taken over. */
  signal: AbortSignal;
  apply: (...changes: Change[]) => void;
};

const callsByAddress = new WeakMap<PaymentReturn, Promise<unknown>>();

/** A return's token can be used only once, so a second run for the same address joins the call of the first. */
function callOnce<Answer>(address: PaymentReturn, call: () => Promise<Answer>) {
  if (!callsByAddress.has(address)) callsByAddress.set(address, call());
  return callsByAddress.get(address) as Promise<Answer>;
}

/** Goes to Stripe with a new link. Resolves when the person comes back with the browser's Back button. */
async function reopenStripe(address: PaymentReturn, signal: AbortSignal, getLink: () => Promise<string>) {
  const link = await callOnce(address, getLink);
  if (!signal.aborted) await leavePage(link);
}

const orNothing = <Value>(read: Promise<Value>) => read.catch(() => undefined);

/** The id in the address, unless it is missing or no number. */
function accountIdOf({ account }: PaymentReturn) {
  const id = Number(account);
  return account && Number.isFinite(id) ? id : undefined;
}

export async function resolveAccountReturn({ address, getToken, signal, apply }: Run) {
  const mode = paymentReturnMode(address);
  // A return of the person's own account is settled by `resolveRecipientReturn`.
  const isOwnReturn = mode.startsWith('individual');
  try {
    if (address && mode === 'refresh') {
      await reopenStripe(address, signal, () => refreshStripeAccount(accountIdOf(address), getToken));
    }
    const state = mode === 'return' && address?.state;
    if (address && state) {
      const value = await callOnce(address, () => completeStripeReturn(state, getToken));
      const notice = value.ready
        ? 'Stripe can charge cards and pay out to this company.'
        : 'Stripe setup is not finished. Invoices can still be sent. Continue the same setup when you are ready.';
      apply(learned('status', { value }), (now) => ({ ...now, notice }));
    } else {
      const value = await getStripeStatus(getToken);
      const isUnconfirmed = mode === 'return' && !value.ready && value.accounts.length === 0;
      apply(learned('status', { value, error: isUnconfirmed ? 'Stripe could not be confirmed' : undefined }));
    }
  } catch (failure) {
    const value = await orNothing(getStripeStatus(getToken));
    const isMended = value && (isOwnReturn || mode === 'settings' || mode === 'debit-return');
    apply(learned('status', { value, error: isMended ? undefined : describeApiError(failure) }));
  }
  if (!isOwnReturn) apply(settled);
}

/** Stripe may need a moment before it calls a finished account ready, so the account is read a few more times. */
async function finishRecipient(address: PaymentReturn, { getToken, signal, apply }: Run) {
  apply(settled);
  let value = await callOnce(address, () => completeStripeRecipientReturn(address.state ?? '', getToken));
  for (let polls = 0; polls < POLLS && !value.ready; polls++) {
    apply(learned('recipient', { value }));
    await wait(POLL_MS);
    if (signal.aborted) break;
    value = await getStripeRecipient(getToken);
  }
  return value;
}

export async function resolveRecipientReturn(run: Run) {
  const { address, getToken, signal, apply } = run;
  const mode = paymentReturnMode(address);
  try {
    if (address && mode === 'individual-refresh') {
      await reopenStripe(address, signal, () => refreshStripeRecipient(getToken));
    }
    const isReturn = address && mode === 'individual-return';
    const value = await (isReturn ? finishRecipient(address, run) : getStripeRecipient(getToken));
    apply(learned('recipient', { value }), checked);
  } catch (failure) {
    const value = await orNothing(getStripeRecipient(getToken));
    apply(
      learned('recipient', { value, error: value?.connected ? undefined : describeApiError(failure) }),
      checked,
      settled,
    );
  }
  if (mode === 'individual-refresh') apply(settled);
}

export async function resolveDebitReturn({ address, getToken, apply }: Run) {
  const sessionId = paymentReturnMode(address) === 'debit-return' && address?.sessionId;
  try {
    const value = await (address && sessionId
      ? callOnce(address, () => completeStripeDebitReturn(sessionId, getToken))
      : getStripeDebit(getToken));
    apply(learned('debit', { value }));
  } catch (failure) {
    const value = sessionId ? await orNothing(getStripeDebit(getToken)) : undefined;
    apply(learned('debit', { value, error: describeApiError(failure) }), (now) => ({
      ...now,
      openSession: sessionId || undefined,
    }));
  }
}
