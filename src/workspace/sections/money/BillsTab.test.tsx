/*
 * Tests the bills tab through a workspace signed in as a member or as a vendor. The tests cover a
 * filtered search that outlasts a visit to a bill, the way from a request to the vendor's form,
 * and the right needed to cancel a request. Each draws the tab alone, in a wide layout, and works
 * through the visible controls.
 */
import { screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { drawWide } from '../../../../tests/draw-wide';
import { openWorkspace } from '../../../../tests/open-workspace';
import { go } from '../../place/go';
import { openBill } from '../../place/steps';
import { takeSession } from '../../workspace';
import { BillsTab } from './BillsTab';

it('goes through the bills that are ready to pay, scheduled ones too, with one search', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money?section=bills');
  drawWide(w, <BillsTab />);
  await within(screen.getByLabelText('Bill totals')).findByText('$1,650');
  // Waits for the control before clicking, as menus and pages may appear a moment after the press
  // before.
  const press = async (name: string | RegExp, role = 'button') =>
    userEvent.click(await screen.findByRole(role, { name }));
  // Clears the filters in place first, so that only the ones set below narrow the list.
  await press(/^Clear/);
  await press(/^Status ?:/);
  await press('Ready to pay', 'menuitemcheckbox');
  await userEvent.type(screen.getByLabelText('Search bills'), 'SP-3374');
  // The first row holds the column headings and is left out of the count.
  const bills = async () =>
    within(await screen.findByRole('table', { name: 'Bills' }))
      .getAllByRole('row')
      .slice(1);
  expect(await bills()).toHaveLength(1);
  await userEvent.click(screen.getByText('SP-3374'));
  await press('Bills');
  // The list was unmounted while the bill was open, so this holds only as long as the view is kept
  // above it, in BillsTab.
  expect(screen.getByLabelText<HTMLInputElement>('Search bills').value).toBe('SP-3374');
  expect(await bills()).toHaveLength(1);
});

it('leads a vendor from a request to the bill that they fill in', async () => {
  const { w } = await openWorkspace('vendor+ana@x.co', '/app/money?section=bills');
  const request = w.getState().lists.bills.value.find(({ status }) => status === 'Pending');
  // Moves before anything is drawn, so the first render already has the request open and no act is
  // needed.
  go(w, openBill(request?.id ?? ''));
  drawWide(w, <BillsTab />);
  // Stands in for the real navigation, which would leave the page; the test only reads the address
  // that was asked for.
  const goTo = vi.spyOn(window.location, 'assign').mockImplementation(() => {});
  await userEvent.click(await screen.findByRole('button', { name: 'Continue bill' }));
  // The address comes after requests that the click does not wait for, so it is polled.
  await expect.poll(() => goTo.mock.lastCall?.[0]).toContain('/bill/');
});

it.each([
  [['view_bills'], false],
  [['view_bills', 'manage_bills'], true],
])('with the rights %j, the list offers to cancel a request: %s', async (permissions, isOffered) => {
  const { w } = await openWorkspace('ana@x.co', '/app/money?section=bills');
  const { server } = w.getState();
  if (!server) throw new Error('Nobody is signed in');
  // The role is emptied to leave the decision to the permissions of the row.
  const user = { ...server.me.user, role: '', permissions };
  takeSession(w, { ...server, user: null, me: { ...server.me, user } });
  drawWide(w, <BillsTab />);
  await userEvent.click(await screen.findByRole('button', { name: /^Clear/ }));
  const request = (await screen.findByText('Photographs of the tap room')).closest('tr') as HTMLElement;
  await userEvent.click(within(request).getByRole('button', { name: /^More actions/ }));
  // Waiting for an item that is there in both cases proves that the menu is open. Without it, the
  // check below could pass just because nothing had been drawn yet.
  await screen.findByRole('menuitem', { name: 'Open' });
  expect(screen.queryByRole('menuitem', { name: 'Cancel request' }) !== null).toBe(isOffered);
});
