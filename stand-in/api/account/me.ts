/*
 * Serves the signed-in person's own account: a profile read, a password change and a request to
 * delete the account. The read combines the person, the current organization, the organizations
 * the directory lists for them and the verification status worked out from the proof header. Both
 * writes call demandVerified before they touch anything.
 */
import { Hono } from 'hono';
import type { ApiMe } from '../../../src/auth/me.ts';
import type { Person } from '../../data/people.ts';
import { permissionsOf } from '../../data/rights.ts';
import { type Env, invalid, read } from '../../routing/answers.ts';
import { appCode } from '../../sign-in/totp.ts';
import { demandVerified, mfaStatus, verificationOf } from '../../sign-in/verification.ts';

const PURGE_AFTER = 7 * 86_400_000;
const PROOF = 'X-MFA-Proof';

export const me = new Hono<Env>()
  .get('/me', (c) => {
    const { person, organization, people, messages } = c.var;
    const mfa = mfaStatus(person, c.req.header(PROOF));
    const { secret } = verificationOf(person);
    // Reading the profile has a side effect: while an authenticator secret is set and the request
    // is not verified, the current app code goes out as a message on each read.
    if (secret && !mfa.verified) messages.send(person.email, 'Your authenticator app shows', appCode(secret));
    const { id, email, name } = person;
    // Members are keyed by the Person object itself, so this is a lookup by identity.
    const roleIn = (members: Map<Person, string>) => members.get(person) ?? '';
    return c.json({
      user: {
        id,
        email,
        display_name: name,
        role: organization ? roleIn(organization.members) : null,
        permissions: organization ? permissionsOf(organization, person) : null,
        organization_id: organization?.id ?? null,
      },
      organizations: people.organizationsOf(person).map(({ id, name, members }) => {
        const role = roleIn(members);
        return { id, name, role, can_change_roles: role === 'Administrator', can_delete_org: role === 'Administrator' };
      }),
      platform_admin: person.states.includes('operator'),
      mfa,
    } satisfies ApiMe);
  })
  .post('/me/password', async (c) => {
    demandVerified(c.var.person, c.req.header(PROOF));
    const { new_password } = await read(c, { new_password: 'string' });
    if (new_password.length < 8) invalid('new_password', 'String should have at least 8 characters');
    c.var.signIn.setPassword(c.var.account, new_password);
    return c.body(null, 204);
  })
  .post('/me/delete-account', (c) => {
    demandVerified(c.var.person, c.req.header(PROOF));
    c.var.account.disabled = true;
    // The date is computed for the answer only: 7 × 86,400,000 ms, or seven days from now.
    return c.json({ purge_after: new Date(Date.now() + PURGE_AFTER).toISOString() });
  });
