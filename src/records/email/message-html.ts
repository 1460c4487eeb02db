import { cleanHtml } from '../../lib/untrusted/clean-html';

/** Matches an HTML tag but not an address in angle brackets, as in `Ana <ana@x.co>`, which must stay text. */
const TAG = /<\/?[a-z][a-z\d]*(\s[^>]*|\/)?>/i;

export const isMarkup = (message: string) => TAG.test(message);

export const escapeText = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** Converts plain text to HTML: blank lines separate paragraphs, and single line breaks become `<br>`. */
export const textAsHtml = (text: string) =>
  text.trim()
    ? escapeText(text)
        .split(/(?:\r?\n){2,}/)
        .map((paragraph) => `<p>${paragraph.replace(/\r?\n/g, '<br>')}</p>`)
        .join('')
    : '<p><br></p>';

/** Converts a stored message, HTML or plain text, to HTML that is safe to insert into the page. */
export const messageHtml = (message: string) => (isMarkup(message) ? cleanHtml(message) : textAsHtml(message));

/** The text of a message, to be shown as text only. "&amp;" is decoded last, or a written "&lt;" would become "<". */
export const emailPlainText = (html?: string | null) =>
  (html ?? '')
    .replace(/<br\s*\/?>|(<\/p>\s*)?<\/li>|<\/(p|h\d|div)>/gi, '\n')
    .replace(/<[^>]*>/g, '')
    .replaceAll('&nbsp;', ' ')
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replaceAll('&quot;', '"')
    .replaceAll('&#39;', "'")
    .replaceAll('&amp;', '&')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
