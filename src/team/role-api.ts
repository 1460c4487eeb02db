import { apiGet, type TokenGetter } from '../lib/requests/api';
import type { TeamMember } from '../state/data';
import { roleName } from '../state/roles';

/** A role that a member can be given. The role named "Vendor" is for vendors' logins; all others are for teammates. */
export type TeamRole = { id: number; name: string; description: string | null };

export const listRoles = (getToken: TokenGetter) => apiGet<TeamRole[]>('/roles', getToken);

export const isVendorRole = ({ name }: TeamRole) => name === 'Vendor';
export const teammateRoles = (roles: TeamRole[]) => roles.filter((role) => !isVendorRole(role));

/** Whether a member has this role. The server may tell the role's name alone. */
export const hasRole = (member: TeamMember, role: Pick<TeamRole, 'id' | 'name'>) =>
  member.roleId ? member.roleId === role.id : member.role === roleName(role.name);

/** The roles that a vendor may be invited with, the vendor's own first. */
export const vendorLoginRoles = (roles: TeamRole[], { canAssignTeammateRoles = false } = {}) => [
  ...roles.filter(isVendorRole),
  ...(canAssignTeammateRoles ? teammateRoles(roles) : []),
];

export const defaultVendorLoginRole = (roles: TeamRole[]): TeamRole | undefined => roles.find(isVendorRole) ?? roles[0];

/** The role that a new teammate is offered first. */
export const defaultRole = (roles: TeamRole[]): TeamRole | undefined =>
  roles.find(({ name }) => name === 'Business') ?? teammateRoles(roles)[0];
