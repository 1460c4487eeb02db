import { SITE_HOST } from '../build-settings';

const isOwnHost = (host: string) =>
  host === 'localhost' ||
  host === '127.0.0.1' ||
  (SITE_HOST !== '' && `.${host}`.endsWith(`.${SITE_HOST.toLowerCase()}`));

/** Moves a token link that the server built for its public host to the origin on which this client runs. */
export function linkOnThisOrigin(link: string, pathPrefix: string, page = window.location.href): string {
  const trimmed = link.trim();
  if (!trimmed) return '';
  try {
    const { pathname, search, hash } = new URL(trimmed, page);
    const { hostname, origin } = new URL(page);
    return pathname.startsWith(pathPrefix) && isOwnHost(hostname) ? origin + pathname + search + hash : trimmed;
  } catch {
    return trimmed;
  }
}

export const billLinkOnThisOrigin = (link: string) => linkOnThisOrigin(link, '/bill/');
