import { useEffect, useState } from 'react';
import { GhostButton, IconButton, LinkButton, SecondaryButton } from '../../kit/Button';
import { XIcon } from '../../kit/icons';
import {
  GOOGLE_RECONNECT_EVENT,
  openIntegrations,
  openPayments,
  STRIPE_RECONNECT_EVENT,
} from '../../lib/requests/reconnect';
import { Banner } from './BottomBanners';

/** Holds the server's message from the latest reconnect event until the user dismisses it. */
function useReconnectMessage(event: string, fallback: string) {
  const [message, setMessage] = useState('');
  useEffect(() => {
    const show = (told: Event) => setMessage((told as CustomEvent<string>).detail || fallback);
    window.addEventListener(event, show);
    return () => window.removeEventListener(event, show);
  }, [event, fallback]);
  return [message, () => setMessage('')] as const;
}

export function GoogleReconnectBanner() {
  const [message, hide] = useReconnectMessage(GOOGLE_RECONNECT_EVENT, 'Reconnect Google to continue.');
  const reconnect = () => {
    hide();
    openIntegrations();
  };
  if (!message) return null;
  return (
    <Banner role="alert" text={message}>
      <SecondaryButton onClick={reconnect}>Reconnect Google</SecondaryButton>
      <IconButton name="Dismiss" onClick={hide}>
        <XIcon size={16} />
      </IconButton>
    </Banner>
  );
}

export function StripeReconnectBanner() {
  const [message, hide] = useReconnectMessage(
    STRIPE_RECONNECT_EVENT,
    'Connect Stripe under Settings → Payments to continue.',
  );
  const open = () => {
    hide();
    openPayments();
  };
  if (!message) return null;
  return (
    <Banner role="alert" text={message}>
      <SecondaryButton onClick={open}>Open Payments</SecondaryButton>
      <GhostButton onClick={hide}>Dismiss</GhostButton>
    </Banner>
  );
}

type ReconnectButtonProps = { className?: string };

/** A button for a dialog's error text, when the request failed for lack of a Google connection. */
export const ReconnectGoogleButton = ({ className }: ReconnectButtonProps) => (
  <LinkButton className={className} onClick={openIntegrations}>
    Reconnect Google
  </LinkButton>
);
export const ReconnectStripeButton = ({ className }: ReconnectButtonProps) => (
  <LinkButton className={className} onClick={openPayments}>
    Connect Stripe
  </LinkButton>
);
