import { SITE_HOST, SITE_WWW_HOST } from '../build-settings';

/** The host names under which the site is known, wherever this copy of it runs. */
const SITE_HOSTS = [SITE_HOST, SITE_WWW_HOST].filter(Boolean);

/** The file in the site's root that shows pushed notices. It can't read build settings, so the address tells it the host names. */
export const SERVICE_WORKER = `/service-worker.js?hosts=${SITE_HOSTS.join()}`;

/**
 * Where an address that a notice brings along leads: always within this site, else to the workspace.
 * The service worker has its own copy of this rule.
 */
export function addressWithinSite(address: unknown, page: string = window.location.href): string {
  const here = new URL(page);
  try {
    const { host, pathname, search, hash } = new URL(String(address || '/app'), here.origin);
    if ([here.host, ...SITE_HOSTS].includes(host)) return here.origin + pathname + search + hash;
  } catch {
    // Not an address at all.
  }
  return `${here.origin}/app`;
}
