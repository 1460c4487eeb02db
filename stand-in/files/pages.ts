// Reads, draws and marks files. The libraries load with their first use, so that the stand-in starts quickly.

import { readFileSync } from 'node:fs';
import type { PDFiumDocument, PDFiumLibrary } from '@hyzyla/pdfium';
import type { TextStyle } from '../../src/documents/pdf-editor/boxes.ts';
import { refuse } from '../routing/answers.ts';
import { makePdf } from './make-pdf.ts';
import { makePng } from './make-png.ts';

const damaged = () => refuse(422, 'This file is damaged, locked with a password, or of a kind that has no pages.');

const startsWith = (bytes: Uint8Array, mark: string) =>
  Buffer.from(bytes.subarray(0, 8)).toString('latin1').startsWith(mark);
const isPdf = (bytes: Uint8Array) => startsWith(bytes, '%PDF');
const isZip = (bytes: Uint8Array) => startsWith(bytes, 'PK');
const isPng = (bytes: Uint8Array) => startsWith(bytes, '\x89PNG');
const isPicture = (bytes: Uint8Array) => isPng(bytes) || startsWith(bytes, '\xff\xd8');

let library: Promise<PDFiumLibrary> | undefined;

async function withPages<Result>(bytes: Uint8Array, use: (pdf: PDFiumDocument) => Result | Promise<Result>) {
  // Under happy-dom the library takes itself to be in a browser, and finds no binary by itself.
  library ??= import('@hyzyla/pdfium').then(({ PDFiumLibrary }) =>
    PDFiumLibrary.init({
      wasmBinary: new Uint8Array(readFileSync('node_modules/@hyzyla/pdfium/dist/pdfium.wasm')).buffer,
    }),
  );
  const pdf = await (await library).loadDocument(await asPdf(bytes)).catch(damaged);
  try {
    return await use(pdf);
  } finally {
    pdf.destroy();
  }
}

/** The text of a PDF, a Word file or a text file. Anything else, also a damaged file, has none. */
export async function readText(bytes: Uint8Array): Promise<string> {
  if (isPdf(bytes)) {
    const texts = await withPages(bytes, (pdf) => [...pdf.pages()].map((page) => page.getText())).catch(() => []);
    return texts.join('\n').replaceAll('\r', '');
  }
  if (isZip(bytes)) {
    const { default: mammoth } = await import('mammoth');
    const read = await mammoth.extractRawText({ buffer: Buffer.from(bytes) }).catch(() => null);
    return read?.value.replaceAll('\n\n', '\n').trimEnd() ?? '';
  }
  return bytes.includes(0) ? '' : Buffer.from(bytes).toString();
}

/** A PDF as it is, a Word file's text as a PDF, or a picture as a PDF of one page. Refuses other files. */
export async function asPdf(bytes: Uint8Array): Promise<Uint8Array> {
  if (isPdf(bytes)) return bytes;
  if (isZip(bytes)) return makePdf(((await readText(bytes)) || damaged()).split('\n'));
  if (!isPicture(bytes)) return damaged();
  const pdf = await (await import('@cantoo/pdf-lib')).PDFDocument.create();
  const copy = new Uint8Array(bytes);
  const picture = await (isPng(bytes) ? pdf.embedPng(copy) : pdf.embedJpg(copy)).catch(damaged);
  const { width, height } = picture.scaleToFit(792, 792);
  pdf.addPage([width, height]).drawImage(picture, { width, height });
  return pdf.save();
}

export const pageCount = (bytes: Uint8Array) => withPages(bytes, (pdf) => pdf.getPageCount());

/** One page, counted from 0, as a PNG file. */
export const pagePicture = (bytes: Uint8Array, index: number) =>
  withPages(bytes, async (pdf) => {
    if (!(index >= 0 && index < pdf.getPageCount())) refuse(404, 'This document has no such page.');
    pdf.initializeFormFields();
    const page = pdf.getPage(index);
    const scale = 1400 / Math.max(...Object.values(page.getOriginalSize()));
    const { width, height, data } = await page.render({ scale, renderFormFields: true });
    return makePng(width, height, data);
  });

/**
 * A box on a page (counted from 0), in percent of the page as shown, from its top left. `value` is a text or a PNG data
 * address; without one the box is a white cover. A text with a `style` starts at the box's top and wraps in it.
 */
export type Mark = Record<'page' | 'x' | 'y' | 'width' | 'height', number> & { value?: string; style?: TextStyle };

/** The font that every PDF reader has and that is nearest to the chosen one. */
function nearestFont({ font, bold }: TextStyle) {
  if (/times|georgia|palatino|garamond/.test(font)) return bold ? 'Times-Bold' : 'Times-Roman';
  return `${font === 'courier' ? 'Courier' : 'Helvetica'}${bold ? '-Bold' : ''}`;
}

/** The file as a PDF with the marks drawn on its pages. */
export async function stamp(bytes: Uint8Array, marks: Mark[]): Promise<Uint8Array> {
  const { PDFDocument, concatTransformationMatrix, rgb } = await import('@cantoo/pdf-lib');
  // The empty password opens write-protected files.
  const pdf = await PDFDocument.load(new Uint8Array(await asPdf(bytes)), { password: '' }).catch(damaged);
  pdf.getForm().flatten(); // The PDF's own form fields would otherwise lie over the marks.
  for (const [index, page] of pdf.getPages().entries()) {
    const { x, y, width, height } = page.getCropBox();
    const turn = (page.getRotation().angle / 90) & 3;
    const cos = Math.round(Math.cos((turn * Math.PI) / 2));
    const sin = Math.round(Math.sin((turn * Math.PI) / 2));
    const left = x + (turn % 3 ? width : 0);
    const bottom = y + (turn > 1 ? height : 0);
    page.pushOperators(concatTransformationMatrix(cos, sin, -sin, cos, left, bottom));
    const [across, down] = sin ? [height / 100, width / 100] : [width / 100, height / 100];
    for (const { value, style, ...at } of marks.filter((mark) => mark.page === index)) {
      const box = {
        x: at.x * across,
        y: (100 - at.y - at.height) * down,
        width: at.width * across,
        height: at.height * down,
      };
      if (value === undefined) page.drawRectangle({ ...box, color: rgb(1, 1, 1) });
      else if (style) {
        const size = style.font_size;
        const level = (start: number) => Number.parseInt(style.color.slice(start, start + 2), 16) / 255 || 0;
        page.drawText(value, {
          x: box.x,
          y: box.y + box.height - size,
          size,
          lineHeight: size * 1.2,
          maxWidth: box.width,
          font: await pdf.embedFont(nearestFont(style)),
          color: rgb(level(1), level(3), level(5)),
        });
      } else if (value.startsWith('data:image/png')) {
        const image = await pdf.embedPng(value);
        const size = image.scaleToFit(box.width, box.height);
        // The picture is centred in its box, as the signer saw it in the review.
        page.drawImage(image, {
          x: box.x + (box.width - size.width) / 2,
          y: box.y + (box.height - size.height) / 2,
          ...size,
        });
      } else page.drawText(value, { x: box.x, y: box.y + box.height / 3, size: Math.min(12, box.height * 0.7) });
    }
  }
  return pdf.save();
}
