import { useEffect, useState } from 'react';
import { GhostButton, IconButton, LinkButton, SecondaryButton } from '../../kit/Button';
import { XIcon } from '../../kit/icons';
import {
  GOOGLE_RECONNECT_EVENT,
  openIntegrations,
  openPayments,
  openTemplates,
  type ReconnectEvent,
  STRIPE_RECONNECT_EVENT,
} from '../../lib/requests/reconnect';
import { Banner } from './BottomBanners';

/** Holds what the latest reconnect event has told until the user dismisses it. */
function useReconnectNotice(event: string) {
  const [notice, setNotice] = useState<ReconnectEvent | null>(null);
  useEffect(() => {
    const show = (told: Event) => setNotice(told as ReconnectEvent);
    window.addEventListener(event, show);
    return () => window.removeEventListener(event, show);
  }, [event]);
  return [notice, () => setNotice(null)] as const;
}

/** What a person can do about a Gmail that no longer sends. */
const mendingOf = (isColleagues?: boolean) =>
  isColleagues
    ? { label: 'Choose another mailbox', open: openTemplates }
    : { label: 'Reconnect Google', open: openIntegrations };

export function GoogleReconnectBanner() {
  const [notice, hide] = useReconnectNotice(GOOGLE_RECONNECT_EVENT);
  if (!notice) return null;
  const { label, open } = mendingOf(notice.isColleagues);
  const mend = () => {
    hide();
    open();
  };
  return (
    <Banner role="alert" text={notice.detail || 'Reconnect Google to continue.'}>
      <SecondaryButton onClick={mend}>{label}</SecondaryButton>
      <IconButton name="Dismiss" onClick={hide}>
        <XIcon size={16} />
      </IconButton>
    </Banner>
  );
}

export function StripeReconnectBanner() {
  const [notice, hide] = useReconnectNotice(STRIPE_RECONNECT_EVENT);
  const open = () => {
    hide();
    openPayments();
  };
  if (!notice) return null;
  return (
    <Banner role="alert" text={notice.detail || 'Connect Stripe under Settings → Payments to continue.'}>
      <SecondaryButton onClick={open}>Open Payments</SecondaryButton>
      <GhostButton onClick={hide}>Dismiss</GhostButton>
    </Banner>
  );
}

/** A button for the text of a request that failed for lack of a Google connection. */
export function ReconnectGoogleButton({ isColleagues }: { isColleagues?: boolean }) {
  const { label, open } = mendingOf(isColleagues);
  return <LinkButton onClick={open}>{label}</LinkButton>;
}
export const ReconnectStripeButton = () => <LinkButton onClick={openPayments}>Connect Stripe</LinkButton>;
