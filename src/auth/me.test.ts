import { expect, it } from 'vitest';
import { meFromApi } from './me';

it('fills in what the server has left out of the record', () => {
  const empty = { email: null, display_name: null, role: null, permissions: null, organization_id: null };
  const membership = { id: 7, name: null, role: null, can_change_roles: null, can_delete_org: null };
  const me = meFromApi({ user: { id: 1, ...empty }, organizations: [membership], platform_admin: null, mfa: null });
  expect(me).toEqual({
    user: { id: 1, email: '', display_name: '', role: '', permissions: [], organization_id: null },
    organizations: [{ id: 7, name: '', role: '', can_change_roles: false, can_delete_org: false }],
    platform_admin: false,
    mfa: undefined,
  });
  expect(meFromApi({ user: { id: 1, ...empty }, organizations: null, platform_admin: null }).organizations).toEqual([]);
});

it('leaves no role to a vendor who belongs to no organization any more', () => {
  const user = { id: 1, email: 'vic@x.co', display_name: 'Vic', role: 'Vendor', permissions: ['view_own_bills'] };
  expect(meFromApi({ user: { ...user, organization_id: null }, organizations: [] }).user.permissions).toEqual([]);
  expect(meFromApi({ user: { ...user, organization_id: 7 } }).user.role).toBe('Vendor');
});
