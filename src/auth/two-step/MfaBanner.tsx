import { useState } from 'react';
import { LinkButton, SecondaryButton } from '../../kit/Button';
import { openInWorkspace, useAddress } from '../../lib/address-bar';
import { readStored, writeStored } from '../../lib/device/stored';
import { DAY_MS } from '../../lib/formats/due';
import { useAuth } from '../AuthProvider';
import { Banner } from '../banners/BottomBanners';
import { reminder } from './mfa-rules';

const HIDDEN_UNTIL_KEY = 'plovrin.mfa.bannerHiddenUntil';
const SET_UP = '/app/settings/my-account';

/** Reminds the user to turn on two-step verification. "Not now" hides the banner for a day. */
export function MfaBanner() {
  const text = reminder(useAuth().me?.mfa);
  const [hidden, setHidden] = useState(() => Number(readStored(HIDDEN_UNTIL_KEY)) > Date.now());
  // On the setup page the banner doesn't float, or on a phone it would cover the button that turns verification on.
  const resting = useAddress()?.pathname.startsWith(SET_UP);
  if (!text || hidden) return null;

  function notNow() {
    writeStored(HIDDEN_UNTIL_KEY, String(Date.now() + DAY_MS));
    setHidden(true);
  }
  return (
    <Banner role="status" aria-label="Two-step verification" text={text} resting={resting}>
      <SecondaryButton onClick={() => openInWorkspace(SET_UP)}>Set it up</SecondaryButton>
      <LinkButton className="tap" onClick={notNow}>
        Not now
      </LinkButton>
    </Banner>
  );
}
