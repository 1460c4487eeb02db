import { Hono } from 'hono';
import { type Env, read } from '../routing/answers.ts';

/** Accepts usage events, with or without a sign-in. */
export const events = new Hono<Env>().post('/events', async (c) => {
  await read(c, { name: 'string', visitor_id: 'string' }, { page: 'string' });
  return c.body(null, 204);
});
