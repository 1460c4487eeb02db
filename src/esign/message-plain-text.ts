/** The words of a sender's note on one line, without its markup. */
export const messagePlainText = (html: string) =>
  html
    .replace(/&nbsp;/gi, ' ')
    .replace(/&amp;/gi, '&')
    .replace(/&lt;/gi, '<')
    .replace(/&gt;/gi, '>')
    // Only a letter, "/" or "!" after "<" begins a tag. Anything else may be the sender's "fee < 500 and area > 20".
    .replace(/<[a-z/!][^>]*>/gi, ' ')
    .replace(/\s+/g, ' ')
    .trim();
