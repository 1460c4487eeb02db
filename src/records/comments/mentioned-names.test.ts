import { expect, test } from 'vitest';
import { mentionedNames } from './mentioned-names';

test.each([
  ['@Ana Lee and @Ben, then\n@Ana Lee', ['Ana Lee', 'Ben']],
  ['@Ana Leeds', ['Ana']],
  ["@Ben's idea", []],
  ['It is with you now, @Ana Lee. Or you, @Ben...', ['Ana Lee', 'Ben']],
  ['@Ben.ode, @Ben.2', []],
  ['Ask @Kim B.', ['Kim B.']],
  ['@Liam O’Brien knows', ["Liam O'Brien"]],
  ['write to x@Ben', []],
  ['@ben', []],
])('%j names %j', (text, names) => {
  const members = ['Ana', 'Ben', 'Ana Lee', 'Kim B.', "Liam O'Brien", ''].map((name) => ({ name }));
  expect(mentionedNames(text, members)).toEqual(names);
});
