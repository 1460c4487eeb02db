import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { drawWide } from '../../../../tests/draw-wide';
import { openWorkspace } from '../../../../tests/open-workspace';
import { InvoicesTab } from './InvoicesTab';

it('keeps the search and the sorting while an invoice is open', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  drawWide(w, <InvoicesTab />);
  const search = () => screen.findByLabelText<HTMLInputElement>('Search invoices');
  await userEvent.type(await search(), 'INV-');
  await userEvent.click(screen.getByRole('button', { name: /^Amount/ }));
  await userEvent.click((await screen.findAllByText(/^INV-\d/))[0] as HTMLElement);
  await screen.findByRole('heading', { name: /^INV-/ });
  await userEvent.click(screen.getByRole('button', { name: 'Invoices' }));
  expect((await search()).value).toBe('INV-');
  expect(screen.getByRole('columnheader', { name: /^Amount/ }).getAttribute('aria-sort')).toBe('descending');
});
