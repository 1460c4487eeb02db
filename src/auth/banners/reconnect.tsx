import { useEffect, useState } from 'react';
import { GhostButton, IconButton, LinkButton, SecondaryButton } from '../../kit/Button';
import { XIcon } from '../../kit/icons';
import { isDialogOpen } from '../../kit/pop-ups/layers';
import { askToLeave } from '../../kit/use-unsaved';
import { openInWorkspace } from '../../lib/address-bar';
import { isMobileBuild } from '../../lib/build-settings';
import { hasUnsaved } from '../../lib/leaving';
import {
  GOOGLE_RECONNECT_EVENT,
  INTEGRATIONS,
  PAYMENTS,
  type ReconnectEvent,
  STRIPE_RECONNECT_EVENT,
  TEMPLATES,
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

const ASK_FOR_MAILBOX = 'An administrator can choose another mailbox.';

type GmailOwner = {
  /** Whether a colleague's Gmail sends the mails. Only that colleague can reconnect it. */
  isColleagues?: boolean;
  mayManageSettings: boolean;
};

/** What the person can do about a Gmail that no longer sends. Null if they have to ask an administrator. */
function mendingOf({ isColleagues, mayManageSettings }: GmailOwner) {
  if (!isColleagues) return { label: 'Reconnect Google', page: INTEGRATIONS };
  return mayManageSettings ? { label: 'Choose another mailbox', page: TEMPLATES } : null;
}

export function GoogleReconnectBanner({ mayManageSettings }: Pick<GmailOwner, 'mayManageSettings'>) {
  const [notice, hide] = useReconnectNotice(GOOGLE_RECONNECT_EVENT);
  if (!notice) return null;
  const mending = mendingOf({ isColleagues: notice.isColleagues, mayManageSettings });
  const text = notice.detail || 'Reconnect Google to continue.';
  const mend = (page: string) => {
    hide();
    openInWorkspace(page);
  };
  return (
    <Banner role="alert" text={mending ? text : `${text} ${ASK_FOR_MAILBOX}`}>
      {mending && <SecondaryButton onClick={() => mend(mending.page)}>{mending.label}</SecondaryButton>}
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
    openInWorkspace(PAYMENTS);
  };
  if (!notice) return null;
  return (
    <Banner role="alert" text={notice.detail || 'Connect Stripe under Settings → Payments to continue.'}>
      <SecondaryButton onClick={open}>Open Payments</SecondaryButton>
      <GhostButton onClick={hide}>Dismiss</GhostButton>
    </Banner>
  );
}

/** Keeps what is typed in an open dialog: a new tab shows the page. The phone app has no tabs, and asks first. */
async function openBesideDialog(page: string) {
  if (isDialogOpen() && !isMobileBuild) window.open(page, '_blank', 'noopener');
  // A dialog that knows of unsaved work asks by itself.
  else if (!isDialogOpen() || hasUnsaved() || (await askToLeave())) openInWorkspace(page);
}

/** Ends the text of a request that failed for lack of a Google connection: with a button, or with whom to ask. */
export function ReconnectGoogleButton(owner: GmailOwner) {
  const mending = mendingOf(owner);
  if (!mending) return ASK_FOR_MAILBOX;
  return <LinkButton onClick={() => openBesideDialog(mending.page)}>{mending.label}</LinkButton>;
}
export const ReconnectStripeButton = () => (
  <LinkButton onClick={() => openBesideDialog(PAYMENTS)}>Connect Stripe</LinkButton>
);
