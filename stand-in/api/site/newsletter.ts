/*
 * Serves released newsletter issues and takes a reader through joining and leaving. Subscribing
 * only asks for confirmation; the confirmToken then makes the reader 'subscribed' and mails a link
 * with the leaveToken, which ends the subscription. The two tokens find the same subscriber
 * record, whose status decides each answer.
 */
import { type Context, Hono } from 'hono';
import { advanceCampaigns } from '../../data/campaign-sending.ts';
import { askToConfirm, type Issue, newsletterOf } from '../../data/newsletter.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';

const releasedIssues = (c: Context<Env>) => advanceCampaigns(c).filter((issue) => issue.released_at);

/**
 * The excerpt is the first paragraph without its tags: '<p>Hi <b>all</b></p>' gives 'Hi all'. The
 * \b keeps '<pre>' from matching, and the s flag lets a paragraph span lines. Without a paragraph
 * it is empty.
 */
const published = ({ id, subject, released_at, html_body }: Issue) => ({
  id,
  subject,
  excerpt: /<p\b[^>]*>(.*?)<\/p>/s.exec(html_body ?? '')?.[1]?.replace(/<[^>]*>/g, '') ?? '',
  released_at,
  html_body,
});

const holderOf = (c: Context<Env>, kind: 'confirmToken' | 'leaveToken', token = c.req.query('token')) =>
  newsletterOf(c.var.people).subscribers.find((subscriber) => subscriber[kind] === token);

/** The newsletter's routes that need no sign-in. */
export const publicNewsletter = new Hono<Env>()
  .basePath('/newsletter')
  .get('/public/issues', (c) => c.json(releasedIssues(c).map(published)))
  .get('/public/issues/:id', (c) => {
    const issue = releasedIssues(c).find(({ id }) => id === Number(c.req.param('id')));
    return c.json(published(issue ?? refuse(404, 'This update does not exist.')));
  })
  .post('/subscribe', async (c) => {
    const fields = { email: 'string', name: 'string', company: 'string', invite_code: 'string' } as const;
    const { invite_code, ...joining } = await read(c, fields);
    const invite = newsletterOf(c.var.people).invites.find(({ code }) => code === invite_code);
    // A code that is unknown or revoked is refused, while an empty one joins as 'public'.
    if (invite_code && (!invite || invite.revoked_at)) refuse(400, 'This invite link is no longer valid.');
    askToConfirm(c, { ...joining, source: invite ? 'invite' : 'public' });
    // This counts requests to join, not confirmed subscribers.
    if (invite) invite.use_count += 1;
    return c.body(null, 204);
  })
  .get('/confirm', (c) => {
    const subscriber = holderOf(c, 'confirmToken');
    // Someone who has left cannot rejoin through an old confirmation link.
    if (!subscriber || subscriber.status === 'unsubscribed') return c.json({ ok: false, status: 'invalid' });
    // A second click keeps the first confirmed_at and sends no second mail.
    if (subscriber.status === 'subscribed') return c.json({ ok: true, status: 'already_subscribed' });
    subscriber.status = 'subscribed';
    subscriber.confirmed_at = new Date().toISOString();
    const link = new URL(`/newsletter/unsubscribe/?token=${subscriber.leaveToken}`, c.req.url).href;
    c.var.messages.send(subscriber.email, 'You are subscribed. To leave', link);
    return c.json({ ok: true, status: 'subscribed' });
  })
  .get('/unsubscribe/status', (c) => {
    const status = holderOf(c, 'leaveToken')?.status ?? 'invalid';
    return c.json({ status: status === 'unsubscribed' ? 'already_unsubscribed' : status });
  })
  .post('/unsubscribe', async (c) => {
    const { token } = await read(c, { token: 'string', reason: 'string', details: 'string' });
    const subscriber = holderOf(c, 'leaveToken', token);
    if (!subscriber) return c.json({ status: 'invalid' });
    if (subscriber.status === 'unsubscribed') return c.json({ status: 'already_unsubscribed' });
    // The record stays in the list, so a later visit with the same token can answer
    // 'already_unsubscribed'.
    subscriber.status = 'unsubscribed';
    return c.json({ status: 'unsubscribed' });
  });
