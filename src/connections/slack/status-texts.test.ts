import { expect, it } from 'vitest';
import type { SlackPersonLink, SlackStatus } from './slack-api';
import { agentNotice, matchedLabel, readSlackResult, refreshSummary } from './status-texts';

it.each([
  [0, 0, 'No members yet.'],
  [1, 1, 'Your one member is in Slack.'],
  [3, 3, 'All 3 of your people are in Slack.'],
  [2, 3, '2 of 3 of your people are in Slack.'],
])('%i of %i matched: %s', (matched, total, label) => expect(matchedLabel({ matched, total })).toBe(label));

/** A capital letter is a matched person, a small one the same person unmatched. */
const status = (in_workspace: number, letters: string) => ({
  in_workspace,
  people: [...letters].map((letter) => {
    const name = letter.toUpperCase();
    return { user_id: name.charCodeAt(0), name, slack: letter === name ? {} : null } as SlackPersonLink;
  }),
});

it.each([
  [status(5, 'a'), status(6, 'AB'), 'Refreshed: 1 new person in Slack; now found: A.'],
  [status(5, 'ABc'), status(3, 'abC'), 'Refreshed: 2 people left Slack; now found: C; no longer found: A, B.'],
  [status(1, 'A'), status(1, 'Ab'), 'Refreshed: no change. 1 person in Slack.'],
])('a refresh is summed up (%#)', (before, after, text) => expect(refreshSummary(before, after)).toBe(text));

it.each([
  ['?slack=other%5Fworkspace', 'other_workspace'],
  ['?slack=yes', null],
  ['', null],
])('the query "%s" gives %s', (query, result) => expect(readSlackResult(query)).toBe(result));

it.each([
  [{ connected: false, agent: 'ready' }, undefined],
  [{ connected: true, agent: 'ready' }, false],
  [{ connected: true, agent: 'reconnect', can_manage: true }, true],
  [{ connected: true, agent: 'reconnect', can_manage: false }, undefined],
])('with %j, the notice about the assistant offers reconnecting: %s', (given, reconnect) =>
  expect(agentNotice(given as SlackStatus)?.reconnect).toBe(reconnect),
);
