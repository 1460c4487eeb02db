/*
 * Saves a screenshot as a PNG with a palette. The browser is used just to decode the picture into
 * raw pixels; choosing the palette, mapping pixels to it and writing the chunks happen here in
 * Node.
 */
import { writeFileSync } from 'node:fs';
import { crc32, deflateSync } from 'node:zlib';
import type { Page } from '@playwright/test';

/** Saves what the page shows as a PNG of 256 colours, which is a fraction of the size of a full-colour one. */
export async function saveSmallScreenshot(page: Page, file: string) {
  const source = `data:image/png;base64,${(await page.screenshot()).toString('base64')}`;
  const { width, height, pixels } = await page.evaluate(async (source) => {
    const picture = await createImageBitmap(await (await fetch(source)).blob());
    const { width, height } = picture;
    const canvas = new OffscreenCanvas(width, height).getContext('2d');
    if (!canvas) throw new Error('The browser has no canvas');
    canvas.drawImage(picture, 0, 0);
    // The reader does the base64 encoding of the raw bytes. Its load event fires in a later task,
    // so a listener added after the start still catches it.
    const reader = new FileReader();
    reader.readAsDataURL(new Blob([canvas.getImageData(0, 0, width, height).data]));
    await new Promise((done) => reader.addEventListener('load', done));
    return { width, height, pixels: String(reader.result).split(',')[1] ?? '' };
  }, source);
  // The copy into a new Uint8Array matters: a Buffer may be a slice of a larger shared pool, and
  // its .buffer would then bring in foreign bytes.
  writeFileSync(file, palettePng(width, height, new Uint32Array(new Uint8Array(Buffer.from(pixels, 'base64')).buffer)));
}

const channels = (color: number) => [color & 255, (color >> 8) & 255, (color >> 16) & 255];
/**
 * Sums the differences of red, green and blue and ignores alpha. White against (240, 240, 240)
 * gives 45, enough for an entry of its own; against (245, 245, 245) it gives 30, so a rare shade
 * would share.
 */
const distance = (a: number, b: number) =>
  [0, 8, 16].reduce((sum, shift) => sum + Math.abs(((a >> shift) & 255) - ((b >> shift) & 255)), 0);

function palettePng(width: number, height: number, pixels: Uint32Array) {
  const uses = new Map<number, number>();
  for (const color of pixels) uses.set(color, (uses.get(color) ?? 0) + 1);
  const palette: number[] = [];
  const indexOf = new Map<number, number>();
  // Sorted by use, so that frequent colours enter the palette while it has room. Once it holds 256
  // entries, even a frequent colour takes the nearest one.
  for (const [color, count] of [...uses].sort((a, b) => b[1] - a[1])) {
    const distances = palette.map((entry) => distance(entry, color));
    const nearest = Math.min(...distances);
    // The colour of a surface is kept exactly. The many shades at the edges of letters share entries.
    const isKept = palette.length < 256 && (count > 3000 || nearest > 40);
    indexOf.set(color, isKept ? palette.push(color) - 1 : distances.indexOf(nearest));
  }
  // Each row begins with a zero byte, which means "no filter".
  const rows = Buffer.alloc((width + 1) * height);
  // Skips one filter byte for each row begun. With a width of 3, pixel 4 is the second of the
  // second row and lands at 4 + 1 + 1 = 6.
  for (const [at, color] of pixels.entries()) rows[at + Math.floor(at / width) + 1] = indexOf.get(color) ?? 0;
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', Buffer.concat([uint32(width), uint32(height), Buffer.from([8, 3, 0, 0, 0])])),
    chunk('PLTE', Buffer.from(palette.flatMap(channels))),
    chunk('IDAT', deflateSync(rows, { level: 9 })),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

/**
 * Four bytes, highest first, as PNG stores its numbers: 300 becomes 00 00 01 2c.
 */
const uint32 = (value: number) => Buffer.from(value.toString(16).padStart(8, '0'), 'hex');

/**
 * The length counts the data alone, whereas the checksum covers the type as well.
 */
function chunk(type: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(type), data]);
  return Buffer.concat([uint32(data.length), body, uint32(crc32(body))]);
}
