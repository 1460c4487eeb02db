import { act, fireEvent } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { newsletterOf } from '../../stand-in/data/newsletter.ts';
import { open } from '../../tests/open-console';
import { noTo } from '../../tests/question';
import type { NewsletterIssue } from '../newsletter/newsletter-api';

vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

type Status = NewsletterIssue['status'];
const ISSUE = '/admin/newsletter/issues/1';

/** Each question, the page that asks it, the status of its campaigns, and the presses that lead to it. */
const QUESTIONS: [string, string, Status, ...string[]][] = [
  ['Remove omar@eskdale.example?', '/admin/signups', 'sent', 'More actions for omar@eskdale.example', 'Remove'],
  [
    'Unsubscribe omar@eskdale.example?',
    '/admin/newsletter/subscribers',
    'sent',
    'More actions for omar@eskdale.example',
    'Unsubscribe',
  ],
  ['Revoke this invite link?', '/admin/newsletter/subscribers', 'sent', 'Create', 'Revoke'],
  ['Delete “News”?', '/admin/newsletter/issues', 'draft', 'Delete'],
  ['Delete “News”?', ISSUE, 'draft', 'Delete'],
  ['Cancel this schedule?', ISSUE, 'scheduled', 'Cancel schedule'],
  ['Release now?', ISSUE, 'scheduled', 'Release now'],
  ['Cancel remaining sends?', ISSUE, 'sending', 'Cancel remaining'],
  ['Remove iOS 1.8?', '/admin/app-versions', 'sent', 'Remove iOS 1.8'],
  [
    'Force everyone below iOS 1.8 to update?',
    '/admin/app-versions',
    'sent',
    'Published: iOS 1.8',
    'Forced update: iOS 1.8',
  ],
  ['Remove Nov 17, 2026?', '/changelog', 'sent', 'Delete this day'],
];

it.each(QUESTIONS)('sends nothing after a no to "%s"', async (question, path, status, ...presses) => {
  // The changelog opens at today, which must be a day that it has.
  vi.setSystemTime('2026-11-17T12:00');
  const { writes } = await open(path, ({ people }) => {
    for (const issue of newsletterOf(people).issues) {
      Object.assign(issue, { subject: 'News', status, updated_at: '2999-01-01T09:00:00Z' });
      for (const recipient of issue.recipients) recipient.status = 'pending';
    }
  });
  const no = await noTo(question, presses);
  writes.length = 0;
  fireEvent.click(no);
  await act(() => vi.dynamicImportSettled());
  expect(writes).toEqual([]);
});
