import type { Context } from 'hono';
import type { PermissionKey } from '../../src/state/roles.ts';
import { type Env, refuse } from '../routing/answers.ts';
import type { Role } from './people.ts';

const STAFF: Role[] = ['Administrator', 'Finance', 'Business'];
const FINANCE: Role[] = ['Administrator', 'Finance'];
const BUSINESS: Role[] = ['Administrator', 'Business'];

/** The roles that the API requires for each right. The client's own, longer list only hides controls. */
const RIGHTS = {
  view_companies: STAFF,
  manage_companies: BUSINESS,
  view_vendors: FINANCE,
  manage_vendors: FINANCE,
  view_works: STAFF,
  manage_works: BUSINESS,
  view_invoices: STAFF,
  manage_invoices: STAFF,
  approve_invoices: FINANCE,
  view_bills: FINANCE,
  manage_bills: [...STAFF, 'Vendor'],
  approve_bills: FINANCE,
  request_bills: FINANCE,
  manage_payments: FINANCE,
  view_purchase_orders: STAFF,
  manage_purchase_orders: BUSINESS,
  view_purchase_requests: STAFF,
  manage_purchase_requests: BUSINESS,
  manage_users_roles: ['Administrator'],
  manage_settings: ['Administrator'],
  use_chat: STAFF,
  view_sensitive_documents: ['Administrator'],
} satisfies Partial<Record<PermissionKey, Role[]>>;

export type Right = keyof typeof RIGHTS;

/** The permissions that no route of the stand-in checks. */
const UNCHECKED: PermissionKey[] = [
  'view_own_bills',
  'submit_bills_for_others',
  'view_payments',
  'view_quotes',
  'manage_quotes',
  'view_employees',
  'manage_employees',
  'moderate_chat',
  'chat_with_outsiders',
];

/** A role's explicit permissions. Only administrators have any, since no default opens sensitive documents. */
export const permissionsOf = (role?: Role) =>
  role === 'Administrator' ? [...new Set([...Object.keys(RIGHTS), ...UNCHECKED])] : [];

export function may(c: Context<Env>, right: Right) {
  const role = c.var.organization.members.get(c.var.person);
  return role !== undefined && (RIGHTS[right] as Role[]).includes(role);
}

/** Answers 403 if the person's role lacks the right. `what` names the action, such as "approve bills". */
export function demand(c: Context<Env>, right: Right, what: string) {
  if (!may(c, right)) refuse(403, `Your role does not allow you to ${what}.`);
}
