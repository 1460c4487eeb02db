const IMAGE_PLACEHOLDER = /^[\s>]*\[image:[^\]]*\]\s*$/i;
// The closing bracket is optional, so that a long run of unclosed links is passed once and not once for each.
const BRACKETED_LINK = /<(https?:\/\/[^\s>]+)(>?)/g;

/** Link checkers wrap the real address in a `url` parameter, whose host says more than theirs. */
function hostNote(link: string) {
  try {
    const address = new URL(link);
    return `(${new URL(address.searchParams.get('url') || address).host})`;
  } catch {
    return '';
  }
}

const joinTextLines = (lines: string[]) =>
  lines
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();

/** Splits a plain-text mail into its own words and the earlier messages that it quotes. */
export function splitEmailText(text: string): { main: string; earlier: string } {
  const lines = text
    .replaceAll('\r', '')
    .split('\n')
    .filter((line) => !IMAGE_PLACEHOLDER.test(line))
    .map((line) =>
      line.replace(BRACKETED_LINK, (whole, link: string, closing: string) => (closing ? hostNote(link) : whole)),
    );
  const start = lines.findIndex((line) => /^>|^On .+ wrote:$/.test(line.trim()));
  const quoted = start < 0 ? [] : lines.splice(start);
  return { main: joinTextLines(lines), earlier: joinTextLines(quoted.map((line) => line.replace(/^(\s*>)+ ?/, ''))) };
}
