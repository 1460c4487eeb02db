import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import { cleanHtml, openLinksInNewTab } from '../../lib/untrusted/clean-html';

const WORD_STYLE_MAP = [
  "p[style-name='Heading 1'] => h1:fresh",
  "p[style-name='Heading 2'] => h2:fresh",
  "p[style-name='Heading 3'] => h3:fresh",
  "p[style-name='Heading 4'] => h4:fresh",
  "p[style-name='Title'] => h1:fresh",
  "p[style-name='Subtitle'] => h2:fresh",
  "r[style-name='Strong'] => strong",
  "p[style-name='Quote'] => blockquote:fresh",
  "p[style-name='Intense Quote'] => blockquote:fresh",
];

/** The tags around a field that Word has worked out, such as a sum, and around text that runs from right to left. */
const WRAPPERS = /<\/?w:(?:fldSimple|dir|bdo)(?=[\s/>])(?:"[^"<]*"|'[^'<]*'|[^'"<>])*>/g;

/** The most that a file may unpack to, in bytes. A small file can hold so much that the page would stand still. */
const MOST_BYTES = 100 * 1024 * 1024;
/** The most markup among it. The conversion takes about a second for each megabyte of it. */
const MOST_MARKUP_BYTES = 20 * 1024 * 1024;

function unpack(docx: ArrayBuffer) {
  let unpackedBytes = 0;
  let markupBytes = 0;
  return unzipSync(new Uint8Array(docx), {
    // The ZIP library unpacks no more than a part's declared size, so a false size can't get past the limit.
    filter({ name, size, originalSize }) {
      const bytes = Math.max(size, originalSize);
      unpackedBytes += bytes;
      if (/\.(?:xml|rels)$/i.test(name)) markupBytes += bytes;
      if (unpackedBytes > MOST_BYTES || markupBytes > MOST_MARKUP_BYTES) {
        throw new Error('This document is too large to preview.');
      }
      return true;
    },
  });
}

/** The converter drops what stands in `WRAPPERS`, and "The fee is $900 a year" would lose its sum. */
function unwrapped(docx: ArrayBuffer): ArrayBuffer {
  const parts = unpack(docx);
  for (const [name, bytes] of Object.entries(parts)) {
    const text = /^word\/[^/]+\.xml$/.test(name) ? strFromU8(bytes) : '';
    const plain = text.replace(WRAPPERS, '');
    if (plain !== text) parts[name] = strToU8(plain);
  }
  return zipSync(parts, { level: 0 }).buffer;
}

/** Converts a .docx file to HTML that is safe to show. The result is empty when the file has no readable text. */
export async function wordToSafeHtml(arrayBuffer: ArrayBuffer): Promise<string> {
  const { default: converter } = await import('mammoth');
  const { value } = await converter.convertToHtml(
    { arrayBuffer: unwrapped(arrayBuffer) },
    { styleMap: WORD_STYLE_MAP },
  );
  const cleaned = document.createElement('template');
  cleaned.innerHTML = cleanHtml(value);
  for (const link of cleaned.content.querySelectorAll<HTMLAnchorElement>('a[href]')) {
    // The cleaning also keeps "tel:", which a document's links may not use.
    if (link.protocol === 'tel:') link.removeAttribute('href');
  }
  openLinksInNewTab(cleaned.content);
  return cleaned.innerHTML.trim();
}
