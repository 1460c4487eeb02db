import { fireEvent, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../tests/deferred';
import { find, hasFocus, open, press, shows } from '../../tests/open-console';
import { localIsoDate } from '../lib/formats/dates';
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
