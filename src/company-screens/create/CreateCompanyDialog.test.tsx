import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { CreateCompanyDialog } from './CreateCompanyDialog';
import { blankForm } from './company-form';

/** Opens the dialog as the sample workspace does, without a server. */
function open(seedContractFile?: File) {
  const onCreate = vi.fn();
  render(
    <AuthContext value={{ me: null } as AuthContextValue}>
      <CreateCompanyDialog
        start={{ ...blankForm('customer'), name: 'Ona' }}
        user={{ firstName: 'Ana', lastName: '', email: '', role: 'Administrator' }}
        members={[]}
        canAssignTeammateRoles
        onClose={() => {}}
        {...{ seedContractFile, onCreate }}
      />
    </AuthContext>,
  );
  return onCreate;
}
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));

it.each([
  ['terms.doc', 'Upload a PDF, a Word (.docx), a text file, or an Excel file.', undefined],
  ['terms.TXT', 'Reading a contract needs a signed-in session with the API.', { fileName: 'terms.TXT', text: 'Terms' }],
])('says why %s is not read, and keeps only a contract of an accepted type', async (name, why, contract) => {
  const onCreate = open(new File(['Terms'], name));
  expect((await screen.findByRole('alert')).textContent).toBe(why);
  await press('Create company');
  expect(onCreate.mock.calls[0]?.[0].contract).toEqual(contract);
});

it('takes a percent below one, and keeps it when the chosen schedule type is pressed again', async () => {
  const onCreate = open();
  for (const name of ['Commission', 'Add block', '%']) await press(name);
  const percent = screen.getByLabelText<HTMLInputElement>('Percent');
  expect(percent.value).toBe('30');
  await userEvent.clear(percent);
  await userEvent.type(percent, '0.5');
  await press('Commission');
  await press('Create company');
  expect(onCreate.mock.calls[0]?.[0].invoices).toMatchObject([{ percent: 0.5, amount: 0 }]);
});
