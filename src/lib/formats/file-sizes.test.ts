import { expect, it } from 'vitest';
import { documentSizeLabel, fileSizeLabel, fileSizeText } from './file-sizes';

it.each([
  [0, '0 B', '1 KB', '0 B'],
  [912, '912 B', '1 KB', '912 B'],
  [1023, '1023 B', '1 KB', '1023 B'],
  [1536, '1.5 KB', '2 KB', '2 KB'],
  [1_048_575, '1024.0 KB', '1024 KB', '1024 KB'],
  [1_048_576, '1.0 MB', '1.0 MB', '1.0 MB'],
  [2_097_152, '2.0 MB', '2.0 MB', '2.0 MB'],
])('writes %i bytes as %s, %s and %s', (bytes, ...texts) => {
  expect([fileSizeText(bytes), documentSizeLabel(bytes), fileSizeLabel(bytes)]).toEqual(texts);
});
