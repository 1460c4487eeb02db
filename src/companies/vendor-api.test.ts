/*
 * Checks the wording of a vendor's team status and the request body of an invitation.
 */
import { expect, it, vi } from 'vitest';
import { apiPost } from '../lib/requests/api';
import { inviteVendorToTeam, vendorTeamLabel } from './vendor-api';

// The requests are mocked, so nothing reaches a server and `apiPost` records its arguments.
vi.mock('../lib/requests/api');

it.each([
  [{}, 'Not on Plovrin'],
  [{ on_platform: true }, 'On Plovrin, not on this team'],
  [{ on_platform: true, on_team: true }, 'Invited'],
  [{ on_team: true, role: 'Vendor' }, 'Invited · Vendor'],
  [{ on_team: true, signed_in: true }, 'On the team'],
  [{ on_team: true, signed_in: true, role: 'Vendor' }, 'On the team · Vendor'],
  [{ on_team: true, signed_in: true, email: '' }, 'No email yet'],
])('a vendor with %j reads "%s"', (presence, label) => {
  // Each case overrides this vendor, who has an address but no account. The last case shows that
  // an empty address outranks the team flags.
  const nobody = { email: 'ira@y.co', on_team: false, signed_in: false, on_platform: false };
  expect(vendorTeamLabel({ ...nobody, ...presence })).toBe(label);
});

// NaN stands for no role, so the body stays empty.
it.each([
  [undefined, {}],
  [{ roleId: Number.NaN }, {}],
  [{ roleId: 4 }, { role_id: 4 }],
])('an invitation with %j sends %j', async (options, body) => {
  const getToken = async () => '';
  await inviteVendorToTeam(9, getToken, options);
  expect(apiPost).toHaveBeenLastCalledWith('/companies/9/vendor-invite', body, getToken);
});
