/*
 * Lets operators list and remove early-access signups and look at their photos. A photo opens in
 * two steps: the console route files it under a random key and answers with a url, and
 * signupPhotos, which is not part of the console's routes, serves whatever is filed under that
 * key.
 */
import { type Context, Hono } from 'hono';
import type { EarlyAccessSignup } from '../../../src/admin/signups/signup-api.ts';
import { kept } from '../../data/kept.ts';
import type { Directory } from '../../data/people.ts';
import { type Env, refuse } from '../../routing/answers.ts';
import { earlyAccessOf } from '../site/early-access.ts';

const photosOf = kept((_: Directory) => new Map<string, File>());

const signupOf = (c: Context<Env>) =>
  earlyAccessOf(c.var.people).signups.find(({ id }) => id === Number(c.req.param('id'))) ??
  refuse(404, 'This signup does not exist any more.');

/** A new tab sends no token, so a photo is opened by an address that can't be guessed. */
export const signupPhotos = new Hono<Env>().get('/signup-photos/:key', (c) => {
  const photo = photosOf(c.var.people).get(c.req.param('key')) ?? refuse(404, 'This link has expired.');
  // The type is the uploaded file's own, so it may not be an image. The sandbox policy keeps
  // scripts in such a file from running.
  return new Response(photo, { headers: { 'content-type': photo.type, 'content-security-policy': 'sandbox' } });
});

export const signups = new Hono<Env>()
  .basePath('/early-access')
  .get('/', (c) =>
    c.json(
      earlyAccessOf(c.var.people).signups.map(
        ({ photo, ...signup }): EarlyAccessSignup => ({
          ...signup,
          has_photo: photo !== null,
          confirmation_sent_at: signup.created_at,
        }),
      ),
    ),
  )
  .get('/:id/photo', (c) => {
    const key = crypto.randomUUID();
    // The arguments are evaluated before set runs, so a missing signup or photo is refused without
    // filing the key.
    photosOf(c.var.people).set(key, signupOf(c).photo ?? refuse(404, 'This signup has no photo.'));
    return c.json({ url: new URL(`/api/signup-photos/${key}`, c.req.url).href });
  })
  .delete('/:id', (c) => {
    const all = earlyAccessOf(c.var.people).signups;
    // The lookup must succeed before the splice, as an index of -1 would remove the last signup.
    all.splice(all.indexOf(signupOf(c)), 1);
    return c.body(null, 204);
  });
