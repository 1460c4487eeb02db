import { screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { drawWide } from '../../../../tests/draw-wide';
import { openWorkspace } from '../../../../tests/open-workspace';
import { BillsTab } from './BillsTab';

it('goes through the bills that are ready to pay, scheduled ones too, with one search', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money?section=bills');
  drawWide(w, <BillsTab />);
  await within(screen.getByLabelText('Bill totals')).findByText('$1,650');
  const press = async (name: string | RegExp, role = 'button') =>
    userEvent.click(await screen.findByRole(role, { name }));
  await press(/^Clear/);
  await press(/^Status ?:/);
  await press('Ready to pay', 'menuitemcheckbox');
  await userEvent.type(screen.getByLabelText('Search bills'), 'SP-3374');
  const bills = async () =>
    within(await screen.findByRole('table', { name: 'Bills' }))
      .getAllByRole('row')
      .slice(1);
  expect(await bills()).toHaveLength(1);
  await userEvent.click(screen.getByText('SP-3374'));
  await press('Bills');
  expect(screen.getByLabelText<HTMLInputElement>('Search bills').value).toBe('SP-3374');
  expect(await bills()).toHaveLength(1);
});
