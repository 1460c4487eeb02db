import { isMobileBuild } from '../lib/build-settings';
import type { TokenGetter } from '../lib/requests/api';
import { announceGoogleResult, type GoogleConnectResult } from './connect-results';
import { type GoogleService, type GoogleStatus, getGoogleStatus, startGoogleConnect } from './google-api';
import { openBrowserUntilClosed } from './leave-for';

const WIDTH = 520;
const HEIGHT = 700;

/** Opens a blank window for a consent page. Call it within the press, or the browser blocks it and this gives null. */
export function openConsentPopup(): Window | null {
  if (isMobileBuild) return null;
  const left = Math.round(Math.max(0, window.screenX + (window.outerWidth - WIDTH) / 2));
  const top = Math.round(Math.max(0, window.screenY + (window.outerHeight - HEIGHT) / 2));
  const features = `popup=yes,width=${WIDTH},height=${HEIGHT},left=${left},top=${top}`;
  return window.open('about:blank', 'plovrin-google-connect', features);
}

function resultOf(services: readonly GoogleService[], status: GoogleStatus): GoogleConnectResult {
  const refused = services.filter((service) => !status[service]);
  if (refused.length === 0) return 'connected';
  return refused.every((service) => service === 'gmail_read') ? 'read_denied' : 'denied';
}

/** The phone's consent flow. Its in-app browser shares no channel with the app, so the status tells the result. */
export async function connectGoogleInBrowser(
  services: readonly GoogleService[],
  getToken: TokenGetter,
  getUrl = () => startGoogleConnect(services, getToken, true),
): Promise<GoogleConnectResult> {
  await openBrowserUntilClosed(await getUrl());
  const status = await getGoogleStatus(getToken).catch(() => null);
  const result = status ? resultOf(services, status) : 'error';
  announceGoogleResult(result);
  return result;
}
