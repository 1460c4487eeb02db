import { writeAddress } from './address-bar';

/** Takes parameters out of the page's address without a new history entry, so that a reload does not act on them again. */
export function dropFromQuery(...names: string[]) {
  const address = new URL(window.location.href);
  if (!names.some((name) => address.searchParams.has(name))) return;
  for (const name of names) address.searchParams.delete(name);
  writeAddress(address.pathname + address.search, 'replace');
}
