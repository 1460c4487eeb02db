import { expect, it } from 'vitest';
import { defaultRole, defaultVendorLoginRole, vendorLoginRoles } from './role-api';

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
