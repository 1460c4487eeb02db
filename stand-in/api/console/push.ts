/*
 * Works out whom a push message would reach and on which devices, and keeps a history of messages
 * per directory. Preview and sending both go through audienceOf, so the same body gives the same
 * counts. Sending adds a history row and, if with_bell is set, notifies each seat within its
 * organization.
 */
import { type Context, Hono } from 'hono';
import type { DeviceCounts, PushPlatform, PushPreview, PushRecord } from '../../../src/admin/push/push-api.ts';
import { notify } from '../../data/business.ts';
import { kept } from '../../data/kept.ts';
import type { Directory, Person } from '../../data/people.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, read, readBody, refuse } from '../../routing/answers.ts';

const historyOf = kept((_: Directory): PushRecord[] => []);

/** Everybody has a browser and one of the two phones. */
const devicesOf = ({ id }: Person): PushPlatform[] => ['browser', id % 2 ? 'ios' : 'android'];

/**
 * A seat is one person's membership in one organization. Seats decide where the bell rings, while
 * the counts are made per person, so a member of two organizations has two seats but is one
 * recipient.
 */
async function audienceOf(c: Context<Env>) {
  const { target, email, organization_id } = await read(
    c,
    { target: 'string' },
    { email: 'string', organization_id: 'number' },
  );
  // If this isn't an array, no platform matches and everybody counts as without a device.
  const { platforms } = await readBody(c);
  const all = c.var.people.organizations;
  const organization =
    target === 'organization'
      ? (all.get(organization_id ?? 0) ?? refuse(404, 'This organization does not exist.'))
      : null;
  // Only the user target filters by address. The given address is lowercased first, and a missing
  // one matches nobody and ends in the 404.
  const seats = (organization ? [organization] : [...all.values()])
    .flatMap((place) => [...place.members.keys()].map((person) => ({ place, person })))
    .filter(({ person }) => target !== 'user' || person.email === email?.toLowerCase());
  if (seats.length === 0) refuse(404, 'Nobody has this address.');

  // The set leaves each person once. For persons 1 and 2 with only ios wanted, this gives
  // [['ios'], []], so there is 1 recipient, 1 ios device and 1 person without a device.
  const owned = [...new Set(seats.map(({ person }) => person))].map((person) =>
    devicesOf(person).filter((platform) => Array.isArray(platforms) && platforms.includes(platform)),
  );
  const devices: DeviceCounts = {};
  for (const platform of owned.flat()) devices[platform] = (devices[platform] ?? 0) + 1;
  const without_device = owned.filter(({ length }) => length === 0).length;
  return {
    seats,
    preview: { recipients: owned.length - without_device, devices, opted_out: 0, without_device, real: false },
    record: { target_type: target, target_email: email, target_organization_name: organization?.name, devices },
  };
}

export const push = new Hono<Env>()
  .basePath('/admin')
  .get('/organizations', (c) => {
    // A missing query becomes empty text, which every name includes, so all organizations are
    // listed.
    const wanted = (c.req.query('q') ?? '').toLowerCase();
    const found = [...c.var.people.organizations.values()].filter(({ name }) => name.toLowerCase().includes(wanted));
    return c.json(found.map(({ id, name, members }) => ({ id, name, members: members.size })));
  })
  .get('/push', (c) => c.json(historyOf(c.var.people)))
  .post('/push/preview', async (c) => c.json((await audienceOf(c)).preview satisfies PushPreview))
  .post('/push', async (c) => {
    const fields = { title: 'string', body: 'string', with_bell: 'boolean' } as const;
    const { title, body, with_bell, url } = await read(c, fields, { url: 'string' });
    const { seats, record } = await audienceOf(c);
    for (const { place, person } of with_bell ? seats : [])
      notify(businessOf(place), [person], { kind: 'announcement', title, body, subject_id: null, url });
    const history = historyOf(c.var.people);
    const outcome = { status: 'sent', devices: record.devices, failed: 0 };
    // Rows are only ever added, at the front, so the length plus one is a free id.
    history.unshift({
      ...record,
      ...outcome,
      id: history.length + 1,
      created_at: new Date().toISOString(),
      title,
      body,
      with_bell,
    } as PushRecord);
    return c.json(outcome);
  });
