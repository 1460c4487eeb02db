import { expect, test } from 'vitest';
import { typedMention } from './mention-query';

test.each([
  ['Ask @an', 7, { start: 4, query: 'an' }],
  ['Ask @an', 6, { start: 4, query: 'a' }],
  ['@ana (le', 8, { start: 0, query: 'ana (le' }],
  ['@ana lee fox', 12, undefined],
  ['ana@x', 5, undefined],
])('in a comment, %j up to %i asks for %j', (text, caret, query) => {
  expect(typedMention(text, caret)).toEqual(query);
});
