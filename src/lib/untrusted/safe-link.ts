const SCHEMES = new Set(['http:', 'https:', 'mailto:', 'tel:']);

const readUrl = (address: string, base?: string) => {
  try {
    return new URL(address, base);
  } catch {
    return null;
  }
};

/**
 * Whether an address that comes from outside may be followed. One without a scheme leads to a page of this site.
 * It is read as the browser reads it on a press: `java\nscript:` is a scheme there too.
 */
export const isSafeLink = (address: string) =>
  SCHEMES.has(readUrl(address, 'https://this-site.invalid')?.protocol ?? '');

/** The address of a link that a person typed, with the scheme they left out; null for what leads nowhere. */
export function typedLink(text: string): string | null {
  const address = text.trim();
  const leadsSomewhere = (whole: string) => SCHEMES.has(readUrl(whole)?.protocol ?? '');
  if (leadsSomewhere(address)) return address;
  if (address.includes('://')) return null;
  const completed = /^[^\s/:?#]+@/.test(address) ? `mailto:${address}` : `https://${address}`;
  return leadsSomewhere(completed) ? completed : null;
}
