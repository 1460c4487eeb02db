import { expect, it } from 'vitest';
import { memberFromApi } from './member-list';

const ben = {
  id: 8,
  display_name: ' ',
  email: 'ben@x.co',
  role: 'Accountant',
  role_id: 2,
  status: 'active',
  must_change_password: false,
  last_seen_at: null,
};

it.each([
  [{}, { id: '8', name: 'ben', role: 'Finance', status: 'Active', lastActive: 'Never', mfaEnrolled: false }],
  [
    { display_name: 'Ben Ito', must_change_password: true },
    { name: 'Ben Ito', status: 'Invited' },
  ],
  [{ status: 'removed', must_change_password: true }, { status: 'Disabled' }],
  [
    { display_name: null, role: null },
    { name: 'ben', role: 'Business' },
  ],
])('a member with %j is %j', (changes, member) => {
  expect(memberFromApi({ ...ben, ...changes })).toMatchObject(member);
});
