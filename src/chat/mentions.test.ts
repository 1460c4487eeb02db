import { expect, test } from 'vitest';
import { mentionParts, mentionQuery, mentionsYou } from './mentions';

test.each([
  ['Hi @abc', { start: 3, query: 'abc' }],
  ['@', { start: 0, query: '' }],
  ["@Ana O'Neil-Fox", { start: 0, query: "Ana O'Neil-Fox" }],
  ['@Joost ‘t’', { start: 0, query: 'Joost ‘t’' }],
  ['Hi @abc, and', undefined],
  ['@Ana Lee Fox', undefined],
  ['ana@x', undefined],
])('in a message, %j asks for %j', (text, query) => {
  expect(mentionQuery(text, text.length)).toEqual(query);
});

test.each([
  ['Ask @ana lee today', [{ text: 'Ask ' }, { text: '@ana lee', mention: 'other' }, { text: ' today' }]],
  [
    '@Here (@ben)',
    [{ text: '@Here', mention: 'you' }, { text: ' (' }, { text: '@ben', mention: 'you' }, { text: ')' }],
  ],
  ['x@ana @@ana @anatol', [{ text: 'x@ana @@ana @anatol' }]],
  ['@J. (Jo) Fox', [{ text: '@J. (Jo)', mention: 'other' }, { text: ' Fox' }]],
  ['', []],
])('%j is cut at its mentions', (text, runs) => {
  expect(mentionParts(text, ['Ana', 'Ana Lee', 'Ben', 'J. (Jo)', ''], 'Ben')).toEqual(runs);
});

test.each([
  [{ mention_all: true }, true],
  [{ mention_all: false, mention_ids: [3, 7] }, true],
  [{ mention_all: false, mention_ids: [3] }, false],
  [{ mention_all: false }, false],
])('%j names person 7: %j', (message, isNamed) => {
  expect(mentionsYou(message, 7)).toBe(isNamed);
});
