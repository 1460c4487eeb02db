/*
 * Runs the invoices tab in a signed-in workspace and follows an invoice from the list into its
 * page and back. The tests check that the list keeps its settings, shows new states, and offers
 * selection only to those with the right to manage.
 */
import { screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { drawWide } from '../../../../tests/draw-wide';
import { openWorkspace } from '../../../../tests/open-workspace';
import { takeSession } from '../../workspace';
import { InvoicesTab } from './InvoicesTab';

it('keeps the search and the sorting while an invoice is open', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  drawWide(w, <InvoicesTab />);
  // Looked up anew each time, so the check after the return reads the field that is then on the
  // page.
  const search = () => screen.findByLabelText<HTMLInputElement>('Search invoices');
  await userEvent.type(await search(), 'INV-');
  await userEvent.click(screen.getByRole('button', { name: /^Amount/ }));
  await userEvent.click((await screen.findAllByText(/^INV-\d/))[0] as HTMLElement);
  await screen.findByRole('heading', { name: /^INV-/ });
  await userEvent.click(screen.getByRole('button', { name: 'Invoices' }));
  expect((await search()).value).toBe('INV-');
  // The single click on "Amount" sorted downwards, and that must still hold after the return.
  expect(screen.getByRole('columnheader', { name: /^Amount/ }).getAttribute('aria-sort')).toBe('descending');
});

it('lists an invoice as sent once it has gone out', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  drawWide(w, <InvoicesTab />);
  const row = async () => (await screen.findByText('INV-2027')).closest('tr')?.textContent;
  // Makes sure that the row starts as approved; otherwise the final check could pass without
  // anything having been sent.
  expect(await row()).toContain('Approved');
  await userEvent.click(screen.getByText('INV-2027'));
  await userEvent.click(await screen.findByRole('button', { name: 'Send' }));
  // Waits until the dialog has filled in its text, so that the invoice isn't sent before it.
  await screen.findByDisplayValue(/^Invoice INV-2027/);
  await userEvent.click(screen.getByRole('button', { name: 'Send invoice' }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  await userEvent.click(screen.getByRole('button', { name: 'Invoices' }));
  await expect.poll(row).toContain('Sent');
});

it.each([
  ['manages', true, ['view_invoices', 'manage_invoices']],
  ['only sees', false, ['view_invoices']],
])('lets whoever %s invoices select them: %s', async (_, mayManage, permissions) => {
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  const { server } = w.getState();
  if (!server) throw new Error('Nobody is signed in');
  // Empties the role, so that the listed permissions alone decide, and does so before the tab is
  // first drawn.
  takeSession(w, { ...server, user: null, me: { ...server.me, user: { ...server.me.user, role: '', permissions } } });
  drawWide(w, <InvoicesTab />);
  // Once the search is there the list has been drawn, so missing checkboxes mean that none are
  // offered.
  await screen.findByLabelText('Search invoices');
  expect(screen.queryAllByRole('checkbox').length > 0).toBe(mayManage);
});
