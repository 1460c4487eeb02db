import { expect, it } from 'vitest';
import { looksLikeEmail } from './member-api';

it.each([
  [' ana@x.co ', true],
  ['ana@x', false],
  ['ana b@x.co', false],
  ['a@b@x.co', false],
])('"%s" looks like an address: %s', (text, isOne) => expect(looksLikeEmail(text)).toBe(isOne));
