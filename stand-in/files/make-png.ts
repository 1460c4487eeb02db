import { crc32, deflateSync } from 'node:zlib';

export const word = (value: number) => Buffer.from(value.toString(16).padStart(8, '0'), 'hex');

export function chunk(name: string, data = Buffer.of()) {
  const body = Buffer.concat([Buffer.from(name), data]);
  return [word(data.length), body, word(crc32(body))];
}

/** A PNG file of pixels that are given row by row, four bytes each: red, green, blue and opacity. */
export function makePng(width: number, height: number, pixels: Uint8Array): Uint8Array {
  const row = (y: number) => [Buffer.of(0), pixels.subarray(y * width * 4, (y + 1) * width * 4)];
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    ...chunk('IHDR', Buffer.concat([word(width), word(height), Buffer.of(8, 6, 0, 0, 0)])),
    ...chunk('IDAT', deflateSync(Buffer.concat(Array.from({ length: height }, (_, y) => row(y)).flat()))),
    ...chunk('IEND'),
  ]);
}
