/** In a document of its own, HTML runs no script and loads no picture. */
const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html');

/** Whether pasted HTML holds any text. A copied picture is an `img` alone. */
export const holdsText = (html: string) => parse(html).body.textContent.trim() !== '';

/**
 * Takes the tables out of pasted HTML, for an editor that knows none: each row becomes a line, with a blank between its
 * cells. Paragraphs and lists inside a cell stay, because mails and web pages are laid out in tables.
 */
export function withoutTables(html: string): string {
  const page = parse(html);
  for (const part of page.querySelectorAll('table, tr, td, th')) {
    const isCell = part.matches('td, th');
    const replacement = page.createElement(isCell ? 'span' : 'div');
    // A cell's style can say that its text is bold.
    replacement.setAttribute('style', part.getAttribute('style') ?? '');
    replacement.append(...part.childNodes);
    part.replaceWith(replacement, isCell ? ' ' : '');
  }
  return page.body.innerHTML;
}
