import { useEffect, useEffectEvent, useState } from 'react';
import { isMobileBuild } from '../lib/build-settings';
import { leavePage } from '../lib/device/leave-page';
import type { TokenGetter } from '../lib/requests/api';
import { describeApiError } from '../lib/requests/api-error';
import { demandSafeLink } from '../lib/untrusted/safe-link';
import { type GoogleConnectResult, onGoogleResult } from './connect-results';
import { type GoogleService, startGoogleConnect } from './google-api';
import { connectGoogleInBrowser, openConsentPopup } from './google-consent';

const WATCH_MS = 500;
/** How long a result may still arrive after its window has closed. */
const GRACE_MS = 1000;

type GoogleConnectOptions = {
  /** Called for every result. `isOwn` is false when another screen or window started the flow. */
  onResult: (result: GoogleConnectResult, isOwn: boolean) => void;
  /** Called when the consent window was closed without a result. */
  onClosed?: () => void;
  /** Called with the text of `error` when the flow could not start. */
  onFailed?: (why: string) => void;
};

/**
 * Asks Google for permissions: in a pop-up, in the phone's in-app browser, or, when pop-ups are blocked, in the app's
 * own window. Call `connect` within the press. `error` tells why the flow could not start.
 */
export function useGoogleConnect(getToken: TokenGetter | null, { onResult, onClosed, onFailed }: GoogleConnectOptions) {
  const [flow, setFlow] = useState<{ popup: Window | null } | null>(null);
  const [error, setError] = useState<string | null>(null);

  const take = useEffectEvent((result: GoogleConnectResult) => {
    setFlow(null);
    onResult(result, flow !== null);
  });
  useEffect(() => onGoogleResult((result) => take(result)), []);

  const giveUp = useEffectEvent(() => {
    setFlow(null);
    onClosed?.();
  });
  const popup = flow?.popup;
  useEffect(() => (popup ? whenClosed(popup, () => giveUp()) : undefined), [popup]);

  /** `getUrl` gives the consent address when it is not that of `startGoogleConnect`. */
  function connect(services: readonly GoogleService[], getUrl?: (popup: boolean) => Promise<string>) {
    if (!getToken || flow) return;
    const getConsentUrl = getUrl ?? ((inPopup: boolean) => startGoogleConnect(services, getToken, inPopup));
    const opened = openConsentPopup();
    setError(null);
    setFlow({ popup: opened });
    // Without a pop-up the app's own window leaves, and Back may bring this very page back.
    const showConsent = (url: string) => {
      if (!opened) return leavePage(url).then(() => setFlow(null));
      demandSafeLink(url);
      opened.location.assign(url);
    };
    const started = isMobileBuild
      ? connectGoogleInBrowser(services, getToken, () => getConsentUrl(true))
      : getConsentUrl(opened !== null).then(showConsent);
    started.catch((failure) => {
      opened?.close();
      setFlow(null);
      const why = `Could not start Google sign-in: ${describeApiError(failure)}`;
      setError(why);
      onFailed?.(why);
    });
  }

  return { isConnecting: flow !== null, error, connect };
}

/** A window of another origin raises no event when it closes, so it is polled. Gives back the function that stops. */
function whenClosed(popup: Window, onClosed: () => void) {
  const look = () => {
    timer = popup.closed ? setTimeout(onClosed, GRACE_MS) : setTimeout(look, WATCH_MS);
  };
  let timer = setTimeout(look, WATCH_MS);
  return () => clearTimeout(timer);
}
