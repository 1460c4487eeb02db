import { Hono } from 'hono';
import { type Env, refuse } from '../answers.ts';
import { forgetVerification } from '../verification.ts';

export const members = new Hono<Env>().post('/members/:id/mfa/reset', (c) => {
  const { members } = c.var.organization;
  if (members.get(c.var.person) !== 'Administrator') refuse(403, 'Only an administrator can reset a member.');
  const member = [...members.keys()].find(({ id }) => `${id}` === c.req.param('id'));
  if (!member) return refuse(404, 'This person is not a member of the organization.');
  forgetVerification(member);
  return c.body(null, 204);
});
