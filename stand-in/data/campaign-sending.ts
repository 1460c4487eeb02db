import type { Context } from 'hono';
import { type Env, refuse } from '../routing/answers.ts';
import { type Issue, newsletterOf } from './newsletter.ts';

/** A campaign goes to one recipient in this many milliseconds. */
const PACE = 1000;

/** Replaces a campaign's deliveries with one for each of these subscribers who is still subscribed. */
export function queueFor(c: Context<Env>, issue: Issue, subscriberIds: unknown[]) {
  const newsletter = newsletterOf(c.var.people);
  const chosen = newsletter.subscribers.filter(
    ({ id, status }) => status === 'subscribed' && subscriberIds.includes(id),
  );
  if (chosen.length === 0) refuse(400, 'Choose at least one subscribed address.');
  const created_at = new Date().toISOString();
  issue.recipients = chosen.map(({ email }) => ({ id: ++newsletter.lastId, email, status: 'pending', created_at }));
  Object.assign(issue, { subscriber_count: chosen.length, sent_count: 0, failed_count: 0 });
}

/** Starts on the deliveries that are queued or have failed. `updated_at` is the time up to which they have been made. */
export function startSending(issue: Issue, at = new Date().toISOString()) {
  for (const row of issue.recipients)
    if (row.status === 'failed') Object.assign(row, { status: 'pending', error: null });
  Object.assign(issue, { status: 'sending', failed_count: 0, updated_at: at, released_at: issue.released_at ?? at });
}

/** Makes the deliveries that have fallen due, and gives all campaigns. An address with "bounce" in it fails once. */
export function advanceCampaigns(c: Context<Env>) {
  const { issues } = newsletterOf(c.var.people);
  for (const issue of issues) {
    const { status, scheduled_at } = issue;
    if (status === 'scheduled' && scheduled_at && Date.parse(scheduled_at) <= Date.now())
      startSending(issue, scheduled_at);
    if (issue.status !== 'sending') continue;
    for (const row of issue.recipients.filter(({ status }) => status === 'pending')) {
      const due = new Date(Date.parse(issue.updated_at) + PACE);
      if (due > new Date()) break;
      issue.updated_at = due.toISOString();
      if (row.email.includes('bounce') && !row.failed_at) {
        Object.assign(row, { status: 'failed', failed_at: issue.updated_at, error: 'The mailbox is full.' });
        issue.failed_count += 1;
      } else {
        Object.assign(row, { status: 'sent', sent_at: issue.updated_at });
        issue.sent_count += 1;
        c.var.messages.send(row.email, issue.subject ?? '', new URL(`/blog/updates/${issue.id}`, c.req.url).href);
      }
    }
    if (issue.recipients.every((row) => row.status !== 'pending'))
      issue.status = issue.failed_count ? 'failed' : 'sent';
  }
  return issues;
}
