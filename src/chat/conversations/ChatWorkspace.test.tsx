import { act, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { deferred } from '../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import type { TokenGetter } from '../../lib/requests/api';
import { listConversations, listReplies } from '../badge-api';
import { archiveChannel, leaveChannel } from '../chat-api';
import { dispatchChatEvent } from '../chat-events';
import { editMessage, listMessages, pinMessage, sendMessage } from '../message-api';
import { ChatWorkspace } from './ChatWorkspace';
import type { JumpTarget } from './chat-state';

let standIn: ReturnType<typeof createStandIn>;
beforeEach(() => {
  standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
});
afterEach(() => vi.unstubAllGlobals());

/** The chat inside a place that it can change. */
function Place(props: { selfId: number; getToken: TokenGetter; openAt?: JumpTarget; outsider?: boolean }) {
  const [conversationId, onOpenConversation] = useState<number | null>(null);
  const [threadId, onOpenThread] = useState<number | null>(null);
  const place = { conversationId, threadId, onOpenConversation, onOpenThread };
  return <ChatWorkspace {...props} {...place} people={[]} canModerate onToast={() => {}} />;
}

async function open() {
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const selfId = (await getMe()).user.id;
  const id = (await listConversations(getToken)).find(({ name }) => name === 'general')?.id ?? 0;
  // Each sign-in has a token getter of its own.
  const show = () => render(<Place selfId={selfId} getToken={() => getToken()} />);
  return { id, selfId, getToken, show, ...show() };
}
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }));
const field = () => screen.findByRole('textbox', { name: 'Message' }, { timeout: 30_000 });
/** Tells of a change in a conversation as the live line does. */
const tell = (type: string, conversation_id: number, more = {}) =>
  act(async () => dispatchChatEvent({ type, organization_id: 1, conversation_id, ...more }));

it('a conversation that is opened by Enter puts the focus into its field, and one that is pressed does not', async () => {
  await open();
  await press('general');
  await field();
  const row = (name: string) => screen.getByRole('button', { name });
  expect(document.activeElement).toBe(row('general'));
  await userEvent.keyboard('{Enter}');
  expect(document.activeElement).toBe(await field());
  row('billing').focus();
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(async () => expect(document.activeElement).toBe(await field()));
});

it('lists the chats of clients and projects too', async () => {
  await open();
  await screen.findByRole('button', { name: /^Marrowick Hotels/ });
  screen.getByRole('button', { name: /^Wayfinding for three hotels/ });
});

it('a message that was not sent is still there after another section or a new sign-in, and marked in the rail', async () => {
  const { id, show, unmount } = await open();
  await press('general');
  await userEvent.click(await field());
  await userEvent.paste('We take the offer.');
  standIn.next(`POST /api/chat/conversations/${id}/messages`, { status: 500 });
  await userEvent.keyboard('{Enter}');
  await screen.findByText(/^Not sent/);
  unmount();
  show();
  await press('general Not sent');
  await press('Retry');
  await screen.findByRole('button', { name: 'general' });
  await vi.waitFor(() => expect(screen.queryByText('Sending…')).toBeNull());
  screen.getByText('We take the offer.');
});

it('a reply that was not sent is shown in the conversation while its thread is closed', async () => {
  const { id, getToken } = await open();
  const { id: parentId } = await sendMessage({ conversationId: id, clientId: 'one', body: 'Which room?' }, getToken);
  await sendMessage({ conversationId: id, clientId: 'two', body: 'Room 4', parentId }, getToken);
  await press('general');
  await press(/^1 reply/);
  const thread = within(await screen.findByRole('region', { name: 'Thread' }));
  await userEvent.click(await thread.findByRole('textbox', { name: 'Message' }, { timeout: 30_000 }));
  await userEvent.paste('Room 5 now');
  standIn.next(`POST /api/chat/conversations/${id}/messages`, { status: 500 });
  await userEvent.keyboard('{Enter}');
  await thread.findByText(/^Not sent/);
  expect(screen.getAllByText('Room 5 now')).toHaveLength(1);
  await press('Close thread');
  screen.getByText(/^Reply not sent/);
  await press('Retry');
  await vi.waitFor(() => expect(screen.queryByText('Room 5 now')).toBeNull());
  expect((await listReplies(parentId, getToken)).replies.at(-1)?.body).toBe('Room 5 now');
});

it('an open thread shows the replies that were missed while the line was broken', async () => {
  const { id, getToken } = await open();
  const { id: parentId } = await sendMessage({ conversationId: id, clientId: 'one', body: 'Which room?' }, getToken);
  await sendMessage({ conversationId: id, clientId: 'two', body: 'Room 4', parentId }, getToken);
  await press('general');
  await press(/^1 reply/);
  await screen.findByText('Room 4');
  await sendMessage({ conversationId: id, clientId: 'three', body: 'Room 5 now', parentId }, getToken);
  await tell('resync', id);
  await screen.findByText('Room 5 now');
});

it('a notice about a message opens its conversation there, also while the chat is open', async () => {
  const { id, selfId, getToken, rerender } = await open();
  const { id: messageId } = await sendMessage({ conversationId: id, clientId: 'one', body: 'Room 4' }, getToken);
  await press('general');
  await screen.findByText('Room 4');
  rerender(<Place selfId={selfId} getToken={getToken} openAt={{ conversationId: id, messageId }} />);
  await press('Back to latest');
});

it('a message arrives with all its files, also from a device that reports no types', async () => {
  const { id, getToken } = await open();
  await press('general');
  await userEvent.click(await field());
  const names = ['plan.pdf', 'prices.csv', 'logo.png'];
  const files = names.map((name) => new File(['x'], name));
  await userEvent.upload(screen.getByLabelText('Attach files', { selector: 'input' }), files);
  const send = screen.getByRole('button', { name: 'Send' });
  await vi.waitFor(() => expect(send).toHaveProperty('disabled', false));
  await userEvent.click(send);
  await vi.waitFor(() => expect(screen.queryByText('Sending…')).toBeNull());
  const attachments = (await listMessages(id, getToken)).at(-1)?.attachments;
  expect(attachments?.map(({ filename }) => filename)).toEqual(names);
  expect(attachments?.map(({ content_type }) => content_type)).toEqual(['application/pdf', 'text/csv', 'image/png']);
});

it('a conversation is muted and heard again', async () => {
  await open();
  await press('general');
  await press('Details');
  await press('Mute notifications');
  await press('Unmute');
  await screen.findByRole('button', { name: 'Mute notifications' });
});

it('a conversation that is pinned in the rail changes neither the open one nor the others', async () => {
  await open();
  await press('general');
  await screen.findByRole('region', { name: 'Conversation general' });
  const row = within(screen.getByRole('button', { name: 'billing' }).closest('li') as HTMLElement);
  await userEvent.click(row.getByRole('button', { name: 'Pin to top of list' }));
  expect(await screen.findAllByRole('button', { name: 'Unpin from top of list' })).toHaveLength(1);
  screen.getByRole('region', { name: 'Conversation general' });
});

it('takes no more messages in a channel that a colleague has archived', async () => {
  const { id, getToken } = await open();
  await press('general');
  await field();
  await archiveChannel(id, getToken);
  await tell('conversation.archived', id);
  await screen.findByText(/^This channel is archived/);
  expect(screen.queryByRole('textbox', { name: 'Message' })).toBeNull();
});

it('somebody from outside can’t call everybody in a channel', async () => {
  const { selfId, getToken, rerender } = await open();
  await press('general');
  await userEvent.click(await field());
  await userEvent.paste('@chan');
  expect(screen.getAllByRole('option')).toHaveLength(1);
  rerender(<Place selfId={selfId} getToken={getToken} outsider />);
  expect(screen.queryByRole('option')).toBeNull();
});

it('keeps what is being typed while the history fails to load', async () => {
  const { id } = await open();
  const { promise, resolve } = deferred();
  const ask = fetch;
  vi.stubGlobal('fetch', async (path: string, options?: RequestInit) => {
    if (path !== `/chat/conversations/${id}/messages`) return ask(path, options);
    await promise;
    return Response.json({}, { status: 500 });
  });
  await press('general');
  await userEvent.click(await field());
  await userEvent.paste('We take');
  resolve();
  await screen.findByRole('button', { name: 'Try again' });
  await userEvent.paste(' the offer.');
  expect((await field()).textContent).toBe('We take the offer.');
});

it('shows the pinned messages as they are now, and a conversation that one has left only after “Join channel”', async () => {
  const { id, getToken } = await open();
  const sent = await sendMessage({ conversationId: id, clientId: 'one', body: 'Room 4' }, getToken);
  await sendMessage({ conversationId: id, clientId: 'two', body: 'Bring chairs', parentId: sent.id }, getToken);
  const older = await pinMessage(sent.id, getToken);
  await press('general');
  await press(/^1 reply/);
  await screen.findByText('Bring chairs');
  await press('Pinned');
  await screen.findByText('Room 4', { selector: 'li p' });
  await tell('message.updated', id, { message: await editMessage(sent.id, 'Room 5', getToken) });
  await screen.findByText('Room 5', { selector: 'li p' });
  await tell('message.updated', id, { message: older });
  screen.getByText('Room 5', { selector: 'li p' });

  await leaveChannel(id, getToken);
  await tell('conversation.left', id);
  await screen.findByRole('button', { name: 'Join channel' });
  expect(screen.queryByText('Bring chairs')).toBeNull();
  expect(screen.queryByRole('region', { name: 'Thread' })).toBeNull();
  await press('Join channel');
  await screen.findByText('Bring chairs');
});
