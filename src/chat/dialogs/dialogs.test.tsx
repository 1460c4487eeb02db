import { fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { findBrokenFields } from '../../../tests/broken-fields';
import { deferred } from '../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import type { TokenGetter } from '../../lib/requests/api';
import { listConversations } from '../badge-api';
import { createChannel, hideConversation, openDm } from '../chat-api';
import type { ChatConversation } from '../chat-types';
import { ChatWorkspace } from '../conversations/ChatWorkspace';
import { listMessages, saveMessage, sendMessage, uploadAttachment } from '../message-api';
import { ChatSearchPanel } from './ChatSearchPanel';
import { ForwardMessageDialog } from './ForwardMessageDialog';
import { HiddenConversationsDialog } from './HiddenConversationsDialog';
import { NewChannelDialog } from './NewChannelDialog';
import { NewMessageDialog } from './NewMessageDialog';
import { SavedMessagesDialog } from './SavedMessagesDialog';
import { StartRecordChatPrompt } from './StartRecordChatPrompt';
import { SyncRecordChatPrompt } from './SyncRecordChatPrompt';
import { slackSubjectOf } from './slack-subject';

let standIn: ReturnType<typeof createStandIn>;
let shared: { getToken: TokenGetter; selfId: number; onClose: () => void };
/**
 * One mock serves as the callback of nearly all dialogs. It outlives a test, so its calls must be
 * cleared before the next.
 */
const done = vi.fn();

beforeEach(async () => {
  standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  // The user's id is read from the session, and tests that need a colleague count up from it.
  shared = { getToken, selfId: (await getMe()).user.id, onClose() {} };
  // Without this, the checks for exactly one call would also count calls from earlier tests.
  done.mockClear();
});
afterEach(() => vi.unstubAllGlobals());

/**
 * Waits for the button, so it also works for one that appears only after a load. A string must
 * match the whole name; a pattern may match a part.
 */
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }));
const newChannel = (name: string) =>
  createChannel({ name, topic: '', is_private: false, member_ids: [] }, shared.getToken);
async function post(body: string) {
  const { id } = await newChannel('source');
  return sendMessage({ conversationId: id, clientId: 'one', body }, shared.getToken);
}
/**
 * Nine people, one more than a group message takes, with ids 0 to 8.
 */
const people = Array.from({ length: 9 }, (_, id) => ({ id, name: `Person ${id}`, email: `p${id}@x.co` }));

it('a refused private channel keeps its name, and Enter tries again', async () => {
  render(<NewChannelDialog {...shared} people={[]} onCreated={done} />);
  // Prepared before any typing, so it meets the first request that is really sent.
  standIn.next('POST /api/chat/channels', { status: 422, detail: 'Not now.' });
  await userEvent.click(screen.getByLabelText('Private'));
  // The first Enter comes when the name is only a space and must send nothing. The second, after
  // "launch", gets the refusal.
  await userEvent.type(screen.getByLabelText('Name'), ' {Enter}launch{Enter}');
  expect((await screen.findByRole('alert')).textContent).toBe('Not now.');
  await userEvent.type(screen.getByLabelText('Name'), '{Enter}');
  // Typed as " launch", the name comes back without the space. The privacy chosen before the
  // refusal must have survived as well.
  await vi.waitFor(() =>
    expect(done).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ name: 'launch', is_private: true })),
  );
  expect(await findBrokenFields()).toEqual([]);
});

it('a channel that is created late leaves the dialog alone that was opened meanwhile', async () => {
  const onToast = vi.fn();
  const onOpen = vi.fn();
  const place = { conversationId: null, threadId: null };
  const host = { ...shared, onToast, onOpenConversation: onOpen, onOpenThread: onOpen };
  render(<ChatWorkspace {...place} {...host} people={people} canModerate />);
  await press('New channel');
  await userEvent.type(await screen.findByLabelText('Name'), 'launch');
  // Holds back the server's answer until `resolve` is called, so the dialogs can change while the
  // request is still open.
  const { promise, resolve } = deferred();
  standIn.next('POST /api/chat/channels', { after: promise });
  await press('Create channel');
  // Closes the dialog while its request is under way; the channel is created all the same.
  await press('Cancel');
  await press('New message');
  await userEvent.click(await screen.findByLabelText(/Person 3/));
  resolve();
  await vi.waitFor(() => expect(onToast).toHaveBeenCalledWith('#launch was created.'));
  // The single call to `onOpen` must come from this press. Had the late answer opened the channel
  // by itself, there would be two.
  await press('launch');
  expect(onOpen).toHaveBeenCalledOnce();
  // The tick shows that the second dialog was neither closed nor mounted anew.
  expect(screen.getByLabelText(/Person 3/)).toHaveProperty('checked', true);
});

it('a group message takes eight people, who stay in sight while others are found by address', async () => {
  render(<NewMessageDialog {...shared} people={people} onOpened={done} />);
  // The boxes are collected before the first click. By the ninth the limit is reached and that box
  // is disabled, so its click has no effect.
  for (const box of screen.getAllByRole('checkbox')) await userEvent.click(box);
  expect(screen.getAllByRole('checkbox', { checked: true })).toHaveLength(8);
  // Spaces and capitals must not matter. The text fits only the address of Person 8, the one who
  // is not ticked, so the eight others remain because of their ticks.
  await userEvent.type(screen.getByLabelText('Choose people to message'), ' P8@ ');
  expect(screen.getAllByRole('checkbox', { checked: true })).toHaveLength(8);
  // `getByRole` fails on more than one match, so this also shows that a single unticked person is
  // listed.
  expect(screen.getByRole('checkbox', { checked: false })).toHaveProperty('disabled', true);
});

it('a new message opens a conversation with the person who was chosen', async () => {
  const colleague = { id: shared.selfId + 2, name: 'Ada', email: 'ada@x.co' };
  render(<NewMessageDialog {...shared} people={[colleague]} onOpened={done} />);
  await userEvent.click(screen.getByLabelText(/^Ada/));
  await press('Open conversation');
  // The person who opens the conversation is a member too, although only the colleague was ticked.
  const members = [{ user_id: shared.selfId }, { user_id: colleague.id }];
  // `lastCall` is the list of arguments, hence the array around the expected conversation.
  await vi.waitFor(() => expect(done.mock.lastCall).toMatchObject([{ kind: 'dm', members }]));
});

it('a forward goes only to a conversation in the list, and once when its answer is lost', async () => {
  const message = await post('Proofs are in');
  const target = await newChannel('target');
  // A copy of the target that differs in id and name and is archived, so its absence from the list
  // is due to the archiving.
  const conversations = [target, { ...target, id: 0, name: 'old', archived_at: '2026-01-01' }];
  render(
    <ForwardMessageDialog
      {...shared}
      message={message}
      conversations={conversations}
      sourceTitle="#source"
      onSent={done}
    />,
  );
  expect(screen.queryByText('old')).toBeNull();
  await press('target');
  await userEvent.type(screen.getByLabelText('Add a note (optional)'), 'http://a.co/b_(c)');
  // Hides the chosen row, which must disable Forward although the target is still remembered.
  await userEvent.type(screen.getByLabelText('Forward to'), 'else');
  expect(screen.getByRole('button', { name: 'Forward' })).toHaveProperty('disabled', true);
  // The row returns with its choice intact; the target is not pressed a second time before
  // forwarding.
  await userEvent.clear(screen.getByLabelText('Forward to'));
  // The reply to the coming send goes missing. Forward is pressed only once below, so the repeat
  // has to happen without the person.
  standIn.next(`POST /api/chat/conversations/${target.id}/messages`, 'lost');
  await press('Forward');
  await vi.waitFor(() => expect(done).toHaveBeenCalledWith(target));
  // The expected array has one entry and `toMatchObject` compares array lengths, so a message
  // posted twice would fail here. The pattern also fixes the order: the note, then the quote, then
  // the source line.
  expect(await listMessages(target.id, shared.getToken)).toMatchObject([
    { body: expect.stringMatching(/^http:\/\/a\.co\/b_%28c%29\n> Proofs are in\nForwarded from Ana in #source/) },
  ]);
});

it('saved messages that failed to load can be asked for again, and a long one is cut', async () => {
  // One character above the 160 that are shown whole, so the excerpt is 159 letters and an
  // ellipsis.
  await saveMessage((await post('x'.repeat(161))).id, shared.getToken);
  // Makes the first load fail, which brings up the "Try again" button.
  standIn.next('GET /api/chat/saved', { status: 500 });
  render(<SavedMessagesDialog {...shared} onOpen={done} />);
  await press('Try again');
  await screen.findByText(`${'x'.repeat(159)}…`);
});

it('an unhidden conversation is back on the list', async () => {
  const { id } = await openDm([shared.selfId + 2], shared.getToken);
  await hideConversation(id, shared.getToken);
  render(<HiddenConversationsDialog {...shared} onOpen={done} />);
  await press('Unhide');
  // Waits for the row to leave the dialog's own list; the next line then asks the server for its
  // view.
  await screen.findByText(/^Nothing hidden/);
  expect(await listConversations(shared.getToken)).toContainEqual(expect.objectContaining({ id }));
});

it('the search starts with the given words, and leads to the message', async () => {
  const { id, conversation_id } = await post('The zeppelin has landed');
  // No conversations are passed, so the place in the result must come from the message itself, as
  // "#source".
  render(<ChatSearchPanel {...shared} initialQuery="zeppelin" conversations={[]} people={[]} onOpenResult={done} />);
  await press(/Ana · #source/);
  // The message is not a reply, so the parent is null.
  expect(done).toHaveBeenCalledWith(conversation_id, id, null);
  // Sets the date in one step. No message can be later than this, so the search must come back
  // empty.
  fireEvent.change(screen.getByLabelText('After'), { target: { value: '2999-01-01' } });
  await press('Search');
  await screen.findByText(/^Nothing found/);
  // Emptying the field has to lift the limit, so the same message is found again.
  fireEvent.change(screen.getByLabelText('After'), { target: { value: '' } });
  await press('Search');
  await screen.findByRole('button', { name: /Ana · #source/ });
  // The message was posted without attachments, so this filter leaves it out.
  await userEvent.click(screen.getByLabelText('Has files'));
  await press('Search');
  await screen.findByText(/^Nothing found/);
  expect(await findBrokenFields()).toEqual([]);
});

it('a file that was found leads to its message', async () => {
  const { id: conversationId } = await newChannel('plans');
  const file = await uploadAttachment(conversationId, new File(['x'], 'zeppelin.pdf'), shared.getToken);
  // The body does not contain the search word, so a hit can only come from the file's name.
  const message = { conversationId, clientId: 'one', body: 'Here it is', attachments: [file] };
  const { id } = await sendMessage(message, shared.getToken);
  render(<ChatSearchPanel {...shared} initialQuery="zeppelin" conversations={[]} people={[]} onOpenResult={done} />);
  await press(/^zeppelin\.pdf/);
  // Expects the id of the message, not that of the uploaded file.
  expect(done).toHaveBeenCalledWith(conversationId, id, null);
});

it('a record chat takes in who is ticked, and leaves out whom nobody keeps', async () => {
  // Persons 0 to 2 may join and 3 to 5 may leave, so the two groups share no id.
  const preview = { to_add: people.slice(0, 3), to_remove: people.slice(3, 6) };
  render(<SyncRecordChatPrompt preview={preview} onAnswer={done} />);
  // Everybody to add starts ticked, so this click takes Person 1 out.
  await userEvent.click(screen.getByLabelText('Person 1'));
  // Each person to remove has a "Keep" radio of their own, so the search for it must stay within
  // one group.
  const fates = screen.getByRole('group', { name: 'Person 4' });
  await userEvent.click(within(fates).getByRole('radio', { name: 'Keep' }));
  await press('Update chat');
  // Unticking 1 leaves [0, 2] to add. Of 3, 4 and 5 only 4 is kept, and the two left untouched are
  // removed.
  expect(done).toHaveBeenCalledExactlyOnceWith({ add: [0, 2], remove: [3, 5], keep: [4] });
});

it('only declining a record chat carries the wish not to be asked again', async () => {
  render(<StartRecordChatPrompt people={people} onAnswer={done} />);
  await userEvent.click(screen.getByLabelText(/Person 3/));
  await userEvent.click(screen.getByLabelText(/^Do not ask again/));
  // The mock does not close the prompt, so both buttons can be pressed in one test with the box
  // ticked throughout.
  await press('Start chat and comment');
  await press('Just comment');
  // The first answer carries false despite the ticked box; the second carries true, and null in
  // place of the ticked person.
  expect(done.mock.calls).toEqual([
    [[3], false],
    [null, true],
  ]);
});

// Each row gives a conversation's fields and the values expected of its subject, in property
// order; no subject at all becomes an empty list. The conversation has id 1 and its record id 7,
// so the number shows which of the two was used. An archived channel has no subject, while an
// archived company record still has one.
it.each([
  [{ kind: 'channel', is_private: false }, ['conversation', 1, false]],
  [{ kind: 'channel', archived_at: 'then' }, []],
  [{ kind: 'record', subject_type: 'company', subject_id: 7, archived_at: 'then' }, ['company', 7, true]],
  [{ kind: 'record', subject_type: 'work', subject_id: 7, is_private: false }, ['conversation', 1, true]],
  [{ kind: 'dm' }, []],
])('the Slack subject of %j is %j', (given, subject) =>
  expect(Object.values(slackSubjectOf({ id: 1, ...given } as ChatConversation) ?? {})).toEqual(subject),
);
