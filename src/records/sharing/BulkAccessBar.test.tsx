/*
 * Renders the bar for bulk changes with mocks in place of the saving callbacks, and checks what it
 * sends, what it reports and which rows it leaves selected. `show` supplies the props and returns
 * the mocks, with a `select` that rerenders the same bar for other ids. The access dialog is
 * loaded lazily, so the tests wait for it with `findByRole` before they use it.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import type { TeamMember } from '../../state/data';
import { BulkAccessBar } from './BulkAccessBar';

const member = (id: string, name: string): TeamMember => ({
  id,
  name,
  email: '',
  role: 'Business',
  department: '',
  status: 'Active',
  lastActive: '',
});
const members = [member('3', 'Ana Ruiz'), member('8', 'Ben Ito')];
const ana = { firstName: 'Ana', lastName: 'Ruiz', email: '', role: 'Business' };

/**
 * `inputs` is spread last, so it can replace the default props. A test that passes its own
 * `selectedIds` can't change them through `select` afterwards.
 */
function show(inputs: Partial<Parameters<typeof BulkAccessBar>[0]>) {
  const onSelect = vi.fn();
  const onResult = vi.fn();
  const bar = (selectedIds: string[]) => (
    <AuthContext value={{ me: null } as AuthContextValue}>
      <BulkAccessBar
        noun="bill"
        user={ana}
        teamMembers={members}
        selectedIds={selectedIds}
        onSelect={onSelect}
        onResult={onResult}
        {...inputs}
      />
    </AuthContext>
  );
  const { rerender } = render(bar(['a', 'b']));
  return { user: userEvent.setup(), onSelect, onResult, select: (...ids: string[]) => rerender(bar(ids)) };
}
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });

test('a second press before the first answer sends nothing', async () => {
  // Collects the `resolve` function of each save, so the test decides when a row is answered.
  const answers: (() => void)[] = [];
  const onSetActive = vi.fn(() => new Promise<void>((resolve) => answers.push(resolve)));
  const { user, onSelect, onResult } = show({ onSetActive });
  await user.dblClick(button('Set active'));
  expect(button('Saving…').disabled).toBe(true);
  // Rows are saved one after another: "b" isn't sent until "a" has been answered, and the second
  // click has added no call.
  expect(onSetActive.mock.calls).toEqual([['a', true]]);

  answers[0]?.();
  await vi.waitFor(() => expect(onSetActive).toHaveBeenCalledTimes(2));
  expect(onResult).not.toHaveBeenCalled();
  answers[1]?.();
  await vi.waitFor(() => expect(onResult.mock.calls[0]?.[0]).toBe('Updated 2.'));
  expect(onSetActive).toHaveBeenLastCalledWith('b', true);
  expect(onSelect).toHaveBeenCalledExactlyOnceWith(new Set());
  // `onSelect` is a mock, so the bar still has both ids and starts again with "a".
  await user.click(button('Set inactive'));
  expect(onSetActive).toHaveBeenLastCalledWith('a', false);
});

test('shares all selected rows alike, tells which way it went, and keeps what was refused selected', async () => {
  const applyOne = vi.fn(async (id: string) => {
    if (id === 'b') throw new Error('This bill is locked');
  });
  const { user, onSelect, onResult } = show({ applyOne });
  await user.click(button('Change access'));
  expect((await screen.findByRole('dialog')).textContent).toContain('on all 2 selected bills.');
  await user.click(button('Add an owner'));
  await user.click(screen.getByRole('option', { name: 'Ben Ito' }));
  // Ana is the current user and also a team member, so the dialog starts with her as an owner. She
  // can be removed now that Ben is one too.
  await user.click(button('Remove Ana Ruiz as owner'));
  await user.click(button('Private'));
  await user.click(button('Save'));

  // A removed owner isn't shut out: Ana moves from `ownerUserIds` to `access`.
  const patch = {
    visibility: 'private',
    ownerUserIds: ['8'],
    access: [{ userId: '3', name: 'Ana Ruiz', role: 'Access' }],
  };
  expect(applyOne.mock.calls).toEqual([
    ['a', patch],
    ['b', patch],
  ]);
  // One row was saved and one threw, so the summary counts both and ends with the error's message.
  // "b" alone stays selected.
  expect(onResult.mock.calls[0]?.[0]).toBe('Updated 1. Skipped 1. This bill is locked');
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(onSelect).toHaveBeenCalledExactlyOnceWith(new Set(['b']));
});

test('a dialog whose rows have gone does not come back with the next ones', async () => {
  const { user, select } = show({ applyOne: vi.fn() });
  await user.click(button('Change access'));
  await screen.findByRole('dialog');
  // Without ids the bar unmounts and loses the state that held the dialog open. If it only hid
  // itself, the dialog would reappear for "c".
  select();
  expect(screen.queryByRole('dialog')).toBeNull();
  select('c');
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(button('Change access')).toBeTruthy();
});

test('an unknown person names an owner first, and keeps the selection when nothing could be changed', async () => {
  const applyOne = vi.fn(() => Promise.reject(new Error('Offline')));
  // No team member has this name, so the dialog opens without an owner and can't be saved until
  // one is added.
  const somebody = { ...ana, firstName: 'Somebody', role: 'Administrator' };
  const { user, onSelect, onResult } = show({ applyOne, selectedIds: ['a'], user: somebody });
  await user.click(button('Change access'));
  expect((await screen.findByRole('dialog')).textContent).toContain('on all 1 selected bill.');
  expect(button('Save').disabled).toBe(true);
  await user.click(button('Add an owner'));
  await user.click(screen.getByRole('option', { name: 'Ben Ito' }));
  await user.click(button('Save'));
  expect(applyOne.mock.calls).toEqual([['a', { visibility: 'public', ownerUserIds: ['8'] }]]);
  expect(onResult.mock.calls[0]?.[0]).toBe('Updated 0. Skipped 1. Offline');
  // The only row failed, so the new selection equals the old one and the user can try again.
  expect(onSelect).toHaveBeenCalledExactlyOnceWith(new Set(['a']));
});
