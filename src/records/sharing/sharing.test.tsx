import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import type { AccessGrant, AccessPatch, SharePerson, Visibility } from '../../state/sharing';
import { rebasedAccess } from './access-api';
import { ManageAccessButton } from './ManageAccessButton';
import { ShareAccessEditor } from './ShareAccessEditor';

const people: SharePerson[] = [
  { id: '1', name: 'Ana Lee', role: 'Administrator' },
  { id: '2', name: 'Ben Ode', role: 'Finance' },
  { id: '3', name: 'Cleo Fox', role: 'Business' },
];

function Editor({
  owners,
  ...rest
}: {
  owners?: string[];
  canChangeOwner?: boolean;
  onGrants?: (to: unknown) => void;
}) {
  const [visibility, setVisibility] = useState<Visibility>('public');
  const [ownerIds, setOwnerIds] = useState(owners);
  const [grants, setGrants] = useState<AccessGrant[]>([]);
  const onGrants = (next: AccessGrant[]) => {
    rest.onGrants?.(next);
    setGrants(next);
  };
  return (
    <ShareAccessEditor
      noun="invoice"
      people={people}
      lockedIds={['1']}
      canChangeOwner={rest.canChangeOwner}
      onVisibility={setVisibility}
      onOwners={setOwnerIds}
      visibility={visibility}
      grants={grants}
      onGrants={onGrants}
      ownerIds={ownerIds}
    />
  );
}

const texts = (role: string) => screen.queryAllByRole(role).map(({ textContent }) => textContent);

test('owners are added and removed, but never the last', async () => {
  const user = userEvent.setup();
  render(<Editor owners={['1', '9']} canChangeOwner />);
  expect(screen.getByRole('group', { name: 'Owners' }).textContent).toContain('Someone');
  await user.click(screen.getByRole('button', { name: 'Remove Someone as owner' }));
  expect(screen.getByRole('group', { name: 'Owner' })).toBeTruthy();
  expect(screen.queryByRole('button', { name: /^Remove/ })).toBeNull();

  await user.click(screen.getByRole('button', { name: 'Add an owner' }));
  expect(texts('option')).toEqual(['Ben Ode', 'Cleo Fox']);
  await user.click(screen.getByRole('option', { name: 'Cleo Fox' }));
  expect(screen.getByRole('button', { name: 'Remove Cleo Fox as owner' })).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Add an owner' }).textContent).toBe('Add an owner…');
});

test('owners cannot be changed by everybody', () => {
  render(<Editor owners={['1', '2']} />);
  expect(screen.getByText(/Only an owner or an Administrator can change the owners\.$/)).toBeTruthy();
  expect(texts('button')).toEqual(['Public', 'Private']);
});

test('a private record is opened by the people who are ticked', async () => {
  const user = userEvent.setup();
  const onGrants = vi.fn();
  render(<Editor onGrants={onGrants} />);
  expect(screen.getByText(/^Anyone in your organization can open this invoice\./)).toBeTruthy();
  expect(screen.queryByRole('checkbox')).toBeNull();
  await user.click(screen.getByRole('button', { name: 'Private', pressed: false }));
  expect(screen.getByRole<HTMLInputElement>('checkbox', { name: /Ana Lee.*You/, checked: true }).disabled).toBe(true);

  await user.click(screen.getByRole('checkbox', { name: /Ben Ode/ }));
  await user.click(screen.getByRole('checkbox', { name: /Cleo Fox/ }));
  await user.click(screen.getByRole('checkbox', { name: /Ben Ode/, checked: true }));
  expect(onGrants).toHaveBeenLastCalledWith([{ userId: '3', name: 'Cleo Fox', role: 'Business' }]);
});

const session = { me: { user: { id: 1 } } } as AuthContextValue;
const ana: WorkspaceUser = { firstName: 'Ana', lastName: 'Lee', email: '', role: 'Business' };
const teamMembers = people as unknown as TeamMember[];
const manage = (props: Partial<Parameters<typeof ManageAccessButton>[0]>, permissions: string[] = []) =>
  render(
    <AuthContext value={{ me: { user: { id: 1, permissions } } } as AuthContextValue}>
      <ManageAccessButton
        noun="invoice"
        visibility="private"
        user={ana}
        teamMembers={teamMembers}
        onSave={vi.fn()}
        {...props}
      />
    </AuthContext>,
  );
const access = [
  { userId: '1', name: 'Ana Lee', role: 'Owner', owner: true },
  { userId: '3', name: 'Cleo Fox', role: 'Access' },
];

test.each([
  ['private, nobody chosen', {}, { visibility: 'private', access: [{ userId: '1', name: 'Ana Lee', role: 'Access' }] }],
  ['private, owned by the viewer', { ownerUserId: '1' }, { visibility: 'private', access: [] }],
  ['private, shared', { ownerUserId: '2', access }, { visibility: 'private', access: [access[1]] }],
  [
    'open to the viewer, whom the list does not name',
    { ownerUserId: '2', access: access.slice(1) },
    { visibility: 'private', access: [{ userId: '1', name: 'Ana Lee', role: 'Access' }, access[1]] },
  ],
  ['public', { visibility: undefined, access }, { visibility: 'public' }],
] as const)('saved without a change, a record stays %s', async (_, record, patch) => {
  const onSave = vi.fn();
  manage({ ...record, access: 'access' in record ? [...record.access] : undefined, onSave });
  await userEvent.click(screen.getByRole('button', { name: 'Manage access' }));
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  expect(onSave).toHaveBeenCalledExactlyOnceWith({ ...patch, seen: expect.anything() });
  expect(screen.queryByRole('dialog')).toBeNull();
});

test.each([
  ['an owner', '1', [], true],
  ['an administrator', '2', ['manage_users_roles'], true],
  ['a colleague', '2', [], false],
])('whether %s may change the owners', async (_, ownerUserId, permissions, isOffered) => {
  manage({ ownerUserId }, permissions);
  await userEvent.click(screen.getByRole('button', { name: 'Manage access' }));
  expect(screen.queryByRole('button', { name: 'Add an owner' }) !== null).toBe(isOffered);
});

test('who may manage users takes over what belonged to somebody who has left', async () => {
  const onSave = vi.fn();
  const gone = { userId: '9', name: 'Dan', role: 'Access' };
  manage({ ownerUserId: '8', access: [gone, ...access.slice(1)], onSave }, ['manage_users_roles']);
  await userEvent.click(screen.getByRole('button', { name: 'Manage access' }));
  await userEvent.click(screen.getByRole('button', { name: 'Add an owner' }));
  await userEvent.click(screen.getByRole('option', { name: 'Ana Lee' }));
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  expect(onSave.mock.lastCall?.[0]).toMatchObject({ ownerUserIds: ['1'], access: [{ userId: '3' }] });
  expect(rebasedAccess(onSave.mock.lastCall?.[0], { ownerUserId: '8', visibility: 'private', access: [gone] })).toEqual(
    {
      visibility: 'private',
      ownerUserIds: ['1'],
      access: [],
    },
  );
});

test('what a colleague changes behind the open dialog is no change of this person', async () => {
  const onSave = vi.fn();
  const record = (visibility: Visibility) => (
    <AuthContext value={session}>
      <ManageAccessButton noun="project" visibility={visibility} user={ana} teamMembers={teamMembers} onSave={onSave} />
    </AuthContext>
  );
  const { rerender } = render(record('public'));
  await userEvent.click(screen.getByRole('button', { name: 'Manage access' }));
  rerender(record('private'));
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  const seen = { visibility: 'public', access: [] };
  expect(onSave).toHaveBeenCalledExactlyOnceWith({ visibility: 'public', seen });
});

function PublicProject({ answer }: { answer: Promise<void> }) {
  const [visibility, setVisibility] = useState<Visibility>('public');
  const onSave = (patch: AccessPatch) => answer.then(() => setVisibility(patch.visibility));
  return (
    <ManageAccessButton noun="project" visibility={visibility} user={ana} teamMembers={teamMembers} onSave={onSave} />
  );
}

test('is opened again only once its save shows, or it would undo that save', async () => {
  const user = userEvent.setup();
  const { promise, resolve } = deferred();
  render(
    <AuthContext value={session}>
      <PublicProject answer={promise} />
    </AuthContext>,
  );
  const opener = screen.getByRole<HTMLButtonElement>('button', { name: 'Manage access' });
  await user.click(opener);
  await user.click(screen.getByRole('button', { name: 'Private' }));
  await user.click(screen.getByRole('button', { name: 'Save' }));
  await user.click(opener);
  expect(screen.queryByRole('dialog')).toBeNull();
  resolve();
  await waitFor(() => expect(opener.disabled).toBe(false));
  await user.click(opener);
  expect(screen.getByRole('button', { name: 'Private', pressed: true })).toBeTruthy();
});

test('who stops owning a record keeps access, and a refused change shows the old state again', async () => {
  const user = userEvent.setup();
  const onSave = vi.fn(() => Promise.reject(new Error('Refused')));
  manage({ ownerUserId: '2', access, onSave });
  await user.click(screen.getByRole('button', { name: 'Manage access' }));
  await user.click(screen.getByRole('button', { name: 'Remove Ben Ode as owner' }));
  expect(screen.getByRole('checkbox', { name: /Ben Ode/, checked: true })).toBeTruthy();
  await user.click(screen.getByRole('checkbox', { name: /Cleo Fox/, checked: true }));
  await user.click(screen.getByRole('button', { name: 'Save' }));
  expect(onSave).toHaveBeenCalledExactlyOnceWith({
    visibility: 'private',
    access: [{ userId: '2', name: 'Ben Ode', role: 'Access' }],
    ownerUserIds: ['1'],
    seen: { visibility: 'private', access, ownerUserId: '2' },
  });

  await user.click(screen.getByRole('button', { name: 'Manage access' }));
  expect(screen.getByRole('group', { name: 'Owners' }).textContent).toContain('Ben Ode');
  expect(screen.getByRole('checkbox', { name: /Cleo Fox/, checked: true })).toBeTruthy();
});
