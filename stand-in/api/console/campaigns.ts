/*
 * Takes newsletter issues from draft through scheduling and sending to sent, failed or cancelled.
 * Both the list and each lookup by id go through advanceCampaigns first, so a route judges the
 * status after that step. Routes name the statuses they accept, change the kept issue in place,
 * and answer with a copy that lacks the internal fields.
 */
import { type Context, Hono } from 'hono';
import { advanceCampaigns, queueFor, startSending } from '../../data/campaign-sending.ts';
import { type Issue, newsletterOf } from '../../data/newsletter.ts';
import { type Env, invalid, read, readBody, refuse } from '../../routing/answers.ts';

const TEXT = { subject: 'string', html_body: 'string' } as const;
const UNSUBSCRIBE =
  '<hr><p style="font:12px sans-serif;color:#666">You get this because you subscribed. Unsubscribe</p>';

/**
 * Recipients can be a long list and have their own route, so they stay out of the issue's answer,
 * as does released_at.
 */
const shown = ({ recipients, released_at, ...issue }: Issue) => issue;
/**
 * Writes into the kept issue, not a copy, and puts the new time last so that no change can
 * override it.
 */
const touched = (issue: Issue, changes: Partial<Issue>) =>
  shown(Object.assign(issue, changes, { updated_at: new Date().toISOString() }));

/**
 * With no statuses given, any status will do. Otherwise a mismatch is a 409 that names the current
 * one, such as an edit while the issue is sending.
 */
function issueOf(c: Context<Env>, ...statuses: Issue['status'][]) {
  const issue = advanceCampaigns(c).find(({ id }) => id === Number(c.req.param('id')));
  if (!issue) return refuse(404, 'This campaign does not exist any more.');
  if (statuses.length > 0 && !statuses.includes(issue.status)) refuse(409, `This campaign is ${issue.status}.`);
  return issue;
}

function addDraft(c: Context<Env>, subject: string, html_body: Issue['html_body']) {
  const newsletter = newsletterOf(c.var.people);
  const draft: Issue = {
    id: ++newsletter.lastId,
    subject,
    html_body,
    status: 'draft',
    updated_at: new Date().toISOString(),
    sent_count: 0,
    failed_count: 0,
    subscriber_count: 0,
    released_at: null,
    recipients: [],
  };
  newsletter.issues.unshift(draft);
  return c.json(shown(draft), 201);
}

/**
 * Null means that no list was sent, which release must tell apart from an empty list.
 */
async function chosenIds(c: Context<Env>) {
  const { subscriber_ids } = await readBody(c);
  return Array.isArray(subscriber_ids) ? subscriber_ids : null;
}

export const campaigns = new Hono<Env>()
  .basePath('/newsletter/issues')
  .get('/', (c) => c.json(advanceCampaigns(c).map(shown)))
  .post('/', async (c) => {
    const { subject, html_body } = await read(c, TEXT);
    return addDraft(c, subject, html_body);
  })
  .get('/:id', (c) => c.json(shown(issueOf(c))))
  .get('/:id/recipients', (c) => c.json(issueOf(c).recipients))
  .patch('/:id', async (c) => {
    const text = await read(c, TEXT);
    if (!text.subject) invalid('subject', 'String should have at least 1 character');
    return c.json(touched(issueOf(c, 'draft', 'sent', 'failed', 'cancelled'), text));
  })
  .delete('/:id', (c) => {
    const { issues } = newsletterOf(c.var.people);
    issues.splice(issues.indexOf(issueOf(c)), 1);
    return c.body(null, 204);
  })
  .post('/:id/duplicate', (c) => {
    const { subject, html_body } = issueOf(c);
    return addDraft(c, `${subject} (copy)`, html_body);
  })
  .post('/:id/preview', async (c) => {
    // Text from the body wins over the kept text, so unsaved edits can be previewed, and nothing
    // is written. For the plain text, <p>Hi</p> becomes Hi, without the unsubscribe footer.
    const { subject, html_body } = { ...issueOf(c), ...(await read(c, {}, TEXT)) };
    const body = html_body ?? '';
    return c.json({ subject, html_body: body + UNSUBSCRIBE, text_body: body.replace(/<[^>]*>/g, '') });
  })
  .post('/:id/release', async (c) => {
    const ids = await chosenIds(c);
    // Chosen ids start a new round, even for an issue already sent. Without ids the existing queue
    // is used, which makes sense only for a scheduled issue sent early or a failed one tried
    // again.
    const issue = ids ? issueOf(c, 'draft', 'sent', 'failed', 'cancelled') : issueOf(c, 'scheduled', 'failed');
    if (ids) queueFor(c, issue, ids);
    startSending(issue);
    return c.json(shown(issue));
  })
  .post('/:id/schedule', async (c) => {
    const { scheduled_at } = await read(c, { scheduled_at: 'string' });
    // Written as a negation because an unreadable date parses to NaN. Every comparison with NaN is
    // false, so such a date is refused as well.
    if (!(Date.parse(scheduled_at) > Date.now())) refuse(400, 'Choose a time in the future.');
    const issue = issueOf(c, 'draft');
    queueFor(c, issue, (await chosenIds(c)) ?? []);
    return c.json(touched(issue, { status: 'scheduled', scheduled_at }));
  })
  .post('/:id/unschedule', (c) =>
    c.json(
      touched(issueOf(c, 'scheduled'), { status: 'draft', scheduled_at: null, subscriber_count: 0, recipients: [] }),
    ),
  )
  .post('/:id/cancel', (c) => {
    const issue = issueOf(c, 'sending');
    // Only rows still pending are skipped. Those already handled keep their status.
    for (const row of issue.recipients) if (row.status === 'pending') row.status = 'skipped';
    return c.json(touched(issue, { status: 'cancelled' }));
  });
