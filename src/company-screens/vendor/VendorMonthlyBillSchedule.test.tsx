import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { createCompany } from '../../companies/company-api';
import { getVendorBillSchedule, saveVendorBillSchedule } from '../../companies/vendor-api';
import { VendorMonthlyBillSchedule } from './VendorMonthlyBillSchedule';

afterEach(() => vi.unstubAllGlobals());

it('a new day leaves the reminder off that a colleague has switched off meanwhile', async () => {
  const standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const { id } = await createCompany({ name: 'Ona Print', type: 'supplier' }, getToken);
  await saveVendorBillSchedule(id, { active: true, day_of_month: 5 }, getToken);
  render(
    <AuthContext value={{ getToken } as unknown as AuthContextValue}>
      <VendorMonthlyBillSchedule companyId={id} canManage />
    </AuthContext>,
  );
  await userEvent.click(await screen.findByLabelText('Day'));
  await userEvent.click(await screen.findByRole('option', { name: '15' }));
  // Goes straight to the server, past the rendered form, which still holds `active: true` and the
  // unsaved day 15.
  await saveVendorBillSchedule(id, { active: false, day_of_month: 5 }, getToken);
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  await screen.findByText('Saved');
  // Day 15 comes from the form's edit, `active: false` from the state it reads just before saving.
  // Sending all the form's values would have switched the reminder on again.
  expect(await getVendorBillSchedule(id, getToken)).toMatchObject({ active: false, day_of_month: 15 });
  // The checkbox must follow the saved answer, not the value first loaded.
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('Ask every month').checked).toBe(false));
});
