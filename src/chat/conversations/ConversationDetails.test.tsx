/*
 * Checks which Slack channels the Integrations tab asks for. Each case renders the details with a
 * stubbed fetch that records the paths, opens the list of existing channels, and looks at the end
 * of the last path asked for.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import type { ChatConversation } from '../chat-types';
import { ConversationDetails } from './ConversationDetails';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
afterEach(() => vi.unstubAllGlobals());

// The last column is the expected private_only value. The client row has no is_private of its own,
// so it is true through its company subject alone.
it.each([
  ['a public channel', { kind: 'channel' }, false],
  ['a private channel', { kind: 'channel', is_private: true }, true],
  ['a client', { kind: 'record', subject_type: 'company', subject_id: 7 }, true],
])('whether %s is mirrored to private Slack channels only', async (_, facts, isPrivateOnly) => {
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (path: string) => {
    asked.push(path);
    if (path.includes('/channels')) return Response.json([]);
    // A null link together with a connected account that can manage leads to the offer of an
    // existing channel.
    return Response.json(path.includes('/links/') ? null : { connected: true, can_manage: true });
  });
  // The facts are spread last, so that a case can override the defaults, such as is_private.
  const conversation = {
    id: 1,
    is_private: false,
    members: [],
    member_count: 0,
    ...facts,
  } as unknown as ChatConversation;
  const ignored = { onClose() {}, onManage() {}, onToggleMute() {}, onTogglePin() {} };
  render(
    <AuthContext value={{ getToken: async () => 'token' } as unknown as AuthContextValue}>
      <ConversationDetails conversation={conversation} {...ignored} />
    </AuthContext>,
  );
  await userEvent.click(screen.getByRole('button', { name: 'Integrations' }));
  await userEvent.click(await screen.findByRole('button', { name: 'Existing Slack channel' }));
  await vi.waitFor(() => expect(asked.at(-1)).toMatch(new RegExp(`private_only=${isPrivateOnly}$`)));
});
