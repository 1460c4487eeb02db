/*
 * Checks the sentence that sums up tasks and suggestions, and how the inbox's state decides the
 * status line and the offer. A factory supplies a brief with everything off, so each case names
 * only what differs.
 */
import { expect, it } from 'vitest';
import type { InboxBrief } from '../../intake/suggestions/suggestions';
import { briefingHeadline } from './briefing-headline';

const brief = (changes: Partial<InboxBrief>): InboxBrief => ({
  count: 0,
  top: [],
  watching: false,
  enabled: false,
  gmailRead: false,
  running: false,
  checked: 'Checked 5 min ago',
  ...changes,
});

it.each([
  [0, 0, "You're all caught up."],
  [1, 0, '1 task needs you.'],
  [0, 3, 'I found 3 things in your inbox worth adding.'],
])('sums up %i tasks and %i suggestions', (tasks, count, headline) => {
  expect(briefingHeadline(tasks, brief({ count })).headline).toBe(headline);
});

// Reading in progress takes precedence over watching. An inbox that is enabled but not watched
// asks to be reconnected, and suppressing the offer removes that status along with it, leaving
// null.
it.each([
  {
    inbox: { watching: true },
    isSuppressed: false,
    status: "I'll keep an eye on your inbox · checked 5 min ago",
    offer: false,
  },
  { inbox: { watching: true, running: true }, isSuppressed: true, status: 'Reading your inbox now…', offer: false },
  { inbox: { enabled: true }, isSuppressed: false, status: expect.stringContaining('Reconnect Google'), offer: true },
  { inbox: { enabled: true }, isSuppressed: true, status: null, offer: false },
])('tells of the inbox $inbox, with the offer suppressed: $isSuppressed', ({ inbox, isSuppressed, status, offer }) => {
  expect(briefingHeadline(0, brief(inbox), isSuppressed)).toMatchObject({ status, offer });
});
