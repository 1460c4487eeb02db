import { openInWorkspace } from '../address-bar';

/** Raised on the window when a connection must be renewed. The event's `detail` is the server's message. */
export const GOOGLE_RECONNECT_EVENT = 'plovrin:google-reconnect';
export const STRIPE_RECONNECT_EVENT = 'plovrin:stripe-reconnect';

export const needsGoogle = (code?: string | null) => code === 'google_reconnect' || code === 'google_not_connected';
export const needsStripe = (code?: string | null) => code === 'stripe_reconnect';

const announce = (event: string) => (message: string) =>
  void window.dispatchEvent(new CustomEvent(event, { detail: message }));
export const announceGoogleReconnect = announce(GOOGLE_RECONNECT_EVENT);
export const announceStripeReconnect = announce(STRIPE_RECONNECT_EVENT);

/** Opens the screen on which Google is reconnected. */
export const openIntegrations = () => openInWorkspace('/app/integrations');
export const openPayments = () => openInWorkspace('/app/settings/payments');
