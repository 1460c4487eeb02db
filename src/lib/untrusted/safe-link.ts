const SCHEMES = new Set(['http:', 'https:', 'mailto:', 'tel:']);

/** Parses an address, or gives null. The oldest supported browsers have no `URL.canParse`. */
export const readUrl = (address: string, base?: string) => {
  try {
    return new URL(address, base);
  } catch {
    return null;
  }
};

/**
 * Whether an untrusted URL is safe to follow. A URL without a scheme counts as a page of this site. The URL is parsed
 * as the browser would parse it, so `java\nscript:` is recognised as a scheme.
 */
export const isSafeLink = (address: string) =>
  SCHEMES.has(readUrl(address, 'https://this-site.invalid')?.protocol ?? '');

/** Refuses an address from outside that could do more than open a page, such as one that runs a script. */
export function demandSafeLink(address: string): void {
  if (!address || !isSafeLink(address)) throw new Error('This address can’t be opened.');
}

/** Completes a typed link with its missing scheme. Returns null when the text is not a valid, safe link. */
export function typedLink(text: string): string | null {
  // In "https://https://x.co", an address was pasted behind the start of another. It would lead to a host named "https".
  const address = text.trim().replace(/^https?:\/\/(?=[a-z]+:\/\/)/i, '');
  const leadsSomewhere = (whole: string) => SCHEMES.has(readUrl(whole)?.protocol ?? '');
  if (leadsSomewhere(address)) return address;
  if (address.includes('://')) return null;
  const completed = /^[^\s/:?#]+@/.test(address) ? `mailto:${address}` : `https://${address}`;
  return leadsSomewhere(completed) ? completed : null;
}
