import { fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { expect, it, vi } from 'vitest';
import { newsletterOf } from '../../stand-in/data/newsletter.ts';
import { createStandIn, type StandIn } from '../../stand-in/stand-in.ts';
import { deferred } from '../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { AuthContext, type AuthContextValue } from '../auth/AuthProvider';
import { localIsoDate } from '../lib/formats/dates';
import { Console } from './Console';
import { ChangelogPage } from './changelog/ChangelogPage';
import { saveChangelogDay } from './changelog/changelog-api';

vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

const PATIENT = { timeout: 10_000 };
vi.setConfig({ testTimeout: 30_000 });

async function open(path: string, prepare?: (standIn: StandIn) => void) {
  const standIn = createStandIn();
  const writes: string[] = [];
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    if (ask?.method && ask.method !== 'GET') writes.push(`${ask.method} ${path}`);
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
  const { getToken, getMe } = await testSession(standIn, 'operator+ana@x.co');
  const auth = { configured: true, user: { uid: '1' }, meError: null, getToken, me: await getMe() };
  prepare?.(standIn);
  render(
    <MemoryRouter initialEntries={[path]}>
      <AuthContext value={auth as unknown as AuthContextValue}>
        {path === '/changelog' ? <ChangelogPage /> : <Console />}
      </AuthContext>
    </MemoryRouter>,
  );
  return { standIn, writes, getToken };
}
const find = (role: string, name: string | RegExp) => screen.findByRole(role, { name }, PATIENT);
const press = async (name: string | RegExp, role = 'button') => userEvent.click(await find(role, name));
const shows = (text: string | RegExp) => screen.findByText(text, {}, PATIENT);
const hasFocus = (text: RegExp) => waitFor(() => expect(document.activeElement?.textContent).toMatch(text), PATIENT);

it('turns an administrator away whom the server refuses', async () => {
  await open('/admin/newsletter/subscribers', ({ next }) => next('/api/newsletter/invites', { status: 403 }));
  await shows(/only available to Plovrin platform administrators/);
  expect(screen.queryByRole('button', { name: 'Export CSV' })).toBeNull();
});

it('releases nothing after a failed save, and only once after a lost answer', async () => {
  const { standIn, writes } = await open('/admin/newsletter/issues/1');
  await press('Resend');
  await find('button', 'Resend to 4');
  await userEvent.type(screen.getByRole('searchbox'), 'BRENWICK{Enter}');
  await press('Clear shown');
  await shows(/3 selected of 4\./);

  standIn.next('PATCH /api/newsletter/issues/1', { status: 409, detail: 'Not saved.' });
  await press('Resend to 3');
  await within(screen.getByRole('dialog')).findByText('Not saved.');
  expect(writes).toEqual(['PATCH /newsletter/issues/1']);

  standIn.next('POST /api/newsletter/issues/1/release', 'lost');
  await press('Resend to 3');
  await shows('Resend queued for 3 subscribers.');
  await find('tab', 'Delivery (3)');
  expect(screen.queryByText('jonas@brenwick.example')).toBeNull();
  expect(writes.filter((write) => write.endsWith('release'))).toHaveLength(1);
});

it('shows what is stored when a campaign may have been released', async () => {
  const { standIn } = await open('/admin/newsletter/issues/1', ({ people }) => {
    for (const issue of newsletterOf(people).issues) issue.status = 'draft';
  });
  await press('Release');
  await find('button', 'Release to 4');
  for (const issue of newsletterOf(standIn.people).issues) issue.status = 'sent';
  standIn.next('/api/newsletter/issues/1/recipients', { status: 500 });
  standIn.next('POST /api/newsletter/issues/1/release', { status: 500 });
  await press('Release to 4');
  await shows(/may have been saved/);
  await press('Cancel');
  await find('button', 'Resend');
});

it.each([
  ['/admin/signups', 'Signups'],
  ['/admin/newsletter/subscribers', 'Subscribers'],
  ['/admin/app-versions', 'iOS versions'],
  ['/admin/newsletter/issues/1', 'Recipients'],
])('%s opens although the server knows little more than ids', async (path, table) => {
  const strip = (field: string, value: unknown) => {
    if (typeof value === 'object' || field === 'id' || field === 'platform') return value;
    return field === 'status' ? '__proto__' : null;
  };
  await open(path, (standIn) => {
    const { fetch } = standIn;
    standIn.fetch = async (ask) => Response.json(JSON.parse(await (await fetch(ask)).text(), strip));
  });
  await find('table', table);
  expect(/.{0,40}(null|undefined|NaN)/.exec(document.body.innerHTML)?.[0]).toBeUndefined();
});

it('sends failed recipients the corrected text that is on the screen', async () => {
  const { standIn } = await open('/admin/newsletter/issues/1', ({ people }) => {
    for (const issue of newsletterOf(people).issues) Object.assign(issue, { status: 'failed', subject: null });
  });
  await userEvent.type(await find('textbox', 'Subject'), 'Corrected');
  await press('Retry failed');
  await shows('Retrying failed recipients in the background.');
  const sent = newsletterOf(standIn.people).issues.find(({ id }) => id === 1);
  expect(sent?.subject).toBe('Corrected');
});

it('opens a campaign for editing when its schedule is cancelled, and stays on that tab during an edit', async () => {
  await open('/admin/newsletter/issues/1');
  await press('Duplicate');
  await find('button', 'Save draft');
  await press('HTML', 'tab');
  await userEvent.type(await find('textbox', 'HTML'), '<html>');
  await press('Schedule…');
  await find('button', 'Schedule for 4');
  fireEvent.change(screen.getByLabelText(/^Send at/), { target: { value: '2999-01-01T09:00' } });
  await press('Schedule for 4');
  await find('tab', 'Delivery (4)');
  await hasFocus(/^Scheduled for .* Cancel schedule to edit again\.$/);
  await press('Cancel schedule');
  await userEvent.click(
    within(await screen.findByRole('alertdialog')).getByRole('button', { name: 'Cancel schedule' }),
  );
  await userEvent.clear(await find('textbox', 'HTML'));
  expect(screen.getByRole('tab', { selected: true }).textContent).toBe('HTML');
});

it('keeps the next address that is typed while one is being added', async () => {
  const { standIn } = await open('/admin/newsletter/subscribers');
  const field = (await find('textbox', 'Add email')) as HTMLInputElement;
  const answer = deferred();
  standIn.next('POST /api/newsletter/subscribers', { after: answer.promise });
  await userEvent.type(field, 'first@x.co{Enter}');
  fireEvent.change(field, { target: { value: 'second@x.co' } });
  answer.resolve();
  await shows(/^Confirmation email sent/);
  expect(field.value).toBe('second@x.co');
});

it('drops a push preview whose audience was changed meanwhile', async () => {
  const { standIn } = await open('/admin/push');
  await userEvent.type(await find('textbox', 'Email'), 'ana@x.co');
  await userEvent.type(screen.getByLabelText('Title'), 'Hi');
  await userEvent.type(screen.getByLabelText('Message'), 'News');
  const answer = deferred<void>();
  standIn.next('/api/admin/push/preview', { after: answer.promise });
  await press('Preview');
  await press('Everyone', 'radio');
  answer.resolve();
  await press('Preview');
  await shows(/of 6 people\?/);
  await press('Send now');
  await find('cell', 'Everyone');
  expect(document.activeElement?.firstElementChild?.role).toBe('status');
});

it('moves the focus between the search for an organization and the chosen one', async () => {
  await open('/admin/push');
  await press(/organization/i, 'radio');
  await userEvent.type(await find('textbox', 'Organization'), 'a');
  await userEvent.click(within(await find('list', 'Organizations')).getAllByRole('button')[0] as HTMLElement);
  await hasFocus(/^Change$/);
  await userEvent.keyboard('{Enter}');
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Organization' }));
});

it('forces only a published version, and unpublishing ends the force', async () => {
  await open('/admin/app-versions');
  const forced = (await find('checkbox', 'Forced update: iOS 1.8')) as HTMLInputElement;
  expect(forced.disabled).toBe(true);
  await press('Published: iOS 1.8', 'checkbox');
  await waitFor(() => expect(forced.disabled).toBe(false));
  await userEvent.click(forced);
  await press('Force update');
  await waitFor(() => expect(forced.checked).toBe(true));
  await press('Published: iOS 1.8', 'checkbox');
  await press('Unpublish');
  await waitFor(() => expect([forced.checked, forced.disabled]).toEqual([false, true]));
});

it('saves a day of the changelog only after its list has been read', async () => {
  await open('/changelog', ({ next }) => next('/api/changelog', { status: 500 }));
  await userEvent.type(await find('textbox', 'What shipped'), '- Faster lists');
  expect(await find('button', 'Save')).toHaveProperty('disabled', true);
  await press('Try again');
  await find('table', 'Changelog');
  await press('Save');
  await find('heading', 'Edit a day');
  await find('cell', 'Faster lists');
});

it('keeps the line that another operator has added to the same day of the changelog', async () => {
  const { getToken } = await open('/changelog');
  const day = localIsoDate(new Date());
  await userEvent.type(await find('textbox', 'What shipped'), 'Mine');
  await find('table', 'Changelog');
  await saveChangelogDay(day, [], ['Theirs'], getToken);
  await press('Save');
  await find('cell', 'Mine Theirs');

  await saveChangelogDay(day, [], ['A third'], getToken);
  const remove = async () => {
    await press('Delete this day');
    await userEvent.click(await screen.findByRole('button', { name: 'Remove' }));
  };
  await remove();
  await shows(/^This day has changed/);
  await remove();
  await find('heading', 'Add a day');
});
