import { textAsHtml } from '../../records/email/message-html';

const TAG_START = /<\/?[a-z]/i;
const TAG_OR_ENTITY = /<\/?[a-z].*>|&(nbsp|amp|lt|gt|#\d+|#x[\da-f]+);/is;

/** A stored note, plain text or HTML, as HTML. The result is not yet safe to insert into the page. */
export function plainTextToHtml(text: string) {
  if (!TAG_OR_ENTITY.test(text)) return textAsHtml(text);
  return TAG_START.test(text) ? text : `<p>${text}</p>`;
}

/** Removes the images that only a mail program could load. */
export const stripUnsafeImages = (html: string) =>
  html.replace(/<img\b[^>]*>/gi, (tag) => {
    const source = /\ssrc\s*=\s*(["'])(.*?)\1/is.exec(tag)?.[2]?.trim() ?? '';
    return /^(cid:|file:|#?$)/i.test(source) ? '' : tag;
  });
