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

it.each([
  [{ watching: true }, false, "I'll keep an eye on your inbox · checked 5 min ago", false],
  [{ watching: true, running: true }, true, 'Reading your inbox now…', false],
  [{ enabled: true }, false, expect.stringContaining('Reconnect Google'), true],
  [{ enabled: true }, true, null, false],
])('tells of the inbox %j, with the offer suppressed: %s', (inbox, isSuppressed, status, offer) => {
  expect(briefingHeadline(0, brief(inbox), isSuppressed)).toMatchObject({ status, offer });
});
