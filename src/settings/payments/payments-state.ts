import {
  EMPTY_STRIPE_STATUS,
  type StripeDebit,
  type StripeRecipient,
  type StripeStatus,
} from '../../connections/stripe-api';

/** The address to which Stripe sent the person back. */
export type PaymentReturn = { path: string; state: string | null; sessionId: string | null; account: string | null };

/** How the panel was entered. "individual" is the person's own account, "debit" the company's bank. */
type PaymentReturnMode =
  'settings' | 'refresh' | 'return' | 'individual-refresh' | 'individual-return' | 'debit-return';

export function paymentReturnMode(address?: PaymentReturn): PaymentReturnMode {
  if (!address || !/payments|payment-method/.test(address.path)) return 'settings';
  const { path, state, sessionId } = address;
  if (path.includes('/payments/individual/refresh')) return 'individual-refresh';
  if (path.includes('/payments/individual/return')) return 'individual-return';
  if (path.includes('/payments/debit/return')) return 'debit-return';
  if (/\/refresh\/?$/.test(path)) return 'refresh';
  if (/\/return\/?$/.test(path)) return 'return';
  if (state !== null) return 'individual-return';
  return sessionId !== null && path.includes('payment-method') ? 'debit-return' : 'settings';
}

export const PAYMENT_GOALS = [
  { id: 'receive', label: 'Receive reimbursed expenses' },
  { id: 'pay', label: 'Pay reimbursed expenses' },
  { id: 'invoices', label: 'Receive invoice payments' },
] as const;
export type PaymentGoal = (typeof PAYMENT_GOALS)[number]['id'];

export function firstGoal(mode: PaymentReturnMode): PaymentGoal {
  if (mode === 'debit-return') return 'pay';
  return mode === 'return' || mode === 'refresh' ? 'invoices' : 'receive';
}

export type Connections = { status: StripeStatus; recipient: StripeRecipient; debit: StripeDebit };
export type ConnectionName = keyof Connections;
/** With neither `value` nor `error`, the first answer is still awaited. With only `error`, the read has failed. */
type Known<Value> = { value?: Value; error?: string };

type Payments = { [Name in ConnectionName]: Known<Connections[Name]> } & {
  /** The entry that is still being handled. It becomes "settings" once that is done. */
  mode: PaymentReturnMode;
  /** Whether the person's own account is being read again after a return. */
  isChecking: boolean;
  /** Tells how the return of an invoice-payment account ended. */
  notice?: string;
  /** The session of a bank's authorization that could not be finished. The bank that is connected may be an older one. */
  openSession?: string;
};
export type Change = (now: Payments) => Payments;

export function startingPayments(mode: PaymentReturnMode, isLive: boolean): Payments {
  if (isLive) return { mode, isChecking: mode.startsWith('individual'), status: {}, recipient: {}, debit: {} };
  return {
    mode: 'settings',
    isChecking: false,
    status: { value: EMPTY_STRIPE_STATUS },
    recipient: { value: { connected: false, ready: false } },
    debit: { value: { connected: false } },
  };
}

/** Lays `known` over what the panel knows of one connection. Its error is cleared unless `known` has one. */
export const learned =
  <Name extends ConnectionName>(name: Name, known: Known<Connections[Name]>): Change =>
  (now) => ({ ...now, [name]: { value: known.value ?? now[name].value, error: known.error } });

export const settled: Change = (now) => ({ ...now, mode: 'settings' });
export const checked: Change = (now) => ({ ...now, isChecking: false });

const isAwaited = ({ value, error }: Known<unknown>) => value === undefined && error === undefined;

type PaymentsView = 'opening' | 'returning' | 'needs-administrator' | 'loading' | 'settings';

export function viewOf({ mode, status }: Payments, canManage: boolean): PaymentsView {
  if (mode === 'individual-refresh') return 'opening';
  if (mode === 'individual-return') return 'returning';
  if (!canManage) return mode === 'settings' ? 'settings' : 'needs-administrator';
  if (mode === 'refresh') return 'opening';
  if (mode === 'return') return 'returning';
  return isAwaited(status) ? 'loading' : 'settings';
}
