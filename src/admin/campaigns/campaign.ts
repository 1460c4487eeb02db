import { confirmDelete } from '../../kit/pop-ups/ask';
import { formatDateTime, formatDateTimeWithZone, localIsoDate } from '../../lib/formats/dates';
import { joinParts } from '../../lib/formats/names';
import { pluralize } from '../../lib/formats/plural';
import type { NewsletterIssue } from '../../newsletter/newsletter-api';

export const textOf = ({ subject, html_body }: Pick<NewsletterIssue, 'subject' | 'html_body'>) => ({
  subject: subject?.trim() ?? '',
  html_body: html_body ?? '',
});

/** Whether a body is a whole e-mail, whose layout the rich editor would flatten. */
export const isFullEmailDocument = (body: string) =>
  /<!doctype|<html|role=(["'])presentation\1/i.test(body.slice(0, 2000));

export const isTextEditable = ({ status }: NewsletterIssue) => status !== 'scheduled' && status !== 'sending';

/** What somebody who mails or deletes a campaign agrees to: its text, and whether it waits for a time or has gone out. */
export const contentOf = ({ status, scheduled_at, subject, html_body }: NewsletterIssue) => [
  status === 'draft',
  status === 'scheduled' && Date.parse(scheduled_at ?? ''),
  subject,
  html_body,
];

/** The next full hour, as a date-and-time field holds it. */
export function defaultScheduleTime() {
  const time = new Date(Date.now() + 3_600_000);
  return `${localIsoDate(time)}T${String(time.getHours()).padStart(2, '0')}:00`;
}

const scheduleOf = ({ status, scheduled_at }: NewsletterIssue) =>
  status === 'scheduled' && scheduled_at ? `Scheduled · ${formatDateTimeWithZone(scheduled_at)}` : null;
const progressOf = (issue: NewsletterIssue) => `${issue.sent_count}/${issue.subscriber_count} sent`;

/** The line under the editor's heading. */
export const statusLine = (issue: NewsletterIssue) =>
  scheduleOf(issue) ?? joinParts([issue.status, issue.status !== 'draft' && progressOf(issue)]);

/** The line under a subject in the list. */
export const metaLine = (issue: NewsletterIssue) =>
  joinParts([
    scheduleOf(issue) ?? joinParts([issue.status, formatDateTime(issue.updated_at)]),
    issue.status === 'scheduled'
      ? pluralize(issue.subscriber_count, 'recipient')
      : issue.status !== 'draft' && progressOf(issue),
  ]);

export const confirmDeletion = ({ subject }: NewsletterIssue) => confirmDelete(`“${subject || 'this campaign'}”`);
