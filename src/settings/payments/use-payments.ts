import { useEffect, useState } from 'react';
import { leaveFor } from '../../connections/leave-for';
import { getStripeDebit, getStripeRecipient, getStripeStatus } from '../../connections/stripe-api';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { type Run, resolveAccountReturn, resolveDebitReturn, resolveRecipientReturn } from './payment-returns';
import {
  type Change,
  type ConnectionName,
  type Connections,
  learned,
  type PaymentReturn,
  paymentReturnMode,
  startingPayments,
} from './payments-state';

const FIRST_LOOK_MS = 400;

/** What is told of a return speaks of the connection as it was then, so it goes when that connection has changed. */
const OUTDATED = { status: { notice: undefined }, debit: { openSession: undefined }, recipient: {} };

const READS: { [Name in ConnectionName]: (getToken: TokenGetter) => Promise<Connections[Name]> } = {
  status: getStripeStatus,
  recipient: getStripeRecipient,
  debit: getStripeDebit,
};

/** Starts runs whose changes reach `setState` until the function that it gives back is called. */
function startRuns(
  resolvers: ((run: Run) => Promise<void>)[],
  inputs: Pick<Run, 'address' | 'getToken'>,
  setState: (change: Change) => void,
) {
  const stop = new AbortController();
  const apply = (...changes: Change[]) => {
    if (!stop.signal.aborted) changes.forEach((change) => void setState(change));
  };
  for (const resolve of resolvers) void resolve({ ...inputs, signal: stop.signal, apply });
  return () => stop.abort();
}

/** The person may finish their account in another tab, so it is read again whenever this window gets the focus. */
async function watchRecipient({ getToken, signal, apply }: Run) {
  const look = () =>
    getStripeRecipient(getToken).then(
      (value) =>
        apply((now) => learned('recipient', { value, error: value.ready ? undefined : now.recipient.error })(now)),
      () => {},
    );
  const timer = setTimeout(look, FIRST_LOOK_MS);
  window.addEventListener('focus', look);
  signal.addEventListener('abort', () => {
    clearTimeout(timer);
    window.removeEventListener('focus', look);
  });
}

/** Keeps the three Stripe connections and runs the panel's requests, one at a time. */
export function usePayments(getToken: TokenGetter | null, canManage: boolean, address?: PaymentReturn) {
  const [state, setState] = useState(() => startingPayments(paymentReturnMode(address), getToken !== null));
  const { busy, busyWith, save } = useSaving<'opening'>();

  useEffect(() => {
    if (getToken) return startRuns([resolveRecipientReturn], { address, getToken }, setState);
  }, [getToken, address]);
  useEffect(() => {
    if (getToken && canManage) {
      return startRuns([resolveAccountReturn, resolveDebitReturn], { address, getToken }, setState);
    }
  }, [getToken, canManage, address]);
  const isUnfinished = state.recipient.value?.connected && !state.recipient.value.ready;
  useEffect(() => {
    if (getToken && isUnfinished) return startRuns([watchRecipient], { getToken }, setState);
  }, [getToken, isUnfinished]);

  const clearError = (name: ConnectionName) => setState((now) => (now[name].value ? learned(name, {})(now) : now));

  /** Resolves to whether `request` ran and succeeded. Its failure becomes the error of the connection `name`. */
  async function send(name: ConnectionName, request: (getToken: TokenGetter) => Promise<unknown>, kind?: 'opening') {
    if (!getToken) return false;
    const showFailure = (failure: unknown) => {
      setState(learned(name, { error: describeApiError(failure) }));
      return Promise.reject(failure);
    };
    return save(() => {
      clearError(name);
      return request(getToken).catch(showFailure);
    }, kind);
  }

  /** Like `send`, for a request that answers with the connection's new state. */
  const change = <Name extends ConnectionName>(
    name: Name,
    request: (getToken: TokenGetter) => Promise<Connections[Name]>,
  ) =>
    send(name, async (token) => {
      const value = await request(token);
      setState((now) => ({ ...learned(name, { value })(now), ...OUTDATED[name] }));
    });

  return {
    ...state,
    getToken,
    /** Whether the buttons that send a request are disabled. */
    isLocked: busy || !getToken,
    isBusy: busy,
    isOpening: busyWith === 'opening',
    clearError,
    send,
    change,
    put: <Name extends ConnectionName>(name: Name, value: Connections[Name]) => setState(learned(name, { value })),
    readAgain: <Name extends ConnectionName>(name: Name) => change(name, READS[name]),
    /** Leaves for the page of Stripe that `getLink` names. The panel stays busy until the person comes back. */
    openStripe: (name: ConnectionName, getLink: (getToken: TokenGetter) => Promise<string>) =>
      send(name, async (token) => leaveFor(await getLink(token)), 'opening'),
  };
}
export type PaymentsPanel = ReturnType<typeof usePayments>;
