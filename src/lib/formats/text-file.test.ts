import { expect, it } from 'vitest';
import { textIn } from './text-file';

it.each([
  ['Excel on Windows', [0x43, 0x61, 0x66, 0xe9, 0x20, 0x80, 0x39]],
  ['all others', [...new TextEncoder().encode('Café €9')]],
])('reads a text as %s saves it', async (_, bytes) =>
  expect(await textIn(new Blob([new Uint8Array(bytes)]))).toBe('Café €9'),
);
