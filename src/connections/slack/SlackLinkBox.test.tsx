import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { listMembers } from '../../team/member-list';
import { listWorks } from '../../work/work-list';
import { getSlackLink, getSlackMembership, linkSlackChannel } from './link-api';
import { SlackLinkBox } from './SlackLinkBox';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

const press = async (name: string | RegExp, role = 'button') =>
  userEvent.click(await screen.findByRole(role, { name }));
async function choose(field: string, option: string) {
  await press(field);
  await press(option, 'option');
}

async function open() {
  const standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const id = (await listWorks(getToken))[0]?.id ?? 0;
  render(
    <AuthContext value={{ getToken, me: await getMe() } as unknown as AuthContextValue}>
      <SlackLinkBox subjectType="work" subjectId={id} />
    </AuthContext>,
  );
  return { standIn, id, getToken };
}

it('invites only the people whom it has shown, with the role that was chosen', async () => {
  const { standIn, id, getToken } = await open();
  await choose('Existing Slack channel', '🔒 print-partners');
  await press('Link');
  await press(/^Invite them to Plovrin/, 'radio');
  const invite = await screen.findByRole('button', { name: 'Continue' });
  expect(invite).toHaveProperty('disabled', true);
  await choose('Invite role', 'Business');

  const { fetch } = standIn;
  const later = { slack_user_id: 'U901', name: 'Ida Berg', email: 'ida@printworks.example' };
  const shown = await getSlackMembership('work', id, getToken, 'C4');
  standIn.fetch = async (ask) =>
    ask.method === 'GET' && ask.url.includes('/membership')
      ? Response.json({ ...shown, slack_only: [...shown.slack_only, later] })
      : fetch(ask);
  await userEvent.click(invite);
  await screen.findByText(/^This list of people has changed/);
  within(screen.getByRole('list', { name: 'In Slack, not in Plovrin' })).getByText(/Ida Berg/);
  expect(await getSlackLink('work', id, getToken)).toBeNull();
  await userEvent.click(invite);
  await screen.findByRole('link', { name: '#print-partners' });
  const invited = (await listMembers(getToken)).find(({ display_name }) => display_name === 'Remy Sato');
  expect(invited?.role).toBe('Business');
});

it('offers a project no channel that everybody in Slack can read', async () => {
  await open();
  await press('Existing Slack channel');
  await screen.findByRole('option', { name: '🔒 studio-team' });
  expect(screen.queryByRole('option', { name: '#general' })).toBeNull();
});

it.each([
  ['studio-team', 'Link'],
  ['print-partners', 'Continue'],
])('shows the channel that a colleague has linked before #%s replaces it', async (channel, last) => {
  const { id, getToken } = await open();
  await choose('Existing Slack channel', `🔒 ${channel}`);
  if (last === 'Continue') {
    await press('Link');
    await press('Force link anyway', 'radio');
    await press('Continue…');
  }
  await linkSlackChannel('work', id, null, getToken);
  await press(last);
  await screen.findByText(/^The linked Slack channel has changed/);
  await press('Unlink');
  await userEvent.click(screen.getAllByRole('button', { name: 'Unlink' }).at(-1) as HTMLElement);
  await waitFor(async () => expect(await getSlackLink('work', id, getToken)).toBeNull());
});
