import { useState } from 'react';
import { LinkButton, SecondaryButton } from '../../kit/Button';
import { LockIcon } from '../../kit/icons';
import { openInWorkspace } from '../../lib/address';
import { readStored, writeStored } from '../../lib/stored';
import { useAuth } from '../AuthProvider';
import { bannerClass } from '../banners/BottomBanners';
import { reminder } from './rules';

const HIDDEN_UNTIL_KEY = 'plovrin.mfa.bannerHiddenUntil';
const DAY = 86_400_000;

/** Reminds of two-step verification until it is on; for a day at a time it can be put away. */
export function MfaBanner() {
  const text = reminder(useAuth().me?.mfa);
  const [hidden, setHidden] = useState(() => Number(readStored(HIDDEN_UNTIL_KEY)) > Date.now());
  if (!text || hidden) return null;

  function notNow() {
    writeStored(HIDDEN_UNTIL_KEY, String(Date.now() + DAY));
    setHidden(true);
  }
  return (
    <div role="status" aria-label="Two-step verification" className={`${bannerClass} border-line bg-raised`}>
      <LockIcon size={16} className="mt-0.5 shrink-0 text-accent-ink" />
      <p className="min-w-48 flex-1">{text}</p>
      <SecondaryButton onClick={() => openInWorkspace('/app/settings/my-account')}>Set it up</SecondaryButton>
      <LinkButton onClick={notNow}>Not now</LinkButton>
    </div>
  );
}
