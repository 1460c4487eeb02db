import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../../tests/broken-fields';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { emptyProposedInvoice, type ProposedInvoice } from '../../contracts/contract-draft';
import type { TokenGetter } from '../../lib/requests/api';
import type { CompanyType } from '../../state/company';
import { CreateCompanyDialog } from './CreateCompanyDialog';
import { blankForm } from './company-form';
import { NO_PLAN, type PlanBlocksState, showBlocks } from './plan-blocks';

type Given = { seedContractFile?: File; getToken?: TokenGetter; type?: CompanyType; plan?: PlanBlocksState };

/** Opens the dialog. Without `getToken`, it stands in the sample workspace. */
function open({ type = 'customer', plan = NO_PLAN, ...given }: Given = {}) {
  const onCreate = vi.fn();
  const dialog = (terms: string) => (
    <AuthContext value={{ me: null } as AuthContextValue}>
      <CreateCompanyDialog
        start={{ ...blankForm(type), name: 'Ona', plan, terms }}
        user={{ firstName: 'Ana', lastName: '', email: '', role: 'Administrator' }}
        members={[]}
        canAssignTeammateRoles
        onClose={() => {}}
        {...given}
        onCreate={onCreate}
      />
    </AuthContext>
  );
  const { rerender } = render(dialog('Net 30'));
  return Object.assign(onCreate, { begin: (terms: string) => rerender(dialog(terms)) });
}
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));

it.each([
  ['terms.doc', 'Upload a PDF, a Word (.docx), a text file, or an Excel file.', undefined],
  ['terms.TXT', 'Reading a contract needs a signed-in session with the API.', { fileName: 'terms.TXT', text: 'Terms' }],
])('says why %s is not read, and keeps only a contract of an accepted type', async (name, why, contract) => {
  const onCreate = open({ seedContractFile: new File(['Terms'], name) });
  expect((await screen.findByRole('alert')).textContent).toBe(why);
  await press('Create company');
  expect(onCreate.mock.calls[0]?.[0].contract).toEqual(contract);
});

it("takes over the template's terms when they arrive late, beside what was typed", async () => {
  const onCreate = open();
  fireEvent.change(screen.getByPlaceholderText('Contact or company name'), { target: { value: 'Ida' } });
  onCreate.begin('Net 15');
  await press('Create company');
  expect(onCreate.mock.calls[0]?.[0]).toMatchObject({ name: 'Ida', terms: 'Net 15' });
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

it.each([
  ['Milestone', 'Amount', '1.200', 'The amount of Milestone'],
  ['Commission', 'Amount', '-5', 'The amount of Commission fee'],
  ['Milestone', 'Est. time', 'two', 'The estimated time of Milestone'],
  ['Recurring', 'Day', 'first', 'The day of Recurring fee'],
])('in a plan of the type %s, refuses the %s "%s"', async (type, field, typed, name) => {
  const onCreate = open();
  for (const button of [type, 'Add block']) await press(button);
  const input = screen.getByLabelText<HTMLInputElement>(field);
  await userEvent.clear(input);
  await userEvent.type(input, typed);
  await press('Create company');
  expect(screen.getByRole('alert').textContent).toMatch(`${name} can't be read.`);
  expect([input.value, input.getAttribute('aria-invalid')]).toEqual([typed, 'true']);
  expect(onCreate).not.toHaveBeenCalled();
  expect(await findBrokenFields()).toEqual([]);
});

it('names the day of each payment at the end, and keeps the one that the contract names', async () => {
  const blocks = ['January 15, 2031', 'Upon launch'].map((dueHint) =>
    emptyProposedInvoice({ label: dueHint, amount: 900, dueHint, billWhen: { type: 'end' } }),
  );
  const onCreate = open({ plan: showBlocks(NO_PLAN, 'commission', blocks) });
  fireEvent.change(screen.getByLabelText('End date'), { target: { value: '2031-06-30' } });
  expect(screen.getAllByText(/at end, /).map(({ textContent }) => textContent?.split(' · ').at(-1))).toEqual([
    'at end, Jan 15, 2031',
    'at end, Jun 30, 2031',
  ]);
  await press('Create company');
  const days = onCreate.mock.calls[0]?.[0].invoices.map(({ endDate }: ProposedInvoice) => endDate);
  expect(days).toEqual([undefined, '2031-06-30']);
});

it('shows the payments of a new client in the currency that is chosen for it', async () => {
  open();
  for (const name of ['Milestone', 'Add block']) await press(name);
  await userEvent.type(screen.getByLabelText('Amount'), '900');
  await userEvent.click(screen.getByLabelText('Currency'));
  await userEvent.click(await screen.findByRole('option', { name: 'EUR · Euro' }));
  expect(screen.getByText('€')).toBeDefined();
  expect(screen.getByText(/€900\.00/)).toBeDefined();
});

it('asks for nothing that the server has no place for', async () => {
  vi.stubGlobal('fetch', async () => Response.json([]));
  open({ type: 'supplier', getToken: async () => 'token' });
  await press('Client');
  expect(screen.getByRole('group', { name: 'Billing plan' })).toBeDefined();
  await press('Client');
  expect(screen.queryByRole('group', { name: 'Billing plan' })).toBeNull();
  expect(screen.queryByLabelText('Notes')).toBeNull();
  vi.unstubAllGlobals();
  expect(await findBrokenFields()).toEqual([]);
});
