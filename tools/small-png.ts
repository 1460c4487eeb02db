/*
 * Turns a page's screenshot into a PNG with a palette. The browser decodes the picture, counts its
 * colours, picks the palette and returns rows of palette indexes; Node then compresses the rows
 * and assembles the file.
 */
import { deflateSync } from 'node:zlib';
import type { Page, PageScreenshotOptions } from '@playwright/test';
import { chunk, word } from '../stand-in/files/make-png.ts';

/** Takes a screenshot and reduces it to 256 colours, which makes it a third of the size. The browser decodes it. */
export async function smallPng(page: Page, options?: PageScreenshotOptions) {
  const png = await page.screenshot(options);
  // This function runs inside the page, so it can use nothing from this module but its argument,
  // and its result must survive serialization. Hence the base64 strings both ways.
  const { width, height, palette, rows } = await page.evaluate(async (data) => {
    const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${data}`)).blob());
    const { width, height } = picture;
    const canvas = new OffscreenCanvas(width, height).getContext('2d');
    if (!canvas) throw new Error('The browser has no canvas');
    canvas.drawImage(picture, 0, 0);
    // One number per pixel, with red in the lowest byte and alpha in the highest.
    const pixels = new Uint32Array(canvas.getImageData(0, 0, width, height).data.buffer);
    const counts = new Map<number, number>();
    for (const pixel of pixels) counts.set(pixel, (counts.get(pixel) ?? 0) + 1);

    const palette: number[][] = [];
    const places = new Map<number, number>();
    // The most frequent colours come first, so large surfaces claim their places before rare
    // shades fill the palette.
    for (const [pixel, count] of [...counts].sort((a, b) => b[1] - a[1])) {
      const colour = [pixel & 255, (pixel >> 8) & 255, (pixel >> 16) & 255];
      const distances = palette.map((known) => Math.hypot(...known.map((part, at) => part - (colour[at] ?? 0))));
      // For the first colour this is Infinity, which makes it new. Later, a rare (206, 206, 206)
      // beside (200, 200, 200) is about 10.4 away and shares its place, while (207, 207, 207) at
      // about 12.1 gets its own.
      const nearest = Math.min(...distances);
      // A surface keeps its exact colour; the soft edges of letters share theirs.
      const isNew = palette.length < 256 && (count > pixels.length / 500 || nearest > 12);
      places.set(pixel, isNew ? palette.push(colour) - 1 : distances.indexOf(nearest));
    }
    const row = (y: number) =>
      Array.from(pixels.subarray(y * width, (y + 1) * width), (pixel) => places.get(pixel) ?? 0);
    // The leading 0 is the filter byte that PNG wants before each row.
    const rows = Array.from({ length: height }, (_, y) => btoa(String.fromCharCode(0, ...row(y))));
    return { width, height, palette, rows };
  }, png.toString('base64'));

  // Reuses the signature of the original screenshot. In the header, 8 is the bit depth and 3 means
  // indexed colour.
  return Buffer.concat([
    png.subarray(0, 8),
    ...chunk('IHDR', Buffer.concat([word(width), word(height), Buffer.of(8, 3, 0, 0, 0)])),
    ...chunk('PLTE', Buffer.from(palette.flat())),
    ...chunk('IDAT', deflateSync(Buffer.concat(rows.map((row) => Buffer.from(row, 'base64'))), { level: 9 })),
    ...chunk('IEND'),
  ]);
}
