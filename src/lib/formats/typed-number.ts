const NUMBER = /^-?(?:(?:\d+|\d{1,3}(?:,\d{3})+)(?:\.\d*)?|\.\d+)$/;

/**
 * Reads a number as people type it: "1,000.50", "$40", "33.", "5%". A blank text gives undefined, and any other text
 * NaN. A comma counts only between groups of three digits, because "12,5" must not become 125.
 */
export function readTypedNumber(text: string): number | undefined {
  const bare = text.trim().replace(/^\$/, '').replace(/%$/, '').trim();
  if (!bare) return undefined;
  return NUMBER.test(bare) ? Number(bare.replaceAll(',', '')) : Number.NaN;
}
