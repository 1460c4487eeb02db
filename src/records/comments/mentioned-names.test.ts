import { expect, test } from 'vitest';
import { mentionedNames } from './mentioned-names';

test.each([
  ['@Ana Lee and @Ben, then\n@Ana Lee', ['Ana Lee', 'Ben']],
  ['@Ana Leeds', ['Ana']],
  ["@Ben's idea", []],
  ['write to x@Ben', []],
  ['@ben', []],
])('%j names %j', (text, names) => {
  expect(mentionedNames(text, [{ name: 'Ana' }, { name: 'Ben' }, { name: 'Ana Lee' }, { name: '' }])).toEqual(names);
});
