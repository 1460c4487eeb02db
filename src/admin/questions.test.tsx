/*
 * Opens pages of the console and checks that every listed question guards its request: answering
 * no sends nothing, answering yes sends exactly the listed write. Each row is run through the same
 * test, which prepares the data, asks, declines, asks again and accepts. The writes array returned
 * by open is the shared record that both answers are judged by.
 */
import { act, fireEvent, waitFor, within } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { newsletterOf } from '../../stand-in/data/newsletter.ts';
import { open } from '../../tests/open-console';
import { noTo } from '../../tests/question';
import type { NewsletterIssue } from '../newsletter/newsletter-api';

// Only this one setting is replaced; the others keep their real values.
vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

type Status = NewsletterIssue['status'];
const ISSUE = '/admin/newsletter/issues/1';
/** Presses that make what the question is about. They are not repeated when the question is asked again. */
const PREPARING = ['Create', 'Published: iOS 1.8'];

/** Each question, what a yes sends, the page that asks, the status of its campaigns, and the presses that lead there. */
const QUESTIONS: [string, string, string, Status, ...string[]][] = [
  [
    'Remove omar@eskdale.example?',
    'DELETE /early-access/1',
    '/admin/signups',
    'sent',
    'More actions for omar@eskdale.example',
    'Remove',
  ],
  [
    'Unsubscribe omar@eskdale.example?',
    'DELETE /newsletter/subscribers/14',
    '/admin/newsletter/subscribers',
    'sent',
    'More actions for omar@eskdale.example',
    'Unsubscribe',
  ],
  [
    'Revoke this invite link?',
    'DELETE /newsletter/invites/101',
    '/admin/newsletter/subscribers',
    'sent',
    'Create',
    'Revoke',
  ],
  ['Delete “News”?', 'DELETE /newsletter/issues/1', '/admin/newsletter/issues', 'draft', 'Delete'],
  ['Delete “News”?', 'DELETE /newsletter/issues/1', ISSUE, 'draft', 'Delete'],
  ['Cancel this schedule?', 'POST /newsletter/issues/1/unschedule', ISSUE, 'scheduled', 'Cancel schedule'],
  ['Release now?', 'POST /newsletter/issues/1/release', ISSUE, 'scheduled', 'Release now'],
  ['Cancel remaining sends?', 'POST /newsletter/issues/1/cancel', ISSUE, 'sending', 'Cancel remaining'],
  ['Remove iOS 1.8?', 'DELETE /admin/app-versions/2', '/admin/app-versions', 'sent', 'Remove iOS 1.8'],
  [
    'Force everyone below iOS 1.8 to update?',
    'PATCH /admin/app-versions/2',
    '/admin/app-versions',
    'sent',
    'Published: iOS 1.8',
    'Forced update: iOS 1.8',
  ],
  ['Remove Nov 17, 2026?', 'DELETE /changelog/2026-11-17', '/changelog', 'sent', 'Delete this day'],
];

it.each(QUESTIONS)(
  '"%s" sends nothing after a no, and after a yes %s',
  async (question, sent, path, status, ...presses) => {
    // The changelog opens at today, which must be a day that it has.
    vi.setSystemTime('2026-11-17T12:00');
    const { writes } = await open(path, ({ people }) => {
      // Every issue gets the status of the row, because the buttons to press depend on it, such as
      // "Release now" for a scheduled issue.
      for (const issue of newsletterOf(people).issues) {
        Object.assign(issue, { subject: 'News', status, updated_at: '2999-01-01T09:00:00Z' });
        for (const recipient of issue.recipients) recipient.status = 'pending';
      }
    });
    const no = await noTo(question, presses);
    // Presses that lead to the question may send writes of their own, such as "Create". The array
    // is emptied in place because the page's later writes are recorded in this same array.
    writes.length = 0;
    fireEvent.click(no);
    // Gives code that loads on demand time to finish, so that a write sent late would still be
    // caught by the next check.
    await act(() => vi.dynamicImportSettled());
    expect(writes).toEqual([]);

    // The page stays open from the first round. For the invite link, the first round presses
    // "Create" and "Revoke", the second only "Revoke".
    const again = await noTo(
      question,
      presses.filter((name) => !PREPARING.includes(name)),
    );
    writes.length = 0;
    // The helper returns the button for no, so the dialog is found from there; its last button is
    // the yes.
    fireEvent.click(
      within(again.closest('[role=alertdialog]') as HTMLElement)
        .getAllByRole('button')
        .at(-1) as HTMLElement,
    );
    // The write happens some time after the click, so the check is repeated until the list holds
    // this one entry.
    await waitFor(() => expect(writes).toEqual([sent]));
  },
);
