import { expect, it } from 'vitest';
import { looksLikeEmail, parseEmailList, threadReplyTo } from './email-list';

it('finds addresses however they are separated', () => {
  expect(parseEmailList(' a@x.co, b@x.co;c@x.co\n\nd@x.co ,')).toEqual(['a@x.co', 'b@x.co', 'c@x.co', 'd@x.co']);
  expect(parseEmailList('')).toEqual([]);
});

it.each([
  ['Ana Berg <ana@x.co>; finn@x.co', ['ana@x.co', 'finn@x.co']],
  ['ana@x.co<mailto:ana@x.co>; Finn Holm <mailto:finn@x.co>', ['ana@x.co', 'finn@x.co']],
  ["'ana@x.co' <ana@x.co>, ben@x.co <BEN@x.co>", ['ana@x.co', 'ben@x.co']],
  ['"Berg, Ana" <ana@x.co>, "Holm, Finn" <finn@x.co>', ['ana@x.co', 'finn@x.co']],
  ['Berg, Ana <ana@x.co>; ben@x.co; Holm, Finn <finn@x.co>;', ['ana@x.co', 'ben@x.co', 'finn@x.co']],
  ["o'brien@x.co, 'O'Brien, Sean' <sean@x.co>", ["o'brien@x.co", 'sean@x.co']],
  ['Dr. Žofia "Zo" Nová <zofia@x.co>\r\n山田 太郎<taro@x.co>', ['zofia@x.co', 'taro@x.co']],
  ['ana@x.co <ben@x.co> Finn Holm <finn@x.co><ira@x.co>', ['ana@x.co', 'ben@x.co', 'finn@x.co', 'ira@x.co']],
])('leaves out the names in %j', (text, addresses) => expect(parseEmailList(text)).toEqual(addresses));

it.each([
  ['Ana Berg <ana@x.co>; finn', ['ana@x.co', 'finn']],
  ['finn; Ana Berg <ana@x.co>', ['finn', 'ana@x.co']],
  ['finn, "Berg, Ana" <ana@x.co>', ['finn', 'ana@x.co']],
  ['finn, Ana Berg <ana@x.co>; Ben Ross <ben@x.co>', ['finn', 'ana@x.co', 'ben@x.co']],
  ['Ana Berg ana@x.co', ['Ana', 'Berg', 'ana@x.co']],
  ['finn <finn>', ['finn', '<finn>']],
])('does not pass over a person without an address in %j', (text, list) => expect(parseEmailList(text)).toEqual(list));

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
