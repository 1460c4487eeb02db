/*
 * Builds a minimal Word file in memory: each line becomes one escaped paragraph, and the
 * paragraphs are joined into the document part of a zip, next to the two parts that tell a reader
 * where to find it.
 */
import { zipSync } from 'fflate';

export const DOCX = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

const SCHEMAS = 'http://schemas.openxmlformats.org';
const WORD = `xmlns:w="${SCHEMAS}/wordprocessingml/2006/main"`;

function paragraph(line: string) {
  const [, marks = '', text = ''] = /^(#{1,2} )?(.*)$/s.exec(line) ?? [];
  // The marks include their space, so "# " has length 2 and gives Heading1, and "## " gives
  // Heading2.
  const style = marks && `<w:pPr><w:pStyle w:val="Heading${marks.length - 1}"/></w:pPr>`;
  // The ampersand goes first, or the "&lt;" made after it would be escaped again. XML does not
  // allow a form feed, so page breaks are dropped.
  const escaped = text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/\f/g, '');
  return `<w:p>${style}<w:r><w:t xml:space="preserve">${escaped}</w:t></w:r></w:p>`;
}

/** A Word file with one paragraph a line. "# " and "## " start headings. */
export const docx = (lines: string[]): Uint8Array =>
  zipSync({
    '[Content_Types].xml': Buffer.from(
      `<Types xmlns="${SCHEMAS}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="${DOCX}.main+xml"/></Types>`,
    ),
    '_rels/.rels': Buffer.from(
      `<Relationships xmlns="${SCHEMAS}/package/2006/relationships"><Relationship Id="a" Type="${SCHEMAS}/officeDocument/2006/relationships/officeDocument" Target="word/document.xml"/></Relationships>`,
    ),
    'word/document.xml': Buffer.from(
      `<w:document ${WORD}><w:body>${lines.map(paragraph).join('')}</w:body></w:document>`,
    ),
  });
