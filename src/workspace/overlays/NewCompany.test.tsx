import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { drawWide } from '../../../tests/draw-wide';
import { openWorkspace, settled } from '../../../tests/open-workspace';
import { createCompany } from '../../companies/company-api';
import { listCompanies } from '../../companies/company-list';
import type { TokenGetter } from '../../lib/requests/api';
import { reload } from '../lists/loader';
import { NewCompany } from './NewCompany';
import { openNewCompany } from './open-new-company';

async function open(audience: 'clients' | 'vendors', whileAway?: (getToken: TokenGetter) => Promise<unknown>) {
  const { w } = await openWorkspace('ana@x.co', '/app/clients');
  const getToken = w.getState().server?.getToken ?? (async () => '');
  await whileAway?.(getToken);
  openNewCompany(w, { audience });
  drawWide(w, <NewCompany />);
  await act(settled);
  const count = async (name: string) => (await listCompanies(getToken)).filter((row) => row.name === name).length;
  return { w, count };
}
const nameField = () => screen.getByPlaceholderText<HTMLInputElement>('Contact or company name');
const typeName = (value: string) => fireEvent.change(nameField(), { target: { value } });
const press = (name: string) => fireEvent.click(screen.getAllByRole('button', { name }).at(-1) as HTMLElement);

it.each([
  ['clients', ' OSTERBY books ', 'Create a second Osterby Books?', 'Its new contract belongs in a new project.'],
  ['vendors', 'Halverd Electric', 'Create a second Halverd Electric?', 'If you pay both, the 1099s count them apart.'],
] as const)('among the %s, asks before "%s" gets a second entry', async (audience, typed, title, why) => {
  const { w, count } = await open(audience);
  typeName(typed);
  press('Create company');
  await screen.findByRole('alertdialog', { name: title, description: `There is one already. ${why}` });
  press('Cancel');
  await act(settled);
  expect([nameField().value, await count(typed.trim())]).toEqual([typed, audience === 'vendors' ? 1 : 0]);
  press('Create company');
  await screen.findByRole('alertdialog');
  press('Create');
  await waitFor(() => expect(w.getState().notice?.message).toBe(`Created ${typed.trim()}`));
});

it.each([
  ['vendors', 'Osterby Books'],
  ['clients', 'Halverd Electric'],
] as const)('among the %s, asks nothing about "%s", who is not one of them yet', async (audience, typed) => {
  const { count } = await open(audience);
  typeName(typed);
  press('Create company');
  await waitFor(async () => expect(await count(typed)).toBe(2));
});

it('asks about a client whom a colleague has just added', async () => {
  await open('clients', (getToken) => createCompany({ name: 'Ridge HOA', type: 'customer' }, getToken));
  typeName('Ridge HOA');
  press('Create company');
  await screen.findByRole('alertdialog', { name: 'Create a second Ridge HOA?' });
});

it('asks nothing when a form comes back whose company was created, but whose answer was lost', async () => {
  const { w, count } = await open('clients');
  const pass = fetch;
  let isOffline = false;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    if (isOffline) throw new TypeError('Failed to fetch');
    isOffline = ask?.method === 'POST' && path === '/companies';
    const answer = await pass(path, ask);
    if (isOffline) throw new TypeError('Failed to fetch');
    return answer;
  });
  typeName('Ridge HOA');
  press('Create company');
  await screen.findByRole('alert');
  vi.stubGlobal('fetch', pass);
  act(() => reload(w, 'directory'));
  await act(settled);
  expect(w.getState().lists.directory.value.companies.map(({ name }) => name)).toContain('Ridge HOA');
  press('Create company');
  await waitFor(() => expect(w.getState().notice?.message).toBe('Created Ridge HOA'));
  expect(await count('Ridge HOA')).toBe(1);
});
