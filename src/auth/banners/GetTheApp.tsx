/*
 * Shows a bar with store and app links when the user agent is that of a phone or tablet. The
 * platform decides the store link and its text; the address decides whether this page can also be
 * opened in the app. Dismissal is kept both in state and in session storage.
 */
import { useState } from 'react';
import { buttonClass, IconButton } from '../../kit/Button';
import { XIcon } from '../../kit/icons';
import { useAddress } from '../../lib/address-bar';
import { BRAND_NAME, isMobileBuild } from '../../lib/build-settings';
import { readStored, writeStored } from '../../lib/device/stored';
import { detectStorePlatform, openInAppLink, STORE_LINKS } from './app-links';

const GET_APP_DISMISS_KEY = 'plovrin.get-the-app.put-away';
/**
 * Written to follow "or" in a sentence, hence the small first letter. Where no app link exists,
 * the text stands alone and is capitalized below.
 */
const STORE_TEXTS = { ios: 'get it from the App Store.', android: 'download it for Android.' };

/** Suggests the phone app to users of a mobile browser. Once dismissed, it stays away for the browser session. */
export function GetTheApp() {
  const address = useAddress();
  // Storage is read once, when the component mounts. Later changes come through `setPutAway`.
  const [putAway, setPutAway] = useState(() => readStored(GET_APP_DISMISS_KEY, 'sessionStorage') === '1');
  // These early returns must stay below the hooks, which React needs in the same order at each
  // render.
  if (isMobileBuild || putAway || !address) return null;
  const platform = detectStorePlatform(navigator.userAgent, navigator.maxTouchPoints);
  if (!platform) return null;

  // Undefined outside `/app`. At `/` on an iPhone only "Get the app" remains, and it takes the
  // primary style.
  const link = openInAppLink(platform, address);
  const store = STORE_TEXTS[platform];
  function notNow() {
    // The stored mark keeps the bar away after a remount or reload in this tab, and the state
    // hides it now.
    writeStored(GET_APP_DISMISS_KEY, '1', 'sessionStorage');
    setPutAway(true);
  }
  return (
    <div
      role="status"
      aria-label={`Get the ${BRAND_NAME} app`}
      className="sticky top-0 z-banner flex items-start justify-between gap-3 border-line border-b bg-raised pt-[max(0.75rem,env(safe-area-inset-top))] pr-2 pb-3 pl-4 text-sm shadow-menu"
    >
      <div>
        <p className="font-semibold">{BRAND_NAME} works better in the app</p>
        <p className="text-ink-2 text-xs">
          {link ? `Open this page in it, or ${store}` : store.charAt(0).toUpperCase() + store.slice(1)}
        </p>
        <div className="mt-2.5 flex flex-wrap gap-2">
          {link && (
            <a href={link} className={buttonClass('primary')}>
              Open in app
            </a>
          )}
          <a
            href={STORE_LINKS[platform]}
            target="_blank"
            rel="noopener noreferrer"
            className={buttonClass(link ? 'secondary' : 'primary')}
          >
            Get the app
          </a>
        </div>
      </div>
      <IconButton name="Not now" onClick={notNow} className="-mt-1.5 size-8">
        <XIcon size={16} />
      </IconButton>
    </div>
  );
}
