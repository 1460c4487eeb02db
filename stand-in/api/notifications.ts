import { Hono } from 'hono';
import { prefsOf } from '../data/notification-prefs.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { type Env, invalid, read, refuse } from '../routing/answers.ts';
import type { Call } from '../routing/records.ts';

const noticesOf = (c: Call) => businessOf(c.var.organization).notices.filter(({ to }) => to === c.var.person);

/** The address that opens a notice's record, by record type. */
const PLACES: Record<string, string> = {
  work: '/app/work?work',
  company: '/app/companies?company',
  invoice: '/app/money?invoice',
  bill: '/app/money?bill',
};

/** Makes the organization publish each new notice over the realtime connection. */
export function announceNotices({ var: { organization, realtime } }: Call) {
  businessOf(organization).announce ??= ({ to, ...notice }) => {
    if (!organization.members.has(to)) return;
    const place = PLACES[notice.subject_type ?? ''];
    const url = notice.url ?? (place ? `${place}=live-${notice.subject_id}` : '/app/notifications');
    realtime.publish(to.id, 'notification', { ...notice, organization_id: organization.id, url });
  };
}

/** Live notices and push messages reach a person in whichever organization they are. */
export const live = new Hono<Env>()
  .get('/realtime/token', (c) => c.json(c.var.realtime.token()))
  // A phone registers for push messages here. The stand-in pushes none, so it keeps no devices.
  .put('/realtime/push-devices/:id', async (c) => {
    await read(c, { platform: 'string', token: 'string' });
    return c.body(null, 204);
  })
  .delete('/realtime/push-devices/:id', (c) => c.body(null, 204));

export const notifications = new Hono<Env>()
  .get('/notification-prefs', (c) => c.json({ items: prefsOf(c.var.person) }))
  .patch('/notification-prefs', async (c) => {
    const { key, channel, enabled } = await read(c, { key: 'string', channel: 'string', enabled: 'boolean' });
    const items = prefsOf(c.var.person);
    const pref = items.find((one) => one.key === key) ?? invalid('key', 'Value error, no such event');
    const offered = (pref.channels ?? (['in_app', 'email'] as const)).find((name) => name === channel);
    pref[offered ?? invalid('channel', 'Value error, the event does not offer this channel')] = enabled;
    return c.json({ items });
  })
  .get('/notifications', (c) => {
    const all = noticesOf(c).sort((a, b) => b.created_at.localeCompare(a.created_at));
    const items = all.slice(0, Number(c.req.query('limit') ?? 50)).map(({ to, ...notice }) => notice);
    return c.json({ items, unread: all.filter(({ read }) => !read).length });
  })
  .post('/notifications/read-all', (c) => {
    for (const notice of noticesOf(c)) notice.read = true;
    return c.body(null, 204);
  })
  .post('/notifications/:id{\\d+}/read', (c) => {
    const notice = noticesOf(c).find(({ id }) => id === Number(c.req.param('id')));
    if (!notice) return refuse(404, 'This notification does not exist any more.');
    notice.read = true;
    return c.body(null, 204);
  });
