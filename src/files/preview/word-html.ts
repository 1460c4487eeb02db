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

/** Converts a .docx file to HTML that is safe to show. The result is empty when the file has no readable text. */
export async function wordToSafeHtml(arrayBuffer: ArrayBuffer): Promise<string> {
  const { default: converter } = await import('mammoth');
  const { value } = await converter.convertToHtml({ arrayBuffer }, { styleMap: WORD_STYLE_MAP });
  const cleaned = document.createElement('template');
  cleaned.innerHTML = cleanHtml(value);
  for (const link of cleaned.content.querySelectorAll<HTMLAnchorElement>('a[href]')) {
    // The cleaning also keeps "tel:", which a document's links may not use.
    if (link.protocol === 'tel:') link.removeAttribute('href');
  }
  openLinksInNewTab(cleaned.content);
  return cleaned.innerHTML.trim();
}
