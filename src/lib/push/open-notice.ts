import { openInWorkspace } from '../address-bar';
import { getCurrentOrganizationId, organizationIdFromSearch } from '../requests/current-organization';
import { addressWithinSite } from '../untrusted/site-address';

/** Where a notice leads. The organization counts if the address names none. */
export type NoticePlace = { url?: unknown; organization_id?: unknown };

/** Shows what a pressed notice is about within this page, where something may be half typed. */
export function openNotice({ url, organization_id }: NoticePlace) {
  const address = new URL(addressWithinSite(url));
  const { searchParams: query } = address;
  if (organization_id && !query.has('org')) query.set('org', String(organization_id));
  const organization = organizationIdFromSearch(address.search);
  // Only a page load changes the organization. Without one, the record would be looked for in the current one.
  if (organization && organization !== getCurrentOrganizationId()) return window.location.assign(address.href);
  query.delete('org');
  openInWorkspace(address.pathname + address.search + address.hash);
}

/** Opens the notices that are pressed while the service worker shows them. Returns a function that stops it. */
export function takePressedNotices() {
  const { serviceWorker } = navigator;
  function take({ data, ports }: MessageEvent<NoticePlace>) {
    // Without an answer the worker opens a new window.
    ports[0]?.postMessage('taken');
    openNotice(data);
  }
  serviceWorker?.addEventListener('message', take);
  return () => serviceWorker?.removeEventListener('message', take);
}
