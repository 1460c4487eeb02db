/*
 * Checks, in two tables, how a history row's actor and channel become one line of text, and how
 * its stored detail becomes an e-mail or null.
 */
import { expect, test } from 'vitest';
import { actorVia, readSentEmail } from './activity';

test.each([
  [' Ana ', ' SLACK ', 'Ana via Slack'],
  ['', 'MCP', 'via MCP'],
  ['Ana', 'email', 'Ana'],
  [undefined, undefined, ''],
])('%j through %j reads %j', (actor, via, text) => {
  expect(actorVia(actor, via)).toBe(text);
});

const empty = { to: [], cc: [], subject: '', message: '', status: '' };
// In the first row the 7 is dropped from `to`, and a `cc` that isn't an array becomes an empty
// one.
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
