import { expect, it } from 'vitest';
import type { TeamMember } from '../state/data';
import { defaultRole, defaultVendorLoginRole, hasRole, vendorLoginRoles } from './role-api';

const rolesOf = (...names: string[]) => names.map((name, id) => ({ id, name, description: '' }));

it.each([
  [['Vendor', 'Finance', 'Business'], 'Business', 'Vendor'],
  [['Vendor', 'Finance'], 'Finance', 'Vendor'],
  [['Vendor'], undefined, 'Vendor'],
  [['Finance', 'Business'], 'Business', 'Finance'],
])('of the roles %j, proposes %s for a teammate and %s for a vendor', (names, teammate, vendor) => {
  expect(defaultRole(rolesOf(...names))?.name).toBe(teammate);
  expect(defaultVendorLoginRole(rolesOf(...names))?.name).toBe(vendor);
});

it("offers a teammate's role for a vendor only to somebody who may assign it", () => {
  const roles = rolesOf('Administrator', 'Vendor');
  const [administrator, vendor] = roles;
  expect(vendorLoginRoles(roles)).toEqual([vendor]);
  expect(vendorLoginRoles(roles, { canAssignTeammateRoles: true })).toEqual([vendor, administrator]);
});

it.each([
  [{ roleId: 2, role: 'Finance' }, { id: 2, name: 'Finance' }, true],
  [{ roleId: 3, role: 'Finance' }, { id: 2, name: 'Finance' }, false],
  [{ role: 'Finance' }, { id: 2, name: 'Accountant' }, true],
  [{ role: 'Sign-off' }, { id: 2, name: 'Finance' }, false],
])('a member with %j has the role %j: %s', (member, role, expected) => {
  expect(hasRole(member as TeamMember, role)).toBe(expected);
});
