import { type ReactNode, useEffect, useState } from 'react';
import { GhostButton, IconButton, SecondaryButton } from '../../kit/Button';
import { AlertTriangleIcon, XIcon } from '../../kit/icons';
import { GOOGLE_RECONNECT_EVENT, openIntegrations, openPayments, STRIPE_RECONNECT_EVENT } from '../../lib/reconnect';
import { bannerClass } from './BottomBanners';

/** The server's words about a connection that must be made again, from its event until they are put away. */
function useReconnectMessage(event: string, fallback: string) {
  const [message, setMessage] = useState('');
  useEffect(() => {
    const show = (told: Event) => setMessage((told as CustomEvent<string>).detail || fallback);
    window.addEventListener(event, show);
    return () => window.removeEventListener(event, show);
  }, [event, fallback]);
  return [message, () => setMessage('')] as const;
}

const ReconnectBanner = ({ message, children }: { message: string; children: ReactNode }) =>
  message && (
    <div role="alert" className={`${bannerClass} border-warning/40 bg-warning-soft`}>
      <AlertTriangleIcon size={16} className="shrink-0 text-warning" />
      <p className="min-w-48 flex-1 [overflow-wrap:anywhere]">{message}</p>
      {children}
    </div>
  );

export function GoogleReconnectBanner() {
  const [message, hide] = useReconnectMessage(GOOGLE_RECONNECT_EVENT, 'Reconnect Google to continue.');
  const reconnect = () => {
    hide();
    openIntegrations();
  };
  return (
    <ReconnectBanner message={message}>
      <SecondaryButton onClick={reconnect}>Reconnect Google</SecondaryButton>
      <IconButton name="Dismiss" onClick={hide}>
        <XIcon size={16} />
      </IconButton>
    </ReconnectBanner>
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
  return (
    <ReconnectBanner message={message}>
      <SecondaryButton onClick={open}>Open Payments</SecondaryButton>
      <GhostButton onClick={hide}>Dismiss</GhostButton>
    </ReconnectBanner>
  );
}
