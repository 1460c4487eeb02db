/** Raised on the window, with the text to show, when a connection must be renewed. */
export type ReconnectEvent = CustomEvent<string> & {
  /** Only its owner can renew a colleague's Gmail. */
  isColleagues?: boolean;
};
export const GOOGLE_RECONNECT_EVENT = 'plovrin:google-reconnect';
export const STRIPE_RECONNECT_EVENT = 'plovrin:stripe-reconnect';

export const needsGoogle = (code?: string | null) => code === 'google_reconnect' || code === 'google_not_connected';
export const needsStripe = (code?: string | null) => code === 'stripe_reconnect';

const announce = (event: string) => (message: string, isColleagues?: boolean) =>
  void window.dispatchEvent(Object.assign(new CustomEvent(event, { detail: message }), { isColleagues }));
export const announceGoogleReconnect = announce(GOOGLE_RECONNECT_EVENT);
export const announceStripeReconnect = announce(STRIPE_RECONNECT_EVENT);

/** Where Google is reconnected. */
export const INTEGRATIONS = '/app/integrations';
/** Where the mailbox is chosen that sends invoices. */
export const TEMPLATES = '/app/templates';
export const PAYMENTS = '/app/settings/payments';
