import { expect, it } from 'vitest';
import { looksLikeEmail, parseEmailList, threadReplyTo } from './email-list';

it('finds addresses however they are separated', () => {
  expect(parseEmailList(' a@x.co, b@x.co;c@x.co\n\nd@x.co ,')).toEqual(['a@x.co', 'b@x.co', 'c@x.co', 'd@x.co']);
  expect(parseEmailList('')).toEqual([]);
});

it.each([
  [{ cc: 'Ana@x.co, ben@x.co, ira@y.co' }, 'ana@x.co, ben@x.co'],
  [{ copySelf: true }, 'ana@x.co, me@x.co'],
  [{ copySelf: true, selfEmail: ' ' }, 'ana@x.co'],
  [{ senderEmail: 'ira@y.co' }, ''],
])('answers to an e-mail with %j go to "%s"', (changes, replyTo) => {
  const mail = { senderEmail: 'ana@x.co', cc: '', copySelf: false, selfEmail: 'me@x.co', to: 'IRA@y.co' };
  expect(threadReplyTo({ ...mail, ...changes })).toBe(replyTo);
});

it.each([
  [' ana@x.co ', true],
  ['ana@x', false],
  ['ana b@x.co', false],
  ['a@b@x.co', false],
])('"%s" looks like an address: %s', (text, isOne) => expect(looksLikeEmail(text)).toBe(isOne));
