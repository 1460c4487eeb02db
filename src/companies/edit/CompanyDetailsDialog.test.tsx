/*
 * Edits a sample company through its dialog as a person would, by label and role, and checks the
 * one set of changes that saving hands over.
 */
import { render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../../tests/broken-fields';
import { toPlatformCompany } from '../company-list';
import { CompanyDetailsDialog } from './CompanyDetailsDialog';

it('changes a company of the sample', async () => {
  const user = userEvent.setup();
  // Cleo is not among the `owners` below, so this also covers an owner who is missing from the
  // team: the dialog must show the name and save it unchanged.
  const company = { ...toPlatformCompany({ id: 1, name: 'Orvik', type: 'both', owner_name: 'Cleo' }), website: 'x.co' };
  const onSave = vi.fn();
  const owners = [{ id: '1', name: 'Ana' }];
  render(<CompanyDetailsDialog company={company} owners={owners} onClose={vi.fn()} onSave={onSave} />);
  const dialog = within(screen.getByRole('dialog', { name: 'Edit client' }));
  expect(dialog.getByRole('button', { name: 'Owner' }).textContent).toBe('Cleo');
  await user.clear(dialog.getByLabelText('Website'));
  const address = (name: string) => within(dialog.getByRole('group', { name }));
  await user.type(address('Billing address').getByLabelText('City'), ' Oslo ');
  await user.clear(address('Billing address').getByLabelText('Country'));
  await user.type(address('Shipping address').getByLabelText('State'), 'OR');
  await user.click(dialog.getByRole('button', { name: 'Save' }));
  // A city is enough to keep the billing address, trimmed and with the emptied country back at US.
  // A state alone does not make a shipping address, so that one is undefined.
  expect(onSave).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      industry: '—',
      owner: 'Cleo',
      website: undefined,
      isContractor: false,
      billingAddress: { line1: '', line2: undefined, city: 'Oslo', state: '', postalCode: '', country: 'US' },
      shippingAddress: undefined,
    }),
  );
  expect(await findBrokenFields()).toEqual([]);
});
