import type { PaymentReturn } from '../../settings/payments/payments-state';
import type { Workspace } from '../state';

/**
 * What the address at which the page was entered asks of screens that load late. By the time they are there, the
 * address bar has been rewritten without most of it. A field is absent when the address did not ask, or once it is taken.
 */
export type Entry = {
  /** The address to which the payment service sent the person back. `path` has no slash at its end. */
  paymentReturn?: PaymentReturn;
  /** The invoice whose customer is to be asked to finish paying. */
  finishPayingInvoiceId?: string;
  startNewExpense?: true;
  /** The message around which its conversation is to open. */
  chatMessage?: { conversationId: number; messageId: number };
};

export const isReturnPath = (pathname: string) => /\/(return|refresh)\/?$/.test(pathname);

export function readEntry(address: URL): Entry {
  const entry = readRequest(address);
  const { pathname, searchParams: query } = address;
  const state = query.get('state');
  const sessionId = query.get('session_id');
  const account = query.get('account');
  const isAnswer = state !== null || sessionId !== null || account !== null;
  if (isAnswer || isReturnPath(pathname)) {
    entry.paymentReturn = { path: pathname.replace(/\/$/, ''), state, sessionId, account };
  }
  return entry;
}

/** What the address of a notice or a link asks, which may also open within the page. */
export function readRequest({ pathname, searchParams: query }: URL): Entry {
  const entry: Entry = {};
  const invoice = query.get('invoice');
  if (invoice && query.get('remind') === 'action') entry.finishPayingInvoiceId = invoice;
  if (query.get('new') === 'expense') entry.startNewExpense = true;
  const [, conversation, message] = /^\/app\/chat\/c\/(\d+)\/m\/(\d+)\/?$/.exec(pathname) ?? [];
  if (message) entry.chatMessage = { conversationId: Number(conversation), messageId: Number(message) };
  return entry;
}

/** Gives one request of the entry address and forgets it, so that a screen that opens again does not act twice. */
export function takeEntry<Name extends keyof Entry>(w: Workspace, name: Name): Entry[Name] {
  const { entry } = w.getState();
  if (entry[name] !== undefined) w.setState({ entry: { ...entry, [name]: undefined } });
  return entry[name];
}
