/*
 * Drives the composer through the rendered page by pasting, pressing keys and dropping files, and
 * checks what reaches `onSend`: the markup, the ids of the people told and the attachments.
 * Mentions are tested both as picked suggestions and as names typed by hand. The store of unsent
 * text is new for each test but shared by the composers that one test mounts, so a draft can
 * outlive an unmount without leaking into the next test. One table of cases checks `webAddress` by
 * itself.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ComponentProps, ReactNode } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { createTyped, TypedContext } from '../../kit/use-typed';
import { ApiError } from '../../lib/requests/api-error';
import { type MentionMember, MentionMembersContext } from '../../records/comments/mention-members';
import type { ChatAttachment } from '../chat-types';
import { ChatComposer } from './ChatComposer';
import { webAddress } from './web-address';

/**
 * The `wrapper` reads this variable when it renders, so composers opened one after the other in a
 * test find the same drafts.
 */
let typed: ReturnType<typeof createTyped>;
beforeEach(() => {
  typed = createTyped();
});
const wrapper = ({ children }: { children: ReactNode }) => <TypedContext value={typed}>{children}</TypedContext>;

/**
 * Waits for the text box, which can appear well after the first render, and clicks it, because
 * `userEvent.paste` and `userEvent.keyboard` act on whatever has the focus. `colleagues` are known
 * by name but are not among the `people` whom a message can tell.
 */
async function open(props: Partial<ComponentProps<typeof ChatComposer>> = {}, colleagues: MentionMember[] = []) {
  const onSend = vi.fn();
  const { unmount } = render(
    <MentionMembersContext value={colleagues}>
      <ChatComposer name="a" placeholder="Message" onSend={onSend} {...props} />
    </MentionMembersContext>,
    { wrapper },
  );
  const area = await screen.findByRole('textbox', { name: 'Message' }, { timeout: 30_000 });
  await userEvent.click(area);
  return { onSend, area, unmount };
}
const sendButton = () => screen.getByRole<HTMLButtonElement>('button', { name: 'Send' });

test.each([
  [' a.co/x ', 'https://a.co/x'],
  ['HTTP://localhost:3000/a', 'HTTP://localhost:3000/a'],
  ['localhost:3000', null],
  ['mailto:a@b.co', null],
  ['intranet', null],
  ['', null],
])('the typed link %j gives %j', (typed, address) => expect(webAddress(typed)).toBe(address));

test('of two people with one name, the chosen one is told, and the name is not read as HTML', async () => {
  const onTyping = vi.fn();
  // Both carry the same name, so the text alone cannot tell 7 from 8; the pick has to be
  // remembered.
  const people = [7, 8].map((id) => ({ id, name: '<b>Hal</b>' }));
  const { onSend, area } = await open({ people, allowEveryone: true, onTyping });
  await userEvent.paste('Hi @h');
  // The two people and one of the two names for everyone.
  expect(screen.getAllByRole('option')).toHaveLength(3);
  // ArrowUp on the first option wraps to the last and ArrowDown wraps back, so Enter takes person
  // 7. If the list stopped at its ends, ArrowDown would reach person 8.
  await userEvent.keyboard('{ArrowUp}{ArrowDown}{Enter}');
  expect(onSend).not.toHaveBeenCalled();
  await userEvent.keyboard('{Enter}');
  expect(onSend).toHaveBeenCalledExactlyOnceWith('Hi @<b>Hal</b>', [7], []);
  expect(onTyping).toHaveBeenCalled();
  expect(area.textContent).toBe('');
});

// The clipboard holds HTML, plain text and a file at once. HTML with text in it wins and the file
// is ignored; with no text in the HTML, the file is uploaded and the body stays empty. The plain
// text, an address, must not turn up in either case.
test.each([
  [
    'rows of a sheet',
    '<table><tr><td>2</td><td>1,200</td></tr><tr><td></td><td style="font-weight: bold">Sum</td></tr></table>',
    '2 1,200\n**Sum**',
  ],
  [
    'a mail that is laid out in tables',
    '<table><tr><td><p>Hi</p><table><tr><td><ol start="3"><li>Logo</li></ol></td><td><p>Bye</p></td></tr></table></td></tr></table>',
    'Hi\n3. Logo\nBye',
  ],
  ['a picture', '<img src="https://a.co/x.png">', null],
  ['a file', '', null],
])('%s arrives as it was copied, with a picture beside it', async (_, html, expected) => {
  const picture: ChatAttachment = { id: 3, filename: 'image.png', content_type: 'image/png', size: 1 };
  const { onSend, area } = await open({ onUpload: async () => picture });
  const data = new Map([
    ['text/html', html],
    ['text/plain', 'https://a.co/x.png'],
  ]);
  const getData = (type: string) => data.get(type) ?? '';
  fireEvent.paste(area, { clipboardData: { getData, files: [new File(['x'], picture.filename)] } });
  // In the picture cases Send stays disabled until the upload has ended.
  await vi.waitFor(() => expect(sendButton().disabled).toBe(false));
  await userEvent.click(sendButton());
  expect(onSend).toHaveBeenCalledExactlyOnceWith(expected ?? '', [], expected === null ? [picture] : []);
});

test.each([
  ['taken out again', '{Control>}a{/Control}', 'Never mind', []],
  ['completed to that of a colleague', '', 'Ott, are you there?', []],
  ['followed by a letter', '{Backspace}', 's draft is good', [7]],
])('somebody who was picked, and whose name is then %s: tells %j', async (_, keys, typed, told) => {
  const { onSend } = await open({ people: [{ id: 7, name: 'Hal' }] }, [
    { id: '8', name: 'Hal Ott', email: 'ott@x.co' },
  ]);
  await userEvent.paste('@h');
  await userEvent.keyboard(`{Enter}${keys}`);
  await userEvent.paste(typed);
  await userEvent.keyboard('{Enter}');
  expect(onSend).toHaveBeenCalledExactlyOnceWith(expect.stringContaining(typed), told, []);
});

test.each([
  ['@Omar can you look?', [1]],
  ['Thanks, **@omar**.', [1]],
  ['@Ann Lee has a cold, and @Anna is away', []],
  ['@Ana Ruiz knows', [3]],
  ['@Kim, which one?', []],
  ['@Liam O’Brien has the key', [7]],
  ['Write to me@omar.com or x.com/@omar, and run `@Omar` or\n```\n@Omar\n```', []],
])('%j, typed without taking a suggestion, tells %j', async (text, told) => {
  const names = ['Omar', 'Ann', 'Ana Ruiz', 'Ana', 'Kim', 'kim', "Liam O'Brien"];
  const colleague = { id: '9', name: 'Ann Lee', email: 'ann@x.co' };
  const { onSend } = await open({ people: names.map((name, at) => ({ id: at + 1, name })) }, [colleague]);
  await userEvent.paste(text);
  // The button is clicked because Enter could take an open suggestion.
  await userEvent.click(sendButton());
  expect(onSend).toHaveBeenCalledExactlyOnceWith(text, told, []);
});

test('a mention finds a name whose letters are stored in another form', async () => {
  // NFD stores "ö" as an "o" and a separate mark, which a plain comparison with the typed letter
  // would miss.
  await open({ people: [{ id: 7, name: 'Jörg'.normalize('NFD') }] });
  await userEvent.paste('@jör');
  expect(screen.getAllByRole('option')).toHaveLength(1);
});

test('Enter sends nothing while an input method composes, nor a draft that is too long', async () => {
  const { onSend, area } = await open();
  // Exactly `MAX_MESSAGE` characters can still be sent, so only the composing flag holds back the
  // first Enter. One more "x" makes 8001, and then the length holds back the second.
  await userEvent.paste('x'.repeat(8000));
  expect(sendButton().disabled).toBe(false);
  fireEvent.keyDown(area, { key: 'Enter', isComposing: true });
  await userEvent.paste('x');
  screen.getByText(/· too long to send/);
  await userEvent.keyboard('{Enter}');
  expect(onSend).not.toHaveBeenCalled();
});

test('ten of twelve dropped files upload, and the others are named; sending waits for them and leaves out the failed one', async () => {
  // Files 1 to 9 hang until `finish` is called, while file 0 fails at once.
  let finish = () => {};
  const slow = new Promise<void>((resolve) => {
    finish = resolve;
  });
  const onUpload = vi.fn(async ({ name }: File): Promise<ChatAttachment> => {
    if (name === '0') throw new ApiError(422, 'Too large');
    await slow;
    return { id: Number(name), filename: name, content_type: '', size: 1 };
  });
  const { onSend } = await open({ onUpload });
  // With text in the box, only the running uploads can keep Send disabled further down.
  await userEvent.paste('Files');
  const files = Array.from({ length: 12 }, (_, at) => new File(['x'], String(at)));
  fireEvent.drop(sendButton(), { dataTransfer: { types: ['Files'], files } });
  await screen.findByText(/Too large/);
  expect(onUpload).toHaveBeenCalledTimes(10);
  screen.getByText('A message takes 10 files. Left out: 10, 11.');
  expect(sendButton().disabled).toBe(true);
  // File 1 is removed while it is still uploading, and its late answer must not bring it back. Of
  // the ten accepted, 0 failed and 1 is gone, which leaves 2 to 9.
  await userEvent.click(screen.getByRole('button', { name: 'Remove 1' }));
  finish();
  await vi.waitFor(() => expect(sendButton().disabled).toBe(false));
  await userEvent.click(sendButton());
  expect(onSend.mock.lastCall?.[2].map(({ id }: ChatAttachment) => id)).toEqual([2, 3, 4, 5, 6, 7, 8, 9]);
  expect(screen.queryByRole('list', { name: 'Files to send' })).toBeNull();
  expect(screen.queryByText(/Left out/)).toBeNull();
});

test('an unsent message waits for its writer, with the people it names and the files that have come meanwhile', async () => {
  const people = [{ id: 7, name: 'Hal' }];
  const file: ChatAttachment = { id: 3, filename: 'plan.pdf', content_type: '', size: 1 };
  // Resolved by hand after the first composer is gone, so the file arrives while no composer with
  // its name is mounted.
  const uploaded = deferred<ChatAttachment>();
  const first = await open({ people, onUpload: () => uploaded.promise });
  await userEvent.paste('**Look**, @h');
  // The first Enter takes the suggestion; the two with Shift break the line and send nothing.
  await userEvent.keyboard('{Enter}{Shift>}{Enter}{Enter}{/Shift}Soon');
  fireEvent.drop(sendButton(), { dataTransfer: { types: ['Files'], files: [new File(['x'], 'plan.pdf')] } });
  first.unmount();
  // A composer with another name comes in between and must not disturb the draft of "a".
  (await open({ name: 'b' })).unmount();
  uploaded.resolve(file);
  const { onSend, area } = await open({ people });
  expect(area.textContent).toContain('Look');
  // The placeholder must not lie over the restored text.
  expect(screen.queryByText('Message')).toBeNull();
  await userEvent.click(sendButton());
  expect(onSend).toHaveBeenCalledExactlyOnceWith('**Look**, @Hal \n\nSoon', [7], [file]);
  expect(area.textContent).toBe('');
});
