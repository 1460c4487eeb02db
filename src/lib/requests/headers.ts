import { BUILD_ID } from '../build-settings';
import { nativeAppPlatform } from '../device/platform';
import { keptId } from '../device/stored';
import { getCurrentOrganizationId, ORG_HEADER } from './current-organization';
import { proofHeaders } from './two-step';

let appInfoAsked = false;
let appVersion: string | undefined;

/** Reads the native app's version once. Requests don't wait for it, so the first few are sent without a version. */
function askAppInfo() {
  appInfoAsked = true;
  import('@capacitor/app')
    .then(({ App }) => App.getInfo())
    .then(({ version, build }) => {
      appVersion = `${version} (${build})`;
    })
    .catch(() => {});
}

/** The headers that identify the client on every API request, signed in or not. */
export function clientHeaders(): Record<string, string> {
  const platform = nativeAppPlatform();
  if (platform && !appInfoAsked) askAppInfo();
  return {
    'X-Client-Platform': platform ?? 'web',
    ...(appVersion && { 'X-Client-Version': appVersion }),
    'X-Client-Build': BUILD_ID,
  };
}

const hex = (bytes: Uint8Array) => Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
const deviceId = keptId('plovrin.device.id', /^[\w-]{16,64}$/, () => hex(crypto.getRandomValues(new Uint8Array(16))));

/**
 * The headers of an authenticated request. They are built per request, so a new organization or proof applies at once.
 */
export function authHeaders(token: string): Record<string, string> {
  const organizationId = getCurrentOrganizationId();
  return {
    ...clientHeaders(),
    ...(globalThis.crypto && { 'X-Device-Id': deviceId() }),
    ...(organizationId && { [ORG_HEADER]: String(organizationId) }),
    ...proofHeaders(),
    Authorization: `Bearer ${token}`,
  };
}
