/*
 * Keeps one list of app versions per directory and lets it be read, extended, changed and
 * shortened. Every route works on the same kept list, with the latest addition in front. A
 * platform and version pair can be added only once, and each addition or change records its time
 * and the person's email.
 */
import { type Context, Hono } from 'hono';
import type { AppVersion } from '../../../src/admin/app-versions/app-version-api.ts';
import { kept } from '../../data/kept.ts';
import type { Directory } from '../../data/people.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';

const FIRST = { platform: 'ios', force_update: false, download_url: null, updated_at: '2026-11-17T15:00:00Z' } as const;

/**
 * lastId starts at the highest seeded id and only grows, so ids aren't reused: after version 2 is
 * deleted, the next one still gets 3.
 */
const releasesOf = kept((_: Directory) => ({
  lastId: 2,
  versions: [
    { ...FIRST, id: 2, version: '1.8', published: false, notes: 'Waiting for review' },
    { ...FIRST, id: 1, version: '1.7', published: true, notes: 'Bills from a link' },
  ] as AppVersion[],
}));

const versionOf = (c: Context<Env>) =>
  releasesOf(c.var.people).versions.find(({ id }) => id === Number(c.req.param('id'))) ??
  refuse(404, 'This version is not listed any more.');
const stamp = (c: Context<Env>) => ({ updated_at: new Date().toISOString(), updated_by_email: c.var.person.email });

export const appVersions = new Hono<Env>()
  .basePath('/admin/app-versions')
  .get('/', (c) => c.json(releasesOf(c.var.people).versions))
  .post('/', async (c) => {
    const fields = { platform: 'string', version: 'string', published: 'boolean', notes: 'string' } as const;
    const { platform, download_url = null, ...rest } = await read(c, fields, { download_url: 'string' });
    if (platform !== 'ios' && platform !== 'android') invalid('platform', "Input should be 'ios' or 'android'");
    const releases = releasesOf(c.var.people);
    if (releases.versions.some((one) => one.platform === platform && one.version === rest.version))
      refuse(409, 'This version is already listed.');
    // A new version is never forced, even if it is published. That takes a later patch.
    const added: AppVersion = {
      ...rest,
      ...stamp(c),
      id: ++releases.lastId,
      platform,
      download_url,
      force_update: false,
    };
    releases.versions.unshift(added);
    return c.json(added, 201);
  })
  .patch('/:id', async (c) => {
    // The rule is checked on a merged copy, so a refused change leaves the kept version alone.
    // Sending only published: false for a forced version is refused too, since the merge still has
    // force_update true.
    const changed = { ...versionOf(c), ...(await read(c, {}, { published: 'boolean', force_update: 'boolean' })) };
    if (changed.force_update && !changed.published) refuse(400, 'Only a published version can be forced.');
    return c.json(Object.assign(versionOf(c), changed, stamp(c)));
  })
  .delete('/:id', (c) => {
    const { versions } = releasesOf(c.var.people);
    // versionOf refuses an unknown id first. An index of -1 would make splice remove the last
    // version.
    versions.splice(versions.indexOf(versionOf(c)), 1);
    return c.body(null, 204);
  });
