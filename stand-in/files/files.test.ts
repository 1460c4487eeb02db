/*
 * Checks the file makers against the readers by round trips: a document is built in memory,
 * sometimes stamped, and then read back as text, counted or drawn. No fixture files are needed,
 * but the tests that open a PDF load the real libraries, hence the longer time limits.
 */
import { expect, it } from 'vitest';
import { businessOf } from '../demo-data/make-business.ts';
import { createStandIn } from '../stand-in.ts';
import { docx } from './make-docx.ts';
import { makePdf } from './make-pdf.ts';
import { pageCount, pagePicture, readText, stamp } from './pages.ts';

// The curly apostrophe and the euro sign lie outside Latin-1, and "&" and "<" need escaping in
// XML, so one line tries both encoders.
it.each([makePdf, docx])('reads back the text that it wrote', async (make) => {
  const text = await readText(make(['# Terms (draft)', 'Ana’s fee: 5 € & <more>']));
  expect(text).toBe('Terms (draft)\nAna’s fee: 5 € & <more>');
});

it('draws a mark on its own page only, and refuses what has no pages', async () => {
  const plain = makePdf(['One', '\f', 'Two']);
  const marked = await stamp(plain, [{ page: 1, x: 10, y: 50, width: 30, height: 3, value: 'Signed' }]);
  expect(await readText(marked)).toBe('One\nTwo\nSigned');
  expect(Buffer.compare(await pagePicture(marked, 0), await pagePicture(plain, 0))).toBe(0);
  await expect(pagePicture(plain, 2)).rejects.toMatchObject({ status: 404 });
  // These bytes pass the check of the first characters and fail only when the library loads them.
  await expect(pageCount(Buffer.from('%PDF, but no more'))).rejects.toMatchObject({ status: 422 });
}, 30_000);

it('has pages for every demo document but the spreadsheets', async () => {
  const { people } = createStandIn();
  const files = people.organizationsOf(people.find('ana@x.co')).flatMap((own) => businessOf(own).files);
  // Without this, an empty list would let the loop below pass unnoticed.
  expect(files).not.toEqual([]);
  const paged = files.filter(({ filename }) => !filename.endsWith('.xlsx'));
  for (const { filename, bytes } of paged) expect(await pageCount(bytes), filename).toBeGreaterThan(0);
}, 30_000);

it('wraps a styled text in its box, also with letters that the font lacks', async () => {
  const style = { font: 'georgia', font_size: 24, color: '#b91c1c', bold: true };
  // 12 percent of a 612 point page is about 73 points, too narrow for "Paid today" at size 24.
  const box = { page: 0, x: 10, y: 50, width: 12, height: 20 };
  const marked = await stamp(makePdf(['One']), [{ ...box, value: 'Paid today 漢', style }]);
  expect(await readText(marked)).toMatch(/^One\nPaid ?\ntoday/);
}, 30_000);
