import { cleanHtml } from '../../lib/untrusted/clean-html';

/** A tag, not an address in angle brackets: in `Ana <ana@x.co>` that is text, and would vanish as a tag. */
const TAG = /<\/?[a-z][a-z\d]*(\s[^>]*|\/)?>/i;

const escapeText = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** Plain text as paragraphs: an empty line parts them, a single line break stays one. */
const textAsHtml = (text: string) =>
  text.trim()
    ? escapeText(text)
        .split(/(?:\r?\n){2,}/)
        .map((paragraph) => `<p>${paragraph.replace(/\r?\n/g, '<br>')}</p>`)
        .join('')
    : '<p><br></p>';

/** A stored message, HTML or plain text, as HTML that may enter the page. */
export const messageHtml = (message: string) => (TAG.test(message) ? cleanHtml(message) : textAsHtml(message));
