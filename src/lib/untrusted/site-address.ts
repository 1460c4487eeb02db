import { SITE_HOST, SITE_WWW_HOST } from '../build-settings';

/** The site's public host names, wherever this build is served from. */
const SITE_HOSTS = [SITE_HOST, SITE_WWW_HOST].filter(Boolean);

/** The URL of the push service worker. The worker can't read build settings, so the query passes it the host names. */
export const SERVICE_WORKER = `/service-worker.js?hosts=${SITE_HOSTS.join()}`;

/**
 * Resolves a notification's link to a URL on this origin. Links to other sites lead to the workspace instead. The
 * service worker has its own copy of this rule.
 */
export function addressWithinSite(address: unknown, page: string = window.location.href): string {
  const here = new URL(page);
  // The phone app's address has no `origin`.
  const site = `${here.protocol}//${here.host}`;
  try {
    const { host, pathname, search, hash } = new URL(String(address || '/app'), site);
    if ([here.host, ...SITE_HOSTS].includes(host)) return site + pathname + search + hash;
  } catch {
    // An invalid URL falls through to the workspace.
  }
  return `${site}/app`;
}
