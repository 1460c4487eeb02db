/*
 * Answers requests about an organization's members: it lists them, changes a role, removes someone
 * or resets two-step verification. Members are kept in a Map from person to role name, and the
 * handlers read and write that Map directly. A handler that changes something checks the caller's
 * rights first, then looks up the member, then makes its other checks. It writes to the Map last,
 * so a refusal leaves the membership as it was.
 */
import { Hono } from 'hono';
import type { ApiMember } from '../../../src/team/member-list.ts';
import { endSeats } from '../../chat/access.ts';
import { audit } from '../../data/audit.ts';
import { endGrants } from '../../data/business.ts';
import { replaceApprover } from '../../data/expenses.ts';
import type { Organization, Person } from '../../data/people.ts';
import { askedRole, demand, demandRoleChanges, roleOf } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { forgetVerification, verificationOf } from '../../sign-in/verification.ts';

/**
 * A person for whom roleOf finds nothing is shown with role id 0 and an empty role name instead of
 * failing.
 */
export function showMember(organization: Organization, person: Person): ApiMember {
  const { id: role_id = 0, name: role = '' } = roleOf(organization, person) ?? {};
  // A Map keeps insertion order, so the first key is the member who was added earliest. Giving an
  // existing member a new role does not move them.
  const [oldest] = organization.members.keys();
  return {
    id: person.id,
    display_name: person.name,
    email: person.email,
    role,
    // The API may leave it out.
    ...(person !== oldest && { role_id }),
    status: 'active',
    must_change_password: !person.seenAt,
    last_seen_at: person.seenAt ?? null,
    mfa_enrolled: verificationOf(person).secret !== undefined,
  };
}

/**
 * Route parameters are text, so the id is turned into text for the comparison: 12 matches "12" but
 * not "012".
 */
export const findMember = (c: Call) =>
  [...c.var.organization.members.keys()].find(({ id }) => `${id}` === c.req.param('id')) ??
  refuse(404, 'This person is not a member of the organization.');

export const aboutMember = ({ email }: Person) => ({ object_type: 'Member', object_label: email });

/**
 * Looks for an administrator other than the given person. With Ana and Ada as administrators, Ana
 * may leave; with Ana alone the answer is 409.
 */
function demandOtherAdministrator({ members }: Organization, leaving: Person) {
  const remains = [...members].some(([person, role]) => person !== leaving && role === 'Administrator');
  if (!remains) refuse(409, 'An organization needs at least one administrator.');
}

export const members = new Hono<Env>()
  .get('/members', (c) => {
    const { organization } = c.var;
    return c.json([...organization.members.keys()].map((person) => showMember(organization, person)));
  })
  .patch('/members/:id', async (c) => {
    demandRoleChanges(c);
    const { organization } = c.var;
    const member = findMember(c);
    const role = askedRole(organization, (await read(c, { role_id: 'number' })).role_id);
    if (role.name !== 'Administrator') demandOtherAdministrator(organization, member);
    // The audit entry has to come before the new role is set, because its earlier role is read
    // from the Map here.
    audit(c, {
      action: 'Role changed',
      ...aboutMember(member),
      before: organization.members.get(member),
      after: role.name,
    });
    organization.members.set(member, role.name);
    return c.json(showMember(organization, member));
  })
  .delete('/members/:id', (c) => {
    demand(c, 'manage_users_roles', 'remove members');
    const { organization } = c.var;
    const member = findMember(c);
    demandOtherAdministrator(organization, member);
    for (const chain of Object.values(businessOf(organization).chains)) {
      chain.steps = chain.steps.filter(({ approver }) => approver !== member);
      // When the first step goes, the next one takes its place and must start at zero. Steps from
      // 0 and 500 become a single step from 0. A chain left without steps has nothing to adjust.
      if (chain.steps[0]) chain.steps[0].min_amount = 0;
    }
    // Whoever removes the member takes over as approver, so reports that waited for the member
    // still have someone to decide.
    replaceApprover(businessOf(organization), member, c.var.person);
    endGrants(businessOf(organization), member);
    endSeats(c, member);
    audit(c, { action: 'Member removed', ...aboutMember(member) });
    organization.members.delete(member);
    return c.body(null, 204);
  })
  .post('/members/:id/mfa/reset', (c) => {
    demand(c, 'manage_users_roles', 'reset members');
    const member = findMember(c);
    forgetVerification(member);
    audit(c, { action: 'Two-step verification reset', ...aboutMember(member) });
    return c.body(null, 204);
  });
