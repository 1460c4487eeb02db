/*
 * Follows the focus while a company loads: first on the dialog, then on the name field.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../../tests/broken-fields';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { useSaving } from '../../kit/use-saving';
import { apiGet } from '../../lib/requests/api';
import { EditCompanyModal } from './EditCompanyModal';

vi.mock('../../lib/requests/api');

/**
 * `useSaving` is a hook, so it needs a component to run in.
 */
const Editing = () => <EditCompanyModal companyId={4} saving={useSaving()} onClose={vi.fn()} onSaved={vi.fn()} />;

it('takes the focus from the page at once, and hands it to the name when there is one', async () => {
  // Keeps the promise's `resolve`, so that the test can look at the loading state before it lets
  // the company arrive.
  let answer = (_: unknown) => {};
  vi.mocked(apiGet).mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const session = { getToken: async () => '' } as unknown as AuthContextValue;
  render(
    <AuthContext value={session}>
      <Editing />
    </AuthContext>,
  );
  expect(document.activeElement).toBe(screen.getByRole('dialog'));
  // `act` lets React render the loaded form before the focus is checked again.
  await act(async () => answer({ id: 4, name: 'Orvik', type: 'customer' }));
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Name' }));
  expect(await findBrokenFields()).toEqual([]);
});
