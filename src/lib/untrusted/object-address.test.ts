import { expect, it } from 'vitest';
import { objectAddress } from './object-address';

const SAVED = 'application/octet-stream';

it.each([
  ['a.pdf', 'application/pdf', 'application/pdf'],
  ['scan', 'Image/PNG; charset=x', 'image/png'],
  ['bill.PDF', 'text/html', 'application/pdf'],
  ['a.png', 'image/png;,text/html', 'image/png'],
  ['a.png', 'image/png,text/html', SAVED],
  ['a.png', 'image/svg+xml', SAVED],
  ['a.pdf.html', 'text/html', SAVED],
  ['a.txt', 'text/plain', SAVED],
  ['a', '', SAVED],
])('gives %s of the type "%s" an address of the type %s, with all its bytes', async (name, type, given) => {
  const address = objectAddress(new File(['<script>'], name, { type }));
  const answer = await fetch(address);
  expect([answer.headers.get('Content-Type'), await answer.text()]).toEqual([given, '<script>']);
  URL.revokeObjectURL(address);
});
