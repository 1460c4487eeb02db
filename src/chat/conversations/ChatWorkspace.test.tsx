import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import type { TokenGetter } from '../../lib/requests/api';
import { ChatWorkspace } from './ChatWorkspace';

let standIn: ReturnType<typeof createStandIn>;
beforeEach(() => {
  standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
});
afterEach(() => vi.unstubAllGlobals());

/** The chat inside a place that it can change. */
function Place({ selfId, getToken }: { selfId: number; getToken: TokenGetter }) {
  const [conversationId, onOpenConversation] = useState<number | null>(null);
  const [threadId, onOpenThread] = useState<number | null>(null);
  const place = { conversationId, threadId, onOpenConversation, onOpenThread, openAtMessageId: null };
  return <ChatWorkspace {...{ selfId, getToken, ...place }} people={[]} canModerate onToast={() => {}} />;
}

async function open() {
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  render(<Place selfId={(await getMe()).user.id} getToken={getToken} />);
}
const row = (name: string) => screen.findByRole('button', { name });

it('a conversation that is opened by Enter puts the focus into its field, and one that is pressed does not', async () => {
  await open();
  const field = () => screen.findByRole('textbox', { name: 'Message' });
  await userEvent.click(await row('general'));
  await field();
  expect(document.activeElement).toBe(await row('general'));
  await userEvent.keyboard('{Enter}');
  expect(document.activeElement).toBe(await field());
  (await row('billing')).focus();
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(async () => expect(document.activeElement).toBe(await field()));
});
