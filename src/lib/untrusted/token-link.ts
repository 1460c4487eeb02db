import { isMobileBuild, SITE_HOST } from '../build-settings';

const isOwnHost = (host: string) =>
  host === 'localhost' ||
  host === '127.0.0.1' ||
  (SITE_HOST !== '' && `.${host}`.endsWith(`.${SITE_HOST.toLowerCase()}`));

/** The origin of links that the client makes for other people. The phone app's own address opens nowhere else. */
export const publicOrigin = () => (isMobileBuild ? `https://${SITE_HOST}` : window.location.origin);

/**
 * Moves a token link that the server built for its public host to the origin on which this client runs, so that its
 * page opens here.
 */
export function pageOnThisOrigin(link: string, pathPrefix: string, page = window.location.href): string {
  const trimmed = link.trim();
  if (!trimmed) return '';
  try {
    const { pathname, search, hash } = new URL(trimmed, page);
    // The phone app's address has no `origin`.
    const { hostname, protocol, host } = new URL(page);
    const isOwnPage = pathname.startsWith(pathPrefix) && isOwnHost(hostname);
    return isOwnPage ? `${protocol}//${host}${pathname}${search}${hash}` : trimmed;
  } catch {
    return trimmed;
  }
}

/** A token link from the server, as other people get it. */
export const linkOnThisOrigin = (link: string, pathPrefix: string) =>
  isMobileBuild ? link.trim() : pageOnThisOrigin(link, pathPrefix);

export const billLinkOnThisOrigin = (link: string) => linkOnThisOrigin(link, '/bill/');
