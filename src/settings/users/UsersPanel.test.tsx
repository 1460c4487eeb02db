import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import type { MeRecord } from '../../auth/me';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import type { TeamMember } from '../../state/data';
import { UsersPanel } from './UsersPanel';

afterEach(() => vi.unstubAllGlobals());

const member = (id: string, status: TeamMember['status'], mfaEnrolled = false): TeamMember => ({
  id,
  name: `P${id}`,
  email: `${id}@x.co`,
  role: 'Finance',
  department: '',
  lastActive: '',
  status,
  mfaEnrolled,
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

it.each([
  [200, '1 project and 2 open invoices are theirs.'],
  [403, 'What is theirs could not be read: Not for you.'],
])('tells before a member is removed what is theirs, with a status of %i', async (status, text) => {
  const answers: Record<string, object[]> = {
    '/works': [
      { id: 1, owner_user_id: 2 },
      { id: 2, owner_user_id: 3 },
    ],
    '/invoices': [
      ...['draft', 'sent', 'paid', 'voided'].map((state, id) => ({ id, status: state, created_by_user_id: 2 })),
      { id: 9, status: 'sent', created_by_user_id: 3 },
    ],
  };
  vi.stubGlobal('fetch', async (path: string) =>
    Response.json(status === 200 ? (answers[path] ?? []) : { detail: 'Not for you.' }, { status }),
  );
  const me = { user: { id: 1, role: 'Administrator', permissions: [] }, organizations: [] } as unknown as MeRecord;
  render(
    <>
      <ConfirmHost />
      <UsersPanel {...inputs} showDeleteAccount={false} live={{ me, getToken: async () => '' }} />
    </>,
  );
  await userEvent.click(screen.getAllByRole('button', { name: 'Remove' })[0] as HTMLElement);
  const question = await screen.findByRole('alertdialog');
  expect(question.textContent).toContain(text);
  inputs.onRefreshMembers.mockClear();
  await userEvent.click(within(question).getByRole('button', { name: 'Remove' }));
  // Also after a refusal, because a colleague may have removed them.
  await waitFor(() => expect(inputs.onRefreshMembers).toHaveBeenCalled());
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
