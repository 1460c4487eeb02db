import { expect, it } from 'vitest';
import { initialsOf, isolate, joinParts } from './names';

it.each([
  [' ana  maria lindt', 'AM'],
  ['Kelluna', 'KE'],
  ['🎉 Party Supplies', 'PS'],
  ['👩🏽‍🍳Bea 🇸🇪 ❤️ Lindt', 'BL'],
  ['\u200f\u202eAna \u2067Berg', 'AB'],
  ['e\u0301mile 𠮷田', 'E\u0301𠮷'],
  ['שרה כהן', 'שכ'],
  ['🎉', '?'],
  ['', '?'],
])('the initials of %j are %s', (name, initials) => expect(initialsOf(name)).toBe(initials));

it.each([
  ['Bea 🎉 Lindt', 'Bea 🎉 Lindt'],
  ['Bea \u202eLindt', 'Bea Lindt'],
  ['Bea\u200f', '\u2068Bea\u200f\u2069'],
  ['\u2069שרה\u2067', '\u2068שרה\u2069'],
])('%j cannot turn the words beside it', (name, shown) => {
  expect(isolate(name)).toBe(shown);
  expect(joinParts([name, '', null, '3 days ago'])).toBe(`${shown} · 3 days ago`);
});
