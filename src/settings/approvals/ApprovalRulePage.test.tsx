/*
 * Drives the approval rule page as a user would and checks what it passes to onSave. With a role
 * matrix, the members offered as approvers depend on their role's permissions and on the kind of
 * object; without one, on their status alone. The tests also cover how drafts differ from stored
 * steps: what a toggle saves, what a reset restores and what remains after a refused save.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import type { ApprovalStep, TeamMember } from '../../state/data';
import type { PermissionMatrix } from '../../team/permission-matrix';
import { ApprovalRulePage } from './ApprovalRulePage';

/**
 * Only Administrator and the custom Sign-off role may approve invoices, while only Finance may
 * view bills. This makes the expected approvers for invoices and for expense reports two separate
 * groups.
 */
const roles: PermissionMatrix = [
  { id: 1, name: 'Administrator', isBuiltin: true, permissions: ['approve_invoices'] },
  { id: 2, name: 'Finance', isBuiltin: true, permissions: ['view_bills'] },
  { id: 9, name: 'Sign-off', isBuiltin: false, permissions: ['approve_invoices'] },
];
/**
 * Ids are the positions in this list: Ana is "0", Cleo "2" and Dan "3". Eve and Fay have no role
 * id, so their permissions can only be found through the role's name.
 */
const members = (
  [
    ['Ana', 1, 'Active'],
    ['Ben', 2, 'Active'],
    ['Cleo', 9, 'Invited'],
    ['Dan', 9, 'Disabled'],
    ['Eve', undefined, 'Active', 'Administrator'],
    ['Fay', undefined, 'Active', 'Finance'],
  ] as const
).map(
  ([name, roleId, status, role = ''], id): TeamMember => ({
    id: `${id}`,
    name,
    role,
    roleId,
    status,
    email: '',
    department: '',
    lastActive: '',
  }),
);

/**
 * Renders the page for one rule and returns a reader for the typed rule of the latest save, which
 * gives undefined as long as nothing was saved. The rule passed in never changes, so a save does
 * not alter what the page regards as stored.
 */
function open(live: boolean, steps: ApprovalStep[], onSave = vi.fn(), objectType = 'invoice') {
  const rule = {
    id: 'rule-invoice',
    name: 'Invoices',
    objectType,
    conditionLabel: '',
    enabled: true,
    steps,
  };
  render(
    <ApprovalRulePage
      rule={rule}
      members={members}
      canManage
      onSave={onSave}
      roles={live ? roles : undefined}
      onBack={vi.fn()}
    />,
  );
  return () => onSave.mock.lastCall?.[0].typed;
}
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));
const offered = () => screen.getAllByRole('option').map((option) => option.textContent);

it('chains members whose role may approve, each from an amount, and marks a former approver', async () => {
  const stored = [{ approverName: 'Dan', approverUserId: '3', required: true, minAmount: 0 }];
  const saved = open(true, stored);
  expect(screen.getByRole('button', { name: 'Approver for step 1' }).textContent).toBe('Dan');
  screen.getByText("Can't approve any more. Choose somebody else.");
  await press('Approver for step 2');
  // Ben's role lacks the permission and Dan is disabled. Cleo is offered although she is only
  // invited, and Eve through her role name.
  expect(offered()).toEqual(['Ana', 'Cleo', 'Eve']);
  await userEvent.click(screen.getByRole('option', { name: 'Cleo' }));
  await userEvent.type(screen.getByLabelText('Amount from which step 2 takes part'), '1,200.50');
  await press('Enabled');
  // Switching the rule off saves at once with the stored steps; the unsaved step for Cleo must not
  // slip in.
  expect(saved()).toMatchObject({ enabled: false, steps: stored });
  await press('Save process');
  expect(saved().steps).toEqual([
    ...stored,
    { approverName: 'Cleo', approverUserId: '2', required: false, minAmount: 1200.5 },
  ]);
  await press('Reset');
  // Reset drops Cleo's step. Left are Dan's stored step and the blank row for the next one.
  expect(screen.getAllByRole('listitem')).toHaveLength(2);
});

it('has expense reports approved by members who may see them', async () => {
  open(true, [], vi.fn(), 'expense_report');
  await press('Approver for step 1');
  expect(offered()).toEqual(['Ben', 'Fay']);
});

it('saves no chain while a step lacks its member or a readable amount, and can still be switched off', async () => {
  // The first step names a role and has no user id, so it counts as lacking its member.
  const saved = open(true, [
    { approverName: 'Administrator', required: true, minAmount: 0 },
    { approverName: 'Ana', approverUserId: '0', required: false, minAmount: 5000 },
  ]);
  await press('Save process');
  expect(screen.getByRole('alert').textContent).toMatch(/^Step 1 names no member\./);
  await press('Approver for step 1');
  await userEvent.click(screen.getByRole('option', { name: 'Cleo' }));
  await userEvent.clear(screen.getByLabelText('Amount from which step 2 takes part'));
  // The space makes the amount unreadable, and the page must say so instead of guessing 7500.
  await userEvent.type(screen.getByLabelText('Amount from which step 2 takes part'), '7 500');
  await press('Save process');
  expect(screen.getByRole('alert').textContent).toMatch(/^The amount of step 2 can't be read\./);
  // Step 3 is the blank row at the end. An amount alone turns it into a step that needs a member,
  // so it is not silently skipped.
  await userEvent.type(screen.getByLabelText('Amount from which step 3 takes part'), '9000');
  await press('Save process');
  expect(screen.getByRole('alert').textContent).toMatch(/^Step 3 names no member\./);
  expect(saved()).toBeUndefined();
  // The toggle saves even though the draft chain is still invalid.
  await press('Enabled');
  expect(saved()).toMatchObject({ enabled: false });
});

it('keeps a removed step removed when its save is refused', async () => {
  // The doubled position matches the member ids: Ana "0" from 0 and Cleo "2" from 5000.
  const steps = ['Ana', 'Cleo'].map((approverName, at) => ({
    approverName,
    approverUserId: `${at * 2}`,
    required: at === 0,
    minAmount: at * 5000,
  }));
  open(true, steps, vi.fn().mockRejectedValue(new Error('Not now.')));
  const names = () => screen.getAllByRole('button', { name: /^Approver for/ }).map(({ textContent }) => textContent);
  const stored = names();
  await userEvent.click(screen.getAllByRole('button', { name: 'Remove' }).at(-1) as HTMLElement);
  const left = names();
  // Makes sure the removal changed the list; otherwise the last check would pass without proving
  // anything.
  expect(left).not.toEqual(stored);
  await press('Save process');
  expect(names()).toEqual(left);
});

it('without a server, chooses active members by name and never saves an empty chain', async () => {
  const saved = open(false, [{ approverName: 'Ben', required: false }]);
  await press('Remove');
  // Enter works here only if removing the step moved the focus to the approver button, whose list
  // then opens.
  await userEvent.keyboard('{Enter}');
  expect(offered()).toEqual(['Ana', 'Ben', 'Eve', 'Fay']);
  await userEvent.keyboard('{Escape}');
  await press('Save process');
  // With the only step removed, the first member offered takes its place as a required step. It
  // has neither a user id nor an amount, as these are not stored without a server.
  expect(saved().steps).toEqual([{ approverName: 'Ana', required: true }]);
});
