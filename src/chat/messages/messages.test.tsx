/*
 * Tests the message list from its pure helpers up to whole rows used by mouse and keyboard. The
 * first tests call the layout, link and card functions directly or render one small component. The
 * later ones go through `show`, which renders a list with mocked actions, and `openMenu`, which
 * reaches the menu as a person would. Tests that replace `fetch` or the timers put them back at
 * their end, because these are shared by the whole file.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { TypedContext, typedBy } from '../../kit/use-typed';
import { messageOf } from '../chat-answers';
import type { ChatMessage, MessageActions } from '../chat-types';
import { ChatAvatar } from './ChatAvatar';
import { listItems } from './list-items';
import { MessageList } from './MessageList';
import { RecordLinkPreviews } from './RecordLinkPreviews';
import { recordCard } from './record-cards';
import { recordLinksOf } from './record-links';

/**
 * Noon in local time on 3 March, as months count from 0. Midnight is therefore 43,200 seconds away
 * on either side.
 */
const NOON = new Date(2026, 2, 3, 12);
/**
 * The author is Bo with id 2, while `selfId` is 1 in these tests, so a message is another person's
 * unless `more` says otherwise.
 */
const message = (id: number, seconds = 0, more: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  conversation_id: 1,
  author_user_id: 2,
  author_name: 'Bo',
  body: `text ${id}`,
  created_at: new Date(NOON.getTime() + seconds * 1000).toISOString(),
  pinned: false,
  mention_all: false,
  ...more,
});

// In the third case the messages stand at 23:59:59 and 00:00:01. Two seconds would group them, but
// the day line between them brings the name back.
test.each([
  ['Today Bo +', [message(1), message(2, 299)], {}],
  ['Today Bo Bo', [message(1), message(2, 300)], {}],
  ['Yesterday Bo Today Bo', [message(1, -43_201), message(2, -43_199)], {}],
  ['Today Bo Bo', [message(1, 0, { deleted_at: NOON.toISOString() }), message(2)], {}],
  ['Today Bo Cy', [message(1), message(2, 0, { author_user_id: 3, author_name: 'Cy' })], {}],
  ['Today Bo New messages Bo +', [message(1), message(2), message(3)], { markNew: true, readAtOpen: 1 }],
  ['Today Bo 2 replies Bo +', [message(1), message(2), message(3)], { thread: true }],
])('lays out %s', (expected, messages, facts) => {
  const items = listItems(messages, { now: NOON, selfId: 1, markNew: false, thread: false, ...facts });
  // Each list becomes one line of text: a dividing line gives its label, a message its author's
  // name, or "+" where the name is left out.
  const sketch = items.map((item) => {
    if (item.kind !== 'message') return item.label;
    return item.showName ? item.message.author_name : '+';
  });
  expect(sketch.join(' ')).toBe(expected);
});

// Several words give the initials of the first and the last, a single word its first two letters.
// What follows an @ does not count, and if nothing is left the avatar shows a question mark.
test.each([
  ['a.b-c d', 'AD'],
  ['abc@x.co', 'AB'],
  ['x', 'X'],
  ['@x', '?'],
])('the avatar of %s reads %s', (name, initials) =>
  expect(render(<ChatAvatar name={name} />).container.textContent).toBe(initials),
);

// `~` stands for the origin of the test page. The cases show that a record linked twice counts
// once, that one link gives one record, and that ids need `live-` and a number above 0. Code
// spans, other paths, other sites and broken addresses give nothing, and a message yields at most
// three records.
test.each([
  ['~/app?invoice=live-1 ~/app/money?invoice=live-1', ['invoice 1']],
  ['> ~/app?expense=17\n- **[x](~/app?bill=live-5&work=live-9)**', ['expense 17', 'bill 5']],
  ['~/app?invoice=42 ~/app?expense=live-1 ~/app?work=live-0 ~/blog?work=live-1 `~/app?work=live-1`', []],
  ['https://elsewhere.example/app?work=live-1 http://[ ', []],
  [[1, 2, 3, 4].map((id) => `~/app?company=live-${id}`).join(' '), ['company 1', 'company 2', 'company 3']],
])('finds the records in %j', (body, records) => {
  const links = recordLinksOf(body.replaceAll('~', window.location.origin));
  expect(links.map(({ type, id }) => `${type} ${id}`)).toEqual(records);
});

test('the card of a record that was read some seconds ago is read again', async () => {
  vi.useFakeTimers();
  const fetch = vi.fn(async () => Response.json({ name: 'Menus' }));
  vi.stubGlobal('fetch', fetch);
  const getToken = async () => 'token';
  const read = () => recordCard({ type: 'work', id: 1, path: '' }, getToken);
  // Both reads start before the first answer is there, so they have to share one request.
  await Promise.all([read(), read()]);
  expect(fetch).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(5000);
  await read();
  expect(fetch).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a record is asked for once in each sign-in, and the next person gets no card of the one before', async () => {
  // The answer repeats the token it was asked with, so a card kept from Ana would show her name in
  // Bo's rendering.
  const fetch = vi.fn(async (_: string, { headers }: RequestInit) =>
    Response.json({ name: `What ${new Headers(headers).get('Authorization')} may see` }),
  );
  vi.stubGlobal('fetch', fetch);
  const body = `${window.location.origin}/app?work=live-1`;
  for (const name of ['Ana', 'Bo']) {
    const getToken = async () => name;
    // Two previews of the same record in one rendering. With two people that makes four cards but
    // only two requests.
    const twice = [1, 2].map((id) => <RecordLinkPreviews key={id} body={body} getToken={getToken} />);
    const { unmount } = render(twice);
    expect(await screen.findAllByText(`What Bearer ${name} may see`)).toHaveLength(2);
    unmount();
  }
  expect(fetch).toHaveBeenCalledTimes(2);
  vi.unstubAllGlobals();
});

test('a linked record opens without a page load, which would cost what is half typed', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ name: 'Shop sign' }));
  render(<RecordLinkPreviews body={`${window.location.origin}/app?work=live-1`} getToken={async () => 'token'} />);
  // `fireEvent.click` returns false when a handler called `preventDefault`, which means that the
  // browser would not load the page.
  const loadsPage = fireEvent.click(await screen.findByRole('link'));
  expect(loadsPage).toBe(false);
  expect(window.location.search).toBe('?work=live-1');
  vi.unstubAllGlobals();
});

/**
 * Renders a list as person 1 and returns the actions, so that a test can look at the mocks or
 * override them through `facts`. By default there is no `onOpenThread`, so the list behaves like
 * an open thread and not like the conversation.
 */
function show(messages: ChatMessage[], facts: Partial<MessageActions> = {}) {
  const actions: MessageActions = {
    selfId: 1,
    getToken: async () => 'token',
    canModerate: false,
    organizationId: 1,
    readOnly: false,
    recordPath: null,
    nameOf: (id) => (id === 1 ? 'Ana' : 'Bo'),
    externalOf: vi.fn(() => null),
    isSaved: () => false,
    onError: vi.fn(),
    onReact: vi.fn(),
    onEdit: vi.fn(async () => true),
    onDelete: vi.fn(),
    onForward: vi.fn(),
    onCopyLink: vi.fn(),
    onCopyText: vi.fn(),
    onTogglePin: vi.fn(),
    onToggleSave: vi.fn(),
    ...facts,
  };
  const list = (shown: ChatMessage[]) => (
    <MessageList messages={shown} pending={[]} onRetry={() => {}} actions={actions} />
  );
  // Each call types as the same person, "ana". The test of the half-typed edit needs this to find
  // its text again after unmounting.
  const { rerender, unmount } = render(list(messages), {
    wrapper: ({ children }) => <TypedContext value={typedBy('ana')}>{children}</TypedContext>,
  });
  return { actions, unmount, showInstead: (next: ChatMessage[]) => rerender(list(next)) };
}

/**
 * The hover has to come first, because a row renders no toolbar until it is reached. `getByRole`
 * fails on several matches, so this works only with a single message on the page.
 */
async function openMenu() {
  await userEvent.hover(screen.getByRole('article'));
  await userEvent.click(screen.getByRole('button', { name: 'More actions' }));
}

test('an arriving message draws only its own row', () => {
  const messages = [message(1), message(2), message(3)];
  const { actions, showInstead } = show(messages);
  // Forgets the calls of the first drawing. The three old messages are passed on as the same
  // objects, so the one call that is left belongs to message 4.
  vi.mocked(actions.externalOf).mockClear();
  showInstead([...messages, message(4)]);
  expect(actions.externalOf).toHaveBeenCalledTimes(1);
});

test('a message that arrives is read out, and neither older ones nor one’s own', () => {
  const { showInstead } = show([message(5)]);
  // Message 4 is new to the list but older than 5, as when earlier messages are loaded, so it must
  // not be read out. Message 7 is the reader's own: it stands in the log, but in a row whose
  // `aria-live` is off.
  showInstead([message(4), message(5), message(6), message(7, 0, { author_user_id: 1 })]);
  const log = screen.getByRole('log');
  expect(log.textContent).toContain('text 6');
  expect(log.textContent).not.toMatch(/text [45]/);
  expect(log.querySelector('[aria-live=off]')?.textContent).toContain('text 7');
});

test('the toolbar of a message is one tab stop', async () => {
  show([message(1), message(2)]);
  const [first, second] = screen.getAllByRole('article');
  await userEvent.tab();
  expect(document.activeElement).toBe(first);
  await userEvent.tab();
  // The second Tab went from the row into its toolbar. From the first button the left arrow goes
  // round to the last one, and the next Tab leaves the toolbar as a whole.
  await userEvent.keyboard('{ArrowLeft}');
  expect(document.activeElement?.getAttribute('aria-label')).toBe('More actions');
  await userEvent.tab();
  expect(document.activeElement).toBe(second);
});

test('markup in a body is drawn, and HTML stays text', () => {
  show([message(1, 0, { body: '<img src=x> [**Terms**](https://a.co)' })]);
  expect(screen.getByRole('link', { name: 'Terms' }).getAttribute('href')).toBe('https://a.co');
  expect(screen.getByRole('article').textContent).toContain('<img src=x>');
});

test('a numbered list keeps the numbers that were written', () => {
  show([message(1, 0, { body: '3. Logo\n4. Menu\n7. Sign' })]);
  const lists = screen.getAllByRole<HTMLOListElement>('list');
  // 3 and 4 follow each other and share a list; the jump to 7 starts a second one, since a list
  // counts on from its `start`.
  expect(lists.map(({ start, textContent }) => [start, textContent])).toEqual([
    [3, 'LogoMenu'],
    [7, 'Sign'],
  ]);
});

test('a message shows whose fields the server has left empty', async () => {
  const attachments = [{ id: 1, filename: 'terms', content_type: null, size: 2048 }];
  const reactions = [{ emoji: '👍', user_ids: null }];
  // `messageOf` has to fill the nulls before anything is drawn: the missing author reads "Someone"
  // and the missing user ids count as 0. Opening the file fails here, and that must reach
  // `onError`.
  const { actions } = show([messageOf({ ...message(1), author_name: null, body: null, attachments, reactions })]);
  expect(screen.getByRole('article').textContent).toContain('Someone');
  await userEvent.click(screen.getByRole('button', { name: '👍 0, react' }));
  await userEvent.click(screen.getByRole('button', { name: /^terms/ }));
  await vi.waitFor(() => expect(actions.onError).toHaveBeenCalled());
});

test.each(['logo.png', 'Open logo.png'])('the link "%s" opens a picture by a new address', async (name) => {
  // Counts the requests and numbers the addresses: the picture is shown from the first, and the
  // click asks for the second.
  let asked = 0;
  vi.stubGlobal('fetch', async () => Response.json({ url: `https://files.x.co/${++asked}` }));
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  show([message(1, 0, { attachments: [{ id: 1, filename: 'logo.png', content_type: 'image/png', size: 2048 }] })]);
  const link = await screen.findByRole<HTMLAnchorElement>('link', { name });
  expect(link.href).toBe('https://files.x.co/1');
  await userEvent.click(link);
  // Browsers block a tab that does not open within the press.
  expect(open.mock.calls[0]).toEqual(['', '_blank']);
  await vi.waitFor(() => expect(open.mock.lastCall?.[0]).toBe('https://files.x.co/2'));
  // A click with Ctrl is left to the browser: nothing prevents it, and no third address is asked
  // for.
  expect(fireEvent.click(link, { ctrlKey: true })).toBe(true);
  expect(asked).toBe(2);
  open.mockRestore();
  vi.unstubAllGlobals();
});

test.each([
  [false, 0],
  [true, 1],
])('with moderation %s, Backspace in the menu of another person’s message deletes %i', async (canModerate, times) => {
  const { actions } = show([message(1)], { canModerate });
  await openMenu();
  expect(screen.queryByRole('menuitem', { name: 'Edit message' })).toBeNull();
  // Meta+C is the browser's own copy command and must not count as the menu's shortcut. Backspace
  // deletes only where the reader may moderate.
  await userEvent.keyboard('{Meta>}c{/Meta}{Backspace}');
  expect(actions.onCopyText).not.toHaveBeenCalled();
  expect(actions.onDelete).toHaveBeenCalledTimes(times);
});

test('an archived conversation takes no reactions', async () => {
  show([message(1, 0, { reactions: [{ emoji: '👍', user_ids: [1, 2] }] })], { readOnly: true });
  await userEvent.hover(screen.getByRole('article'));
  // The one button is the reaction itself, which is disabled. Neither the add button nor, despite
  // the hover, the toolbar is there.
  expect(screen.getAllByRole('button')).toHaveLength(1);
  expect(screen.getByRole('button', { name: '👍 2, remove your reaction' })).toHaveProperty('disabled', true);
});

test('a refused edit stays open, and an accepted one closes', async () => {
  // The first save is refused and any later one accepted.
  const onEdit = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  show([message(1, 0, { author_user_id: 1, body: '*hello*' })], { onEdit });
  await openMenu();
  await userEvent.keyboard('e');
  await screen.findByRole('textbox', { name: 'Edit message' }, { timeout: 30_000 });
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  // The editor writes the emphasis of `*hello*` back with underscores, so even an untouched text
  // can change its marks.
  expect(onEdit.mock.lastCall?.[1]).toBe('_hello_');
  // Lets the refusal arrive first; otherwise the editor would be found open merely because no
  // answer had come yet.
  await act(async () => {});
  // Without the editor, "Save" would be the button that keeps the message for later.
  screen.getByRole('textbox', { name: 'Edit message' });
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  await vi.waitFor(() => expect(screen.queryByRole('textbox')).toBeNull());
});

test('a half-typed edit is open again when its writer comes back to the conversation, and there alone', async () => {
  const messages = [message(1, 0, { author_user_id: 1, body: 'hello' })];
  const { unmount } = show(messages);
  const editor = () => screen.findByRole('textbox', { name: 'Edit message' }, { timeout: 30_000 });
  await openMenu();
  await userEvent.keyboard('e');
  await editor();
  await userEvent.keyboard('{Control>}a{/Control}');
  // The whole text is selected, so the paste replaces "hello".
  await userEvent.paste('hello and more');
  unmount();
  // Without `onOpenThread` and without a parent, the message is the head of a thread, where a
  // waiting edit does not open by itself. The later `show` passes `onOpenThread` and so stands for
  // the conversation, where it does.
  const thread = show(messages);
  expect(screen.queryByRole('textbox')).toBeNull();
  thread.unmount();
  const { actions } = show(messages, { onOpenThread: vi.fn() });
  expect((await editor()).textContent).toContain('and more');
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  expect(vi.mocked(actions.onEdit).mock.lastCall?.[1]).toContain('and more');
  await vi.waitFor(() => expect(screen.queryByRole('textbox')).toBeNull());
});
