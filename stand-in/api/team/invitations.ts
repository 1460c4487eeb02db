/*
 * Invites people to an organization and lets them choose a first password. An invitation finds or
 * creates the person, adds them as a member and calls mail, which stores a setup link when a
 * password is still needed. The page at /invite/ finds that link by its token, sets the password
 * and deletes the link. The map of setup links is shared by both halves: an entry there also means
 * that the person has not yet chosen a password.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import type { InvitationOutcome } from '../../../src/team/member-api.ts';
import { addToAuditLog, audit } from '../../data/audit.ts';
import { kept } from '../../data/kept.ts';
import type { Directory, Organization, Person } from '../../data/people.ts';
import { askedRole, demand } from '../../data/rights.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { aboutMember, findMember, showMember } from './members.ts';

/**
 * Seven days in milliseconds, 604,800,000, to be added to Date.now().
 */
const VALID_FOR = 7 * 86_400_000;
const SHORTEST_PASSWORD = 8;

type SetupLink = { token: string; person: Person; organization: Organization; expires: number };
/** Each person has one link at most, so a new link ends the one before. */
const setupLinksOf = kept((_: Directory) => new Map<Person, SetupLink>());

/** Mails a member the link to choose a password, or to sign in if they have one. */
export function mail(c: Call, person: Person, needsPassword: boolean): Omit<InvitationOutcome, 'account_created'> {
  const { people, organization, messages } = c.var;
  const token = crypto.randomUUID();
  if (needsPassword) setupLinksOf(people).set(person, { token, person, organization, expires: Date.now() + VALID_FOR });
  const link = new URL(needsPassword ? `/invite/${token}` : '/login/', c.req.url).href;
  // Mail cannot reach the reserved .invalid domain, so the setup link goes back to the inviter to
  // pass on. When a mail is sent, setup_link is null and the inviter does not see the link.
  const email_sent = !person.email.endsWith('.invalid');
  if (email_sent) messages.send(person.email, `Join ${organization.name}`, link);
  return {
    member: showMember(organization, person),
    email_sent,
    setup_link: needsPassword && !email_sent ? link : null,
  };
}

export const invitations = new Hono<Env>()
  .post('/invitations', async (c) => {
    demand(c, 'manage_users_roles', 'invite teammates');
    const { people, organization, signIn } = c.var;
    const body = await read(c, { email: 'string', role_id: 'number' }, { display_name: 'string' });
    const email = body.email.toLowerCase();
    if (!/^\S+@\S+$/.test(email)) invalid('email', 'value is not a valid email address');
    // The role is looked up before people.add, so a refusal there leaves no new person behind.
    const role = askedRole(organization, body.role_id);
    // This must be asked before people.add, after which the address would be known.
    const account_created = !people.knows(email);
    const person = account_created
      ? people.add(email, body.display_name || email.replace(/@.*/, ''), true)
      : people.find(email);
    if (organization.members.has(person)) refuse(409, `${email} is already a member of this organization.`);
    // The account has no password yet. Without an account, the demo password would open this address.
    if (account_created) signIn.add({ email, name: person.name });
    person.invited = true;
    audit(c, { action: 'Member invited', ...aboutMember(person), after: role.name });
    organization.members.set(person, role.name);
    // Someone with a pending link has no password yet, even if invited by another organization.
    // They get a new setup link, not the login page. An expired link counts too, since entries
    // leave the map only when a password is chosen.
    const needsPassword = account_created || setupLinksOf(people).has(person);
    return c.json({ ...mail(c, person, needsPassword), account_created }, 201);
  })
  .post('/members/:id/resend-invitation', (c) => {
    demand(c, 'manage_users_roles', 'invite teammates');
    const member = findMember(c);
    if (member.seenAt) refuse(409, 'This person has already signed in.');
    audit(c, { action: 'Invitation resent', ...aboutMember(member) });
    // Passing true makes a new link with a full seven days.
    return c.json({ ...mail(c, member, true), account_created: false });
  });

/**
 * Membership is checked when the link is opened, so removing someone from the organization also
 * ends their link.
 */
const openLink = (c: Call) =>
  [...setupLinksOf(c.var.people).values()].find(
    ({ token, person, organization, expires }) =>
      token === c.req.param('token') && expires > Date.now() && organization.members.has(person),
  );
const GONE = 'This link has been used or has expired. Ask for a new invitation.';

/**
 * The html tag escapes the names put into it. The form has no action, so it posts back to the
 * address that holds the token.
 */
const form = ({
  person,
  organization,
}: SetupLink) => html`<!doctype html><html lang="en"><title>Choose your password</title>
<meta name="viewport" content="width=device-width, initial-scale=1">
<style>main { font: 16px/1.5 system-ui; max-width: 22rem; margin: 15vh auto; padding: 1rem }
input, button { display: block; box-sizing: border-box; width: 100%; margin: .25rem 0 1rem; padding: .5rem; font: inherit }</style>
<main><h1>Join ${organization.name}</h1><p>Choose a password, then sign in as ${person.email}.</p>
<form method="post"><label>Password <input type="password" name="password" autocomplete="new-password"
minlength="${SHORTEST_PASSWORD}" required autofocus></label><button>Choose password</button></form></main></html>`;

/** The page on which an invited person chooses a password. The client has none: whoever runs the API serves it. */
export const invitationPage = new Hono<Env>()
  .get('/invite/:token', (c) => {
    const link = openLink(c);
    return link ? c.html(form(link)) : c.text(GONE, 410);
  })
  .post('/invite/:token', async (c) => {
    // The body is awaited first, so nothing waits between finding the link and deleting it, and a
    // second post gets the 410.
    const { password } = await c.req.parseBody();
    const link = openLink(c);
    if (!link) return c.text(GONE, 410);
    // The browser's minlength can be bypassed, so the length is checked again. The link stays
    // valid for another try.
    if (typeof password !== 'string' || password.length < SHORTEST_PASSWORD) return c.html(form(link), 422);
    const { signIn, people } = c.var;
    const { email, name } = link.person;
    signIn.setPassword(signIn.accounts.get(email) ?? signIn.add({ email, name }), password);
    setupLinksOf(people).delete(link.person);
    // The organization and person come from the link, as the visitor has not signed in yet.
    addToAuditLog(link.organization, link.person, { action: 'Invitation accepted', ...aboutMember(link.person) });
    // Status 303 makes the browser fetch the login page with GET after this POST.
    return c.redirect('/login/', 303);
  });
