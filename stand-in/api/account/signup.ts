/*
 * Holds sign-ups in a map until the mailed link is opened, then turns them into an account and a
 * person. The sign-up route stores an entry under the lower-cased address and mails a link with
 * its code, and resend mails the same code again. The confirm route finds the entry by code,
 * removes it and creates the account. After the first sign-in, the completion route founds the
 * organization.
 */
import { Hono } from 'hono';
import { kept } from '../../data/kept.ts';
import type { Directory } from '../../data/people.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';

type Signup = { email: string; password: string; name: string; code: string };
const signupsOf = kept((_: Directory) => new Map<string, Signup>());
/** Whether somebody has signed up with this address and not confirmed it yet. */
export const awaitsConfirmation = (people: Directory, email: string) => signupsOf(people).has(email);

/** The sign-up routes that need no sign-in. */
export const signup = new Hono<Env>()
  .get('/signup', (c) => c.json({ open: true }))
  .post('/signup', async (c) => {
    const { people, messages } = c.var;
    const fields = { email: 'string', password: 'string' } as const;
    const { email: typed, password, display_name: name = '' } = await read(c, fields, { display_name: 'string' });
    // The map keys are lower case, and resend lowers the address in the same way, so Ann@ and ann@
    // are one sign-up.
    const email = typed.toLowerCase();
    if (!/^\S+@\S+$/.test(email)) invalid('email', 'value is not a valid email address');
    if (password.length < 8) invalid('password', 'String should have at least 8 characters');
    if (people.knows(email)) refuse(409, 'This address already has an account. Sign in, or reset your password.');
    const code = crypto.randomUUID();
    // Signing up again before confirming replaces the entry. The newest password, name and code
    // then count, and the earlier link answers 410.
    signupsOf(people).set(email, { email, password, name, code });
    messages.send(email, 'Confirm your address', confirmationLink(c.req.url, code));
    return c.body(null, 204);
  })
  .post('/signup/resend', async (c) => {
    const { email } = await read(c, { email: 'string' });
    const waiting = signupsOf(c.var.people).get(email.toLowerCase());
    // The response is the same for any address, so that it does not reveal who is signing up.
    if (waiting) c.var.messages.send(waiting.email, 'Confirm your address', confirmationLink(c.req.url, waiting.code));
    return c.body(null, 204);
  })
  .get('/signup/confirm/:code', (c) => {
    const { people, signIn } = c.var;
    const signups = signupsOf(people);
    const waiting = [...signups.values()].find(({ code }) => code === c.req.param('code'));
    if (!waiting) return c.text('This link has been used, or the stand-in was restarted.', 410);
    const { email, password, name } = waiting;
    // Removing the entry makes the link work once.
    signups.delete(email);
    signIn.setPassword(signIn.add({ email, name }), password);
    people.add(email, name || email.replace(/@.*/, ''), false);
    return c.redirect('/login/?signup=verified');
  });

/**
 * The path starts with a slash, so it replaces the path and query of the request URL and keeps
 * just its origin.
 */
const confirmationLink = (url: string, code: string) => new URL(`/api/signup/confirm/${code}`, url).href;

/** The last sign-up step, after the first sign-in: creates the person's organization. Safe to repeat. */
export const signupCompletion = new Hono<Env>().post('/signup/complete', (c) => {
  const { person, people } = c.var;
  // Somebody whose `invited` flag is set gets no organization of their own. Setting the flag
  // afterwards is what makes a repeated call harmless.
  if (!person.invited) people.found(`${person.name}'s organization`, person);
  person.invited = true;
  return c.json({ organization_id: people.organizationsOf(person)[0]?.id ?? null });
});
