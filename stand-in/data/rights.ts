import type { Context } from 'hono';
import type { PermissionKey } from '../../src/state/roles.ts';
import type { TeamRole } from '../../src/team/role-api.ts';
import { type Env, invalid, refuse } from '../routing/answers.ts';
import { kept } from './kept.ts';
import type { Organization, Person, Role } from './people.ts';

const STAFF: Role[] = ['Administrator', 'Finance', 'Business'];
const FINANCE: Role[] = ['Administrator', 'Finance'];
const BUSINESS: Role[] = ['Administrator', 'Business'];

/** The built-in roles that hold each right until an organization changes its matrix. */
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
  view_own_bills: [...BUSINESS, 'Vendor'],
  submit_bills_for_others: FINANCE,
  view_payments: FINANCE,
  view_quotes: STAFF,
  manage_quotes: BUSINESS,
  view_employees: STAFF,
  manage_employees: ['Administrator'],
  moderate_chat: ['Administrator'],
  chat_with_outsiders: ['Administrator'],
} satisfies Record<PermissionKey, Role[]>;

export type Right = keyof typeof RIGHTS;
export const isRight = (key: unknown): key is Right => typeof key === 'string' && Object.hasOwn(RIGHTS, key);

export type KeptRole = TeamRole & { is_builtin: boolean; rights: Right[] };

const DESCRIPTIONS: [Role, string][] = [
  ['Administrator', 'Everything, including people and settings.'],
  ['Finance', 'Invoices, bills and payments.'],
  ['Business', 'Clients, projects and documents.'],
  ['Vendor', 'Their own bills and expenses.'],
];

/** An organization's roles, the built-in ones first. */
export const rolesOf = kept((_: Organization): KeptRole[] =>
  DESCRIPTIONS.map(([name, description], index) => ({
    id: index + 1,
    name,
    description,
    is_builtin: true,
    rights: Object.keys(RIGHTS)
      .filter(isRight)
      .filter((right) => (RIGHTS[right] as Role[]).includes(name)),
  })),
);

export const roleOf = (organization: Organization, person: Person) =>
  rolesOf(organization).find(({ name }) => name === organization.members.get(person));

/** The role with the id that a request names. Ends the request if there is none. */
export const askedRole = (organization: Organization, roleId: unknown) =>
  rolesOf(organization).find(({ id }) => id === roleId) ?? invalid('role_id', 'This role does not exist');

export const permissionsOf = (organization: Organization, person: Person) => roleOf(organization, person)?.rights ?? [];

export const may = (c: Context<Env>, right: Right) => permissionsOf(c.var.organization, c.var.person).includes(right);

/** An administrator can always change roles, so that no matrix locks everybody out. */
export function demandRoleChanges(c: Context<Env>) {
  if (c.var.organization.members.get(c.var.person) !== 'Administrator') demand(c, 'manage_users_roles', 'change roles');
}

/** Answers 403 unless the person's role has one of the rights. `what` names the action, such as "approve bills". */
export function demand(c: Context<Env>, rights: Right | Right[], what: string) {
  if (![rights].flat().some((right) => may(c, right))) refuse(403, `Your role does not allow you to ${what}.`);
}
