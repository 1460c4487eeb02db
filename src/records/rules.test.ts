/*
 * Checks the text rules of records in tables, without rendering anything: actor labels, stored
 * e-mails, record URLs, and the mentions in a comment, both finished and still being typed.
 */
import { expect, test } from 'vitest';
import { typedMention } from './comments/mention-query';
import { mentionedNames } from './comments/mentioned-names';
import { actorVia, readSentEmail } from './page/activity';
import { type RecordKind, recordPath } from './page/record-link';

test.each([
  [' Ana ', ' SLACK ', 'Ana via Slack'],
  ['', 'MCP', 'via MCP'],
  ['Ana', 'email', 'Ana'],
  [undefined, undefined, ''],
])('%j through %j reads %j', (actor, via, text) => {
  expect(actorVia(actor, via)).toBe(text);
});

const empty = { to: [], cc: [], subject: '', message: '', status: '' };
// Text that doesn't start with a brace after trimming is turned down before parsing, as the array
// is. `{"to":` gets past that check, and its parse error becomes null.
test.each([
  ['{"to":["a@x.co",7],"cc":"b@x.co","subject":"Hi","status":2}', { ...empty, to: ['a@x.co'], subject: 'Hi' }],
  [' {}', empty],
  ['["a@x.co"]', null],
  ['{"to":', null],
  ['Sent to a@x.co', null],
  [undefined, null],
])('the e-mail in %j', (detail, email) => {
  expect(readSentEmail({ kind: 'email_sent', detail })).toEqual(email);
  expect(readSentEmail({ kind: 'note', detail })).toBeNull();
});

// The `&` inside an invoice id is encoded as `%26`, or it would start a new URL parameter.
test.each<[RecordKind, number | string, number | undefined, string]>([
  ['file', 7, 5, '/app/documents?doc=7&org=5'],
  ['company', 12, undefined, '/app/companies?company=live-12'],
  ['company', '12', 0, '/app/companies?company=live-12'],
  ['work', 'live-12', 5, '/app/work?work=live-12&org=5'],
  ['invoice', 'inv-m1x-9&a', 5, '/app/money?invoice=inv-m1x-9%26a&org=5'],
  ['bill', 3, 5, '/app/money?section=bills&bill=live-3&org=5'],
  ['expense_report', 3, 5, '/app/money?section=payables&expense=3&org=5'],
])('%s %s in organization %s opens at %s', (kind, id, organization, path) => {
  expect(recordPath(kind, id, organization)).toBe(path);
});

test.each([
  ['@Ana Lee and @Ben, then\n@Ana Lee', ['Ana Lee', 'Ben']],
  ['@Ana Leeds', ['Ana']],
  ["@Ben's idea", []],
  ['write to x@Ben', []],
  ['@ben', []],
])('%j names %j', (text, names) => {
  expect(mentionedNames(text, [{ name: 'Ana' }, { name: 'Ben' }, { name: 'Ana Lee' }, { name: '' }])).toEqual(names);
});

test.each([
  ['Ask @an', 7, { start: 4, query: 'an' }],
  ['Ask @an', 6, { start: 4, query: 'a' }],
  ['@ana (le', 8, { start: 0, query: 'ana (le' }],
  ['@ana lee fox', 12, undefined],
  ['ana@x', 5, undefined],
])('in a comment, %j up to %i asks for %j', (text, caret, query) => {
  expect(typedMention(text, caret)).toEqual(query);
});
