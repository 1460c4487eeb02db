import { Hono } from 'hono';
import type { ApiMember } from '../../src/team/member-list.ts';
import type { TeamRole } from '../../src/team/role-api.ts';
import type { Role } from '../data/people.ts';
import { demand } from '../data/rights.ts';
import { type Env, refuse } from '../routing/answers.ts';
import { forgetVerification, verificationOf } from '../sign-in/verification.ts';

export const ROLE_IDS: Record<Role, number> = { Administrator: 1, Finance: 2, Business: 3, Vendor: 4 };
const ROLES = (
  [
    ['Administrator', 'Everything, including people and settings.'],
    ['Finance', 'Invoices, bills and payments.'],
    ['Business', 'Clients, projects and documents.'],
    ['Vendor', 'Their own bills and expenses.'],
  ] as const
).map(([name, description]) => ({ id: ROLE_IDS[name], name, description }) satisfies TeamRole);

export const members = new Hono<Env>()
  .get('/roles', (c) => c.json(ROLES))
  .get('/members', (c) =>
    c.json(
      [...c.var.organization.members].map(
        ([person, role]): ApiMember => ({
          ...{ id: person.id, display_name: person.name, email: person.email, role, role_id: ROLE_IDS[role] },
          ...{ status: 'active', must_change_password: !person.seenAt, last_seen_at: person.seenAt ?? null },
          mfa_enrolled: verificationOf(person).secret !== undefined,
        }),
      ),
    ),
  )
  .post('/members/:id/mfa/reset', (c) => {
    demand(c, 'manage_users_roles', 'reset members');
    const member = [...c.var.organization.members.keys()].find(({ id }) => `${id}` === c.req.param('id'));
    if (!member) return refuse(404, 'This person is not a member of the organization.');
    forgetVerification(member);
    return c.body(null, 204);
  });
