import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import type { MeRecord } from '../../auth/me';
import type { TeamMember } from '../../state/data';
import { UsersPanel } from './UsersPanel';

afterEach(() => vi.unstubAllGlobals());

const member = (id: string, status: TeamMember['status'], mfaEnrolled = false): TeamMember => ({
  ...{ id, name: `P${id}`, email: `${id}@x.co`, role: 'Finance', department: '', lastActive: '' },
  ...{ status, mfaEnrolled },
});
const members = [member('1', 'Active', true), member('2', 'Invited'), member('3', 'Disabled', true)];
const inputs = { members, membersLoaded: true, membersError: null, onRefreshMembers: vi.fn(), onInvite: vi.fn() };
const buttons = () => screen.queryAllByRole('button').map((button) => button.textContent);

it.each([
  ['Finance', ['manage_users_roles'], ['Invite', 'Resend', 'Remove', 'Reset 2-step', 'Remove']],
  ['Administrator', ['view_bills'], []],
])('a person in %s who holds %j is offered %j, and nothing in their own row', (role, permissions, offered) => {
  vi.stubGlobal('fetch', async () => Response.json({}, { status: 500 }));
  const me = { user: { id: 1, role, permissions }, organizations: [] } as unknown as MeRecord;
  render(<UsersPanel {...inputs} showDeleteAccount={false} live={{ me, getToken: async () => '' }} />);
  expect(buttons()).toEqual(offered);
});

it('without a server, names an invited person after their address', async () => {
  render(<UsersPanel {...inputs} live={null} />);
  screen.getByText('People in this organization');
  await userEvent.click(screen.getByRole('button', { name: 'Invite' }));
  await userEvent.type(screen.getByLabelText('Email'), 'ben@x.co{Enter}');
  expect(inputs.onInvite).toHaveBeenCalledExactlyOnceWith({
    name: 'ben',
    email: 'ben@x.co',
    role: 'Business',
    department: 'Operations',
  });
  expect(screen.queryByRole('dialog')).toBeNull();
});
