import { fireEvent, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { earlyAccessOf } from '../../stand-in/api/site/early-access.ts';
import { deferred } from '../../tests/deferred';
import { find, hasFocus, open, press, shows } from '../../tests/open-console';
import { localIsoDate } from '../lib/formats/dates';
import { apiGet } from '../lib/requests/api';
import { saveChangelogDay } from './changelog/changelog-api';

vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
vi.setConfig({ testTimeout: 30_000 });

it('turns an administrator away whom the server refuses', async () => {
  await open('/admin/newsletter/subscribers', ({ next }) => next('/api/newsletter/invites', { status: 403 }));
  await shows(/only available to Plovrin platform administrators/);
  expect(screen.queryByRole('button', { name: 'Export CSV' })).toBeNull();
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

it('keeps an address that the server has refused, and the next one that is typed while one is being added', async () => {
  const { standIn } = await open('/admin/newsletter/subscribers');
  const field = (await find('textbox', 'Add email')) as HTMLInputElement;
  standIn.next('POST /api/newsletter/subscribers', { status: 500, detail: 'Not added.' });
  await userEvent.type(field, 'first@x.co{Enter}');
  await shows('Not added.');
  const answer = deferred();
  standIn.next('POST /api/newsletter/subscribers', { after: answer.promise });
  await userEvent.type(field, '{Enter}');
  fireEvent.change(field, { target: { value: 'second@x.co' } });
  answer.resolve();
  await shows(/^Confirmation email sent/);
  expect(field.value).toBe('second@x.co');
});

it('lists the subscribers of the chosen status, and says when they could not be exported', async () => {
  const { standIn } = await open('/admin/newsletter/subscribers');
  await find('cell', 'mira@orvelle.example');
  await press('Status');
  await press('Unsubscribed', 'option');
  await find('cell', 'tess@farrowby.example');
  expect(screen.queryByRole('cell', { name: 'mira@orvelle.example' })).toBeNull();
  standIn.next('/api/newsletter/subscribers.csv', { status: 500 });
  await press('Export CSV');
  await shows('Could not download the subscriber list');
});

it('reads out how each sync of the subscribers has ended, also when it ends like the last one', async () => {
  const { standIn } = await open('/admin/newsletter/subscribers');
  await press('Sync MailerSend');
  expect((await screen.findByRole('alert')).textContent).toMatch(/^Synced MailerSend unsubscribes: 0 updated/);
  const answer = deferred();
  standIn.next('POST /api/newsletter/subscribers/sync-mailersend', { after: answer.promise });
  await waitFor(() =>
    expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Sync MailerSend' }).disabled).toBe(false),
  );
  await press('Sync MailerSend');
  expect(screen.queryByRole('alert')).toBeNull();
  answer.resolve();
  await screen.findByRole('alert');
});

it('makes an invite link under its label, and copies that link', async () => {
  await open('/admin/newsletter/subscribers');
  await userEvent.type(await find('textbox', 'Label (optional)'), 'Friends');
  await press('Create');
  await shows('Friends');
  const writeText = vi.spyOn(navigator.clipboard, 'writeText');
  await press('Copy');
  expect(writeText).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('?invite='));
});

it('takes only the removed signup out of the list', async () => {
  await open('/admin/signups', ({ people }) => {
    const { signups } = earlyAccessOf(people);
    for (const id of [2, 3]) signups.push({ ...signups[0], id, email: `visitor${id}@x.co` } as (typeof signups)[0]);
  });
  await press('More actions for visitor2@x.co');
  await press('Remove', 'menuitem');
  await press('Remove');
  await shows('2 signups');
  expect(screen.queryByText('visitor2@x.co')).toBeNull();
});

it('takes only the deleted campaign out of the list', async () => {
  await open('/admin/newsletter/issues');
  await find('link', /^From a signed contract/);
  await userEvent.click(screen.getAllByRole('button', { name: 'Delete' }).at(-1) as HTMLElement);
  await userEvent.click(within(await screen.findByRole('alertdialog')).getByRole('button', { name: 'Delete' }));
  await shows('1 campaign');
  await find('link', /^Let vendors send/);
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

it('sends a push to the chosen organization and platforms, with its link and to the bell', async () => {
  const { getToken } = await open('/admin/push');
  await press(/organization/i, 'radio');
  await userEvent.type(await find('textbox', 'Organization'), 'a');
  const [organization] = within(await find('list', 'Organizations')).getAllByRole('button');
  const name = organization?.firstElementChild?.textContent;
  await userEvent.click(organization as HTMLElement);
  await press('Android', 'checkbox');
  await userEvent.type(screen.getByLabelText('Title'), 'Hi');
  await userEvent.type(screen.getByLabelText('Message'), 'News');
  await userEvent.type(screen.getByLabelText(/^Link/), '/app/money');
  await press('Also add it to their bell', 'checkbox');
  await press('Preview');
  await shows(/^Test mode/);
  await press('Send now');
  const row = await find('row', new RegExp(`${name} and the bell`));
  expect(row.textContent).toMatch(/iOS devices? and \d+ browsers/);
  const { items } = await apiGet<{ items: object[] }>('/notifications', getToken);
  expect(items).toContainEqual(expect.objectContaining({ title: 'Hi', body: 'News', url: '/app/money' }));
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

it('lists a new version with its notes and download link', async () => {
  await open('/admin/app-versions');
  await press('Platform');
  await press('Android', 'option');
  await userEvent.type(screen.getByLabelText('Version'), '1.9');
  await userEvent.type(screen.getByLabelText(/^Notes/), 'Faster lists');
  await userEvent.type(screen.getByLabelText('Download link'), 'https://x.co/a.apk');
  await press('Add version');
  await find('cell', 'Faster lists https://x.co/a.apk');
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
  for (const answer of ['Cancel', 'Unpublish']) {
    await press('Published: iOS 1.8', 'checkbox');
    await press(answer);
  }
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
