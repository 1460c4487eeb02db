import { expect, it } from 'vitest';
import { templateFile } from './template-file';

it.each([
  ['Q3 / Retainer (2026)', 'Q3  Retainer 2026.pdf'],
  ['***', 'Template.pdf'],
  ['Umowa o pracę', 'Umowa o pracę.pdf'],
  ['契約書', '契約書.pdf'],
  ['x'.repeat(100), `${'x'.repeat(80)}.pdf`],
])('starts a document from the template %s', async (name, fileName) => {
  const file = templateFile(name);
  expect(file.name).toBe(fileName);
  const text = await file.text();
  // A PDF reader finds the objects by these byte offsets.
  const places = [...text.matchAll(/^(\d{10}) 00000 n /gm)].map(([, place]) => Number(place));
  expect(places.map((place) => text.slice(place, place + 7))).toEqual(['1 0 obj', '2 0 obj', '3 0 obj']);
  expect(text.slice(Number(/startxref\n(\d+)/.exec(text)?.[1]))).toMatch(/^xref\n0 4\n/);
});
