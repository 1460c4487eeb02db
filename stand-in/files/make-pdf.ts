import type { Context } from 'hono';

const TOP = 730;
const BOTTOM = 70;
const LEFT = 64;
const WIDTH = 484;
const LINE_HEIGHT = 18;
/** The characters of Windows-1252 from 0x80 on, where it differs from Latin-1. */
const WINDOWS = '€?‚ƒ„…†‡ˆ‰Š‹Œ?Ž??‘’“”•–—˜™š›œ?žŸ';

const literal = (text: string) =>
  text
    // The font has no sign for rupees.
    .replaceAll('₹', 'INR ')
    .replace(/[\\()]/g, '\\$&')
    .replace(/[^ -~\xa0-\xff]/gu, (sign) =>
      WINDOWS.includes(sign) ? String.fromCharCode(128 + WINDOWS.indexOf(sign)) : '?',
    );

const wrapped = (line: string) => (line.includes('\t') ? [line] : (line.match(/\S.{0,87}(?=\s|$)|\S{88}/g) ?? ['']));

function draw(line: string, y: number) {
  const [, marks = '', text = ''] = /^(#{1,2} )?(.*)$/s.exec(line) ?? [];
  const font = { '# ': '/Bold 18', '## ': '/Bold 11' }[marks] ?? '/Plain 11';
  const cells = text.split('\t');
  // The first column of a table is twice as wide as the others.
  const left = (column: number) => LEFT + (column && Math.round(((column + 1) * WIDTH) / (cells.length + 1)));
  const rule = cells.length > 1 ? `0.8 G ${LEFT} ${y - 5} m ${LEFT + WIDTH} ${y - 5} l S\n` : '';
  return (
    rule + cells.map((cell, column) => `BT ${font} Tf ${left(column)} ${y} Td (${literal(cell)}) Tj ET\n`).join('')
  );
}

function pagesOf(lines: string[]) {
  const pages = [''];
  let y = TOP;
  for (const line of lines.flatMap((one) => (one === '\f' ? one : one.split('\n').flatMap(wrapped)))) {
    if (line === '\f' || y < BOTTOM) {
      pages.push('');
      y = TOP;
    }
    if (line === '\f') continue;
    pages[pages.length - 1] += draw(line, y);
    y -= LINE_HEIGHT;
  }
  return pages;
}

/**
 * A PDF of these lines. "# " starts a title, "## " a bold line, tabs part the cells of a table row, and a line "\f"
 * starts a new page. It is written by hand because every new organization gets its demo documents at once.
 */
export function makePdf(lines: string[]): Uint8Array {
  const pages = pagesOf(lines);
  const font = (name: string) => `<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding /WinAnsiEncoding >>`;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${pages.map((_, at) => `${5 + 2 * at} 0 R`).join(' ')}] /Count ${pages.length} >>`,
    font('Helvetica'),
    font('Helvetica-Bold'),
    ...pages.flatMap((content, at) => [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 612 792] /Contents ${6 + 2 * at} 0 R /Resources << /Font << /Plain 3 0 R /Bold 4 0 R >> >> >>`,
      `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    ]),
  ];
  let file = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    const place = String(file.length).padStart(10, '0');
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${place} 00000 n \n`;
  });
  const size = objects.length + 1;
  const end = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`;
  return new Uint8Array(Buffer.from(`${file}xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}${end}`, 'latin1'));
}

/** Responds with bytes of the given type. */
export const sendBytes = (c: Context, bytes: Uint8Array, type: string, headers?: Record<string, string>) =>
  c.body(new Uint8Array(bytes), 200, { 'Content-Type': type, 'X-Content-Type-Options': 'nosniff', ...headers });

/** Responds with a PDF that contains these lines. */
export const pdf = (c: Context, lines: string[]) => sendBytes(c, makePdf(lines), 'application/pdf');
