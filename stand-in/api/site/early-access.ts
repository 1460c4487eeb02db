/*
 * Takes the public early-access form, checks the address and the robot token, stores the request
 * in a list kept per directory and mails a receipt. Both checks come before the list is touched,
 * so a refused form leaves no entry and sends no mail.
 */
import { Hono } from 'hono';
import { kept } from '../../data/kept.ts';
import type { Directory } from '../../data/people.ts';
import { type Env, invalid, refuse } from '../../routing/answers.ts';

type Signup = {
  id: number;
  email: string;
  name: string | null;
  company: string | null;
  source: string | null;
  is_decision_maker: boolean | null;
  interested_features: string[];
  notes: string | null;
  photo: File | null;
  created_at: string;
};

const FIRST_SIGNUP: Signup = {
  id: 1,
  email: 'omar@eskdale.example',
  name: 'Omar Said',
  company: 'Eskdale Advisory',
  source: 'direct',
  is_decision_maker: true,
  interested_features: ['contracts', 'invoices'],
  notes: 'We are five, and we bill by milestone.',
  photo: null,
  created_at: '2026-09-16T13:55:00Z',
};

/** The requests for early access, newest first. */
export const earlyAccessOf = kept((_: Directory) => ({ lastId: 1, signups: [FIRST_SIGNUP] }));

export const earlyAccess = new Hono<Env>().post('/early-access', async (c) => {
  const form = await c.req.parseBody();
  // A missing field or an uploaded file under this name gives null, so the text columns never hold
  // a File.
  const text = (name: string) => (typeof form[name] === 'string' ? form[name] : null);
  const email = text('email') ?? '';
  if (!/^\S+@\S+$/.test(email)) invalid('email', 'value is not a valid email address');
  // The robot check of outside.js gives this token.
  if (text('recaptcha_token') !== 'human:early_access') refuse(400, 'The robot check failed.');
  const list = earlyAccessOf(c.var.people);
  // The answer has three states: an absent field stays null, 'true' becomes true, and other text
  // becomes false.
  const decides = text('is_decision_maker');
  // Adding at the front keeps the newest first. The id is raised before use, so the first new
  // entry after the sample gets 2.
  list.signups.unshift({
    id: ++list.lastId,
    email,
    name: text('name'),
    company: text('company'),
    source: text('source'),
    is_decision_maker: decides === null ? null : decides === 'true',
    interested_features: JSON.parse(text('interested_features') ?? '[]'),
    notes: text('notes'),
    photo: form.photo instanceof File ? form.photo : null,
    created_at: new Date().toISOString(),
  });
  c.var.messages.send(email, 'Early access', 'We have received your request.');
  return c.body(null, 204);
});
