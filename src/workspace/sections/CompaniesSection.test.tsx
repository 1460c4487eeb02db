import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent, { type UserEvent } from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import { createStarter } from '../start';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { CompaniesSection } from './CompaniesSection';

let standIn: ReturnType<typeof createStandIn>;
let asked: { request: string; body: unknown }[];
let user: UserEvent;
let stop = () => {};

beforeEach(() => {
  standIn = createStandIn();
  asked = [];
  user = userEvent.setup();
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const body = typeof ask?.body === 'string' ? JSON.parse(ask.body) : undefined;
    asked.push({ request: `${ask?.method ?? 'GET'} ${path}`, body });
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
});
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

/** The requests that changed a company or a contact. */
const sent = () => asked.filter(({ request }) => /^P\w+ \/(companies|contacts)/.test(request));

async function open(path: string, email = 'ana@x.co') {
  const { getToken, getMe } = await testSession(standIn, email);
  const session = { user: null, me: await getMe(), getToken } as unknown as AuthContextValue;
  window.history.pushState(null, '', path);
  const w = createWorkspace(session, new URL(window.location.href));
  stop = createStarter(w)();
  render(
    <AuthContext value={session}>
      <WorkspaceProvider value={w}>
        <ConfirmHost />
        <CompaniesSection />
      </WorkspaceProvider>
    </AuthContext>,
  );
  return w;
}

const row = (name: string) => screen.findByRole('row', { name: new RegExp(`^(Select )?${name}`) });
const press = async (name: string, inside: HTMLElement = document.body) =>
  user.click(await within(inside).findByRole('button', { name }));
const idOf = (w: Awaited<ReturnType<typeof open>>, name: string) =>
  w
    .getState()
    .lists.directory.value.companies.find((company) => company.name === name)
    ?.id.replace('live-', '');

it('shares the selected ones, tells which were refused, and shows those as they were', async () => {
  const w = await open('/app/companies');
  await user.click(within(await row('Osterby Books')).getByRole('checkbox'));
  await user.click(within(await row('Corvane Brewing')).getByRole('checkbox'));
  standIn.next(`/api/companies/${idOf(w, 'Corvane Brewing')}/access`, { status: 403, detail: 'Not yours.' });
  await press('Change access');
  const dialog = screen.getByRole('dialog');
  await press('Private', dialog);
  await press('Save', dialog);
  expect(await screen.findByText('Updated 1. Skipped 1. Not yours.')).toBeTruthy();
  expect(sent()).toHaveLength(2);
  const isPrivate = () =>
    w
      .getState()
      .lists.directory.value.companies.filter(({ visibility }) => visibility === 'private')
      .map(({ name }) => name);
  expect(isPrivate()).toContain('Osterby Books');
  expect(isPrivate()).not.toContain('Corvane Brewing');
});

it('knows what is owed to vendors, and takes a refused tick back', async () => {
  const w = await open('/app/companies?ctype=vendors');
  const vendor = within(await row('Sorrelby Print Works'));
  expect(await vendor.findByText('$4,000')).toBeTruthy();
  const box = () => vendor.getByRole<HTMLInputElement>('checkbox', { name: 'Contractor: Sorrelby Print Works' });
  standIn.next(`/api/companies/${idOf(w, 'Sorrelby Print Works')}`, { status: 500 });
  // The reload never answers, so only the rollback can untick the box.
  standIn.next('/api/companies', { after: new Promise(() => {}) });
  await user.click(box());
  await waitFor(() => expect(box().checked).toBe(false));
  expect(sent()).toHaveLength(1);
  await user.click(box());
  expect(await vendor.findByText(/^\d of 4$/)).toBeTruthy();
  expect(sent().map(({ body }) => body)).toEqual([{ track_1099: true }, { track_1099: true }]);
});

it('does not say that nothing is owed to those who may not see the bills', async () => {
  const w = await open('/app/companies?ctype=vendors', 'business+ana@x.co');
  await waitFor(() => expect(w.getState().lists.bills.state).toBe('ready'));
  expect(within(await row('Fernhollow Studio')).queryByText('$0')).toBeNull();
});

it('leads a link to a vendor to the vendor, and back to the vendors', async () => {
  const w = await open('/app/companies');
  await row('Osterby Books');
  const id = idOf(w, 'Dunmere Hosting');
  stop();
  document.body.replaceChildren();
  await open(`/app/companies?company=live-${id}`);
  expect(await screen.findByRole('heading', { name: 'Dunmere Hosting' })).toBeTruthy();
  await waitFor(() => expect(window.location.search).toContain('ctype=vendors'));
  await press('Contacts');
  expect(await screen.findByRole('heading', { name: 'Vendors' })).toBeTruthy();
});

it('changes a company and its people, and keeps what was typed when it is refused', async () => {
  const w = await open('/app/companies');
  await press('Osterby Books');
  await press('Edit');
  const dialog = screen.getByRole('dialog', { name: 'Edit company' });
  const name = await within(dialog).findByRole('textbox', { name: 'Name' });
  await user.clear(name);
  expect(within(dialog).getByRole<HTMLButtonElement>('button', { name: 'Save' }).disabled).toBe(true);
  await user.type(name, ' Osterby Press ');
  const billing = within(within(dialog).getByRole('group', { name: 'Billing address' }));
  const shipping = within(within(dialog).getByRole('group', { name: 'Shipping address' }));
  await user.clear(billing.getByLabelText('City'));
  await user.type(billing.getByLabelText('City'), 'Ostby');
  await press('Same as billing', dialog);
  await user.type(billing.getByLabelText('City'), 'en');
  expect(shipping.getByLabelText<HTMLInputElement>('City').value).toBe('Ostby');

  standIn.next(`/api/companies/${idOf(w, 'Osterby Books')}`, { status: 422, detail: 'No such city.' });
  await press('Save', dialog);
  expect((await within(dialog).findByRole('alert')).textContent).toBe('No such city.');
  await press('Save', dialog);
  expect(await screen.findByRole('heading', { name: 'Osterby Press' })).toBeTruthy();
  expect(screen.queryByRole('dialog')).toBeNull();
  const { body } = sent()[1] ?? {};
  expect(body).toMatchObject({ name: 'Osterby Press', billing_city: 'Ostbyen', shipping_city: 'Ostby' });
  expect(body).not.toHaveProperty('track_1099');

  const contacts = () => within(screen.getByRole('region', { name: 'Overview' }));
  await press('Add a contact');
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Name' }));
  await user.keyboard('Ira Fox{Enter}');
  expect(await contacts().findByText('Ira Fox')).toBeTruthy();
  expect(sent()[2]?.body).toEqual({ name: 'Ira Fox', email: '', phone: null, roles: ['Billing'] });
  await press('Edit Ira Fox');
  await user.type(screen.getByRole('textbox', { name: 'Phone' }), '555 0100{Enter}');
  expect(await contacts().findByText('555 0100')).toBeTruthy();
  expect(sent()[3]?.body).toEqual({ name: 'Ira Fox', email: '', phone: '555 0100' });

  await press('Contacts');
  expect(document.activeElement?.textContent).toBe('Osterby Press');
});

it('posts a comment once the server takes it, also when the answer is lost, and keeps a draft with its company', async () => {
  const w = await open('/app/companies');
  await press('Osterby Books');
  const field = await screen.findByRole<HTMLTextAreaElement>('textbox', { name: 'New comment' });
  await user.type(field, 'Called them.');
  standIn.next(`POST /api/companies/${idOf(w, 'Osterby Books')}/comments`, { status: 500, detail: 'Out of order.' });
  await press('Comment');
  expect((await screen.findByRole('alert')).textContent).toBe('Out of order.');
  expect(field.value).toBe('Called them.');
  expect(w.getState().notice).toBeNull();

  await press('Contacts');
  await press('Corvane Brewing');
  const other = await screen.findByRole<HTMLTextAreaElement>('textbox', { name: 'New comment' });
  expect(other.value).toBe('');
  await press('Contacts');
  await press('Osterby Books');
  standIn.next(`POST /api/companies/${idOf(w, 'Osterby Books')}/comments`, 'lost');
  await press('Comment');
  expect(await screen.findByText('Called them.', { selector: 'li p' })).toBeTruthy();
  expect(w.getState().notice?.message).toBe('Comment posted');
});

it('tells of a refusal also who has gone on meanwhile', async () => {
  const w = await open('/app/companies');
  await press('Osterby Books');
  const id = idOf(w, 'Osterby Books');
  standIn.next(`/api/companies/${id}/access`, { status: 403, detail: 'Not yours to share.' });
  await press('Manage access');
  // Both clicks happen before the response arrives.
  screen.getByRole('button', { name: 'Save' }).click();
  screen.getByRole('button', { name: 'Contacts' }).click();
  await waitFor(() => expect(w.getState().notice?.message).toBe('Osterby Books: Not yours to share.'));
});

it('deletes a company after a yes, and says why when it can not', async () => {
  const w = await open('/app/companies');
  await press('Osterby Books');
  standIn.next(`/api/companies/${idOf(w, 'Osterby Books')}`, { status: 405 as 409 });
  const remove = async () => {
    await press('Delete');
    await press('Delete', await screen.findByRole('alertdialog', { name: 'Delete Osterby Books?' }));
  };
  await remove();
  expect((await screen.findByRole('alert')).textContent).toBe('The server does not allow deleting a client yet.');
  await remove();
  expect(await screen.findByRole('heading', { name: 'Clients' })).toBeTruthy();
  await waitFor(() => expect(screen.queryByText('Osterby Books')).toBeNull());
});

it('says why the companies could not be loaded, and tries again', async () => {
  standIn.next('/api/companies', { status: 500, detail: 'Out of order.' });
  await open('/app/companies');
  expect(await screen.findByText('Out of order.')).toBeTruthy();
  await press('Try again');
  expect(await row('Osterby Books')).toBeTruthy();
});

it('offers nothing to change to those who may not', async () => {
  await open('/app/companies', 'finance+ana@x.co');
  await row('Osterby Books');
  expect(screen.queryByRole('checkbox')).toBeNull();
  await press('Osterby Books');
  expect(await screen.findByRole('textbox', { name: 'New comment' })).toBeTruthy();
  expect(screen.queryByRole('button', { name: /^(Edit|Add|Delete)/ })).toBeNull();
});
