/*
 * Lists roles and lets permitted people save the whole permission matrix in one request. The list
 * that is sent is the complete new state: an entry with a role_id updates that role, one without
 * creates a role, and a stored role that is not mentioned is removed. Saving builds the new roles
 * beside the stored ones, makes its checks, writes the audit entries from the differences and only
 * then replaces the stored list.
 */
import { Hono } from 'hono';
import type { ApiPermissionMatrix } from '../../../src/team/permission-matrix.ts';
import { audit } from '../../data/audit.ts';
import type { Organization } from '../../data/people.ts';
import { askedRole, demandRoleChanges, isRight, type KeptRole, type Right, rolesOf } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, invalid, isObject, refuse } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';
import type { Call } from '../../routing/records.ts';

/** The client's matrix has no rows for these rights, so saving it leaves them as they are. */
const isOutsideMatrix = (right: Right) =>
  right === 'view_payments' || /_(vendors|quotes|employees|purchase_orders|purchase_requests)$/.test(right);

const matrixOf = (organization: Organization): ApiPermissionMatrix => ({
  roles: rolesOf(organization).map(({ id, name, is_builtin }) => ({ id, name, is_builtin })),
  grants: Object.fromEntries(rolesOf(organization).map(({ id, rights }) => [id, rights])),
});

/**
 * A new role starts without rights, so readRole gives it just those that were sent. The name is
 * trimmed, and one of spaces alone is refused.
 */
function newRole(organization: Organization, name: unknown): KeptRole {
  if (typeof name !== 'string' || !name.trim()) return invalid('name', 'Value error, a role needs a name');
  return { id: businessOf(organization).nextId(), name: name.trim(), description: '', is_builtin: false, rights: [] };
}

function readRole(organization: Organization, sent: unknown): KeptRole {
  if (!isObject(sent) || !Array.isArray(sent.permissions)) return invalid('permissions', 'Field required');
  const role = sent.role_id === undefined ? newRole(organization, sent.name) : askedRole(organization, sent.role_id);
  // Rights outside the matrix come from the stored role, and sent values that are not rights are
  // dropped. A client may send back all the grants it read, so the Set below removes the resulting
  // duplicates.
  const rights = [...role.rights.filter(isOutsideMatrix), ...sent.permissions.filter(isRight)];
  return { ...role, rights: [...new Set(rights)] };
}

/**
 * Records just the differences. Going from rights A and B to B and C gives A as before and C as
 * after. Both are empty for an unchanged role, which gets no entry, while a new role is always
 * logged.
 */
function auditRole(c: Call, role: KeptRole, earlier?: KeptRole) {
  const onlyIn = (one?: KeptRole, other?: KeptRole) =>
    one?.rights.filter((right) => !other?.rights.includes(right)).join(', ');
  const before = onlyIn(earlier, role);
  const after = onlyIn(role, earlier);
  const action = earlier ? 'Permissions changed' : 'Role created';
  if (!earlier || before || after) audit(c, { action, object_type: 'Role', object_label: role.name, before, after });
}

export const roles = new Hono<Env>()
  .get('/roles', (c) =>
    c.json(rolesOf(c.var.organization).map(({ id, name, description }) => ({ id, name, description }))),
  )
  .get('/roles/permission-matrix', (c) => c.json(matrixOf(c.var.organization)))
  .put('/roles/permission-matrix', async (c) => {
    demandRoleChanges(c);
    const { organization } = c.var;
    const stored = rolesOf(organization);
    const { roles: sent = [] } = await readChanges<{ roles: unknown[] }>(c, { roles: 'list' });
    const next = sent.map((role) => readRole(organization, role));
    // Members refer to their role by name, so two roles with one name could not be told apart.
    if (new Set(next.map(({ name }) => name)).size < next.length) refuse(409, 'Two roles can’t have the same name.');
    const removed = stored.filter((role) => next.every(({ id }) => id !== role.id));
    for (const { name, is_builtin } of removed) {
      if (is_builtin) refuse(409, `${name} is a built-in role and can’t be removed.`);
      if ([...organization.members.values()].includes(name)) {
        refuse(409, `People still have the role ${name}. Give them another role first.`);
      }
    }
    // Logging starts after the last refusal, so a rejected save leaves no entries.
    for (const { name } of removed) audit(c, { action: 'Role removed', object_type: 'Role', object_label: name });
    for (const role of next)
      auditRole(
        c,
        role,
        stored.find(({ id }) => id === role.id),
      );
    // Replaces the contents of the array instead of the array itself, so matrixOf reads the new
    // roles through rolesOf.
    stored.splice(0, stored.length, ...next);
    return c.json(matrixOf(organization));
  });
