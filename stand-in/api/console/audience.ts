/*
 * Gives operators the newsletter's subscribers, as JSON or as a spreadsheet file, and its invites.
 * Both live in the one newsletter record kept per directory. Deleting marks a row instead of
 * removing it: a subscriber becomes unsubscribed and an invite gets a revoked_at time.
 */
import { Hono } from 'hono';
import { askToConfirm, newsletterOf } from '../../data/newsletter.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';

/**
 * Sets both the header and the order of the cells, so the two can't drift apart.
 */
const CSV_COLUMNS = ['email', 'name', 'company', 'status', 'source', 'created_at'] as const;
/** A spreadsheet would run a visitor's text that starts like a formula. */
const csvCell = (text?: string | null) => `"${(text ?? '').replace(/^[=+\-@]/, "'$&").replaceAll('"', '""')}"`;

export const audience = new Hono<Env>()
  .basePath('/newsletter')
  .get('/subscribers', (c) => {
    const wanted = c.req.query('status');
    const rows = newsletterOf(c.var.people).subscribers.filter(({ status }) => !wanted || status === wanted);
    // Takes the two tokens out of the answer, as they belong to the subscriber's own links.
    return c.json(rows.map(({ confirmToken, leaveToken, ...subscriber }) => subscriber));
  })
  .get('/subscribers.csv', (c) => {
    const rows = newsletterOf(c.var.people).subscribers.map((one) => CSV_COLUMNS.map((name) => csvCell(one[name])));
    // Joining turns each inner array into comma-separated text, which works because csvCell has
    // quoted the cells. A name of =1+1 arrives as "'=1+1".
    return c.body([CSV_COLUMNS, ...rows].join('\r\n'), 200, { 'content-type': 'text/csv' });
  })
  .post('/subscribers', async (c) => {
    askToConfirm(c, { ...(await read(c, { email: 'string' })), source: 'admin' });
    return c.body(null, 204);
  })
  .post('/subscribers/sync-mailersend', (c) => {
    // Changes nothing and only counts: three unsubscribed rows give updated 0, skipped 3 and
    // checked 3.
    const checked = newsletterOf(c.var.people).subscribers.filter(({ status }) => status === 'unsubscribed').length;
    return c.json({ updated: 0, skipped: checked, checked });
  })
  .delete('/subscribers/:id', (c) => {
    const subscriber = newsletterOf(c.var.people).subscribers.find(({ id }) => id === Number(c.req.param('id')));
    (subscriber ?? refuse(404, 'This subscriber does not exist.')).status = 'unsubscribed';
    return c.body(null, 204);
  })
  .get('/invites', (c) => c.json(newsletterOf(c.var.people).invites))
  .post('/invites', async (c) => {
    const { label = null } = await read(c, {}, { label: 'string' });
    const newsletter = newsletterOf(c.var.people);
    const code = crypto.randomUUID().slice(0, 8);
    const signup_url = new URL(`/newsletter?invite=${code}`, c.req.url).href;
    // The id comes from the counter that campaign drafts also use, so invite ids can have gaps.
    const invite = { id: ++newsletter.lastId, label, code, signup_url, use_count: 0, max_uses: null };
    newsletter.invites.unshift(invite);
    return c.json(invite, 201);
  })
  .delete('/invites/:id', (c) => {
    const invite = newsletterOf(c.var.people).invites.find(({ id }) => id === Number(c.req.param('id')));
    (invite ?? refuse(404, 'This invite does not exist.')).revoked_at = new Date().toISOString();
    return c.body(null, 204);
  });
