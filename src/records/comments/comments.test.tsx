import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { type DetailComment, DetailCommentsPanel, NO_DRAFT } from './DetailCommentsPanel';
import { MentionTextarea } from './MentionTextarea';
import { MentionMembersContext } from './mention-members';

const members = ['Ana Lee', 'Ben Ode', 'Bea Fox'].map((name) => ({
  id: name,
  name,
  email: `${name.slice(-3).toLowerCase()}@x.co`,
}));
const comments: DetailComment[] = [
  { id: 'a', commentId: 1, authorUserId: 7, author: 'Ana Lee', at: 'Just now', body: 'Mine' },
  { id: 'b', commentId: 2, authorUserId: 8, author: 'Ben Ode', at: 'Just now', body: 'Not mine' },
  { id: 'c', authorUserId: 7, author: 'Ana Lee', at: 'Just now', body: 'Not saved yet' },
];

type PanelProps = Partial<Parameters<typeof DetailCommentsPanel>[0]> & { isAway?: boolean };
function Panel({ isAway = false, ...props }: PanelProps) {
  const [draft, setDraft] = useState(NO_DRAFT);
  return (
    <MentionMembersContext value={members}>
      <ConfirmHost />
      {!isAway && (
        <DetailCommentsPanel
          comments={comments}
          draft={draft}
          onDraft={setDraft}
          onSubmit={vi.fn()}
          viewerUserId={7}
          {...props}
        />
      )}
    </MentionMembersContext>
  );
}
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });
const field = (name = 'New comment') => screen.getByRole<HTMLTextAreaElement>('textbox', { name });
const options = () => screen.queryAllByRole('option').map(({ textContent }) => textContent);

test('a comment that the server does not take stays in its box; one that it takes is sent once', async () => {
  const user = userEvent.setup();
  let answer = (_: 'taken' | 'refused') => {};
  const onSubmit = vi.fn(
    () =>
      new Promise<void>((taken, refused) => {
        answer = (how) => (how === 'taken' ? taken() : refused(new Error('No')));
      }),
  );
  const { rerender } = render(<Panel onSubmit={onSubmit} />);
  await user.type(field(), '   ');
  expect(button('Comment').disabled).toBe(true);
  await user.type(field(), 'Done? ');
  await user.dblClick(button('Comment'));
  expect(onSubmit).toHaveBeenCalledExactlyOnceWith('Done?');
  expect(field().value).toContain('Done?');
  answer('refused');
  await waitFor(() => expect(button('Comment').disabled).toBe(false));
  expect(field().value).toContain('Done?');

  await user.click(button('Comment'));
  rerender(<Panel isAway />);
  rerender(<Panel onSubmit={onSubmit} />);
  await user.click(button('Posting…'));
  expect(onSubmit).toHaveBeenCalledTimes(2);
  answer('taken');
  await waitFor(() => expect(field().value).toBe(''));
});

test('a comment of just now is five hours old on a page that has been open for five hours', () => {
  vi.useFakeTimers();
  const at = new Date().toISOString();
  render(<Panel comments={[{ id: 'a', author: 'Ana Lee', at, workName: 'Mugs', body: 'Done?' }]} />);
  screen.getByText('Ana Lee · Just now · on Mugs', { exact: false });
  act(() => vi.advanceTimersByTime(5 * 3_600_000 + 60_000));
  screen.getByText('Ana Lee · 5h ago · on Mugs', { exact: false });
  vi.useRealTimers();
});

test('who can post nothing is not asked for a comment', () => {
  render(<Panel onSubmit={undefined} />);
  expect(screen.queryByRole('textbox')).toBeNull();
});

test('people edit their own comments; a failed edit keeps the text', async () => {
  const user = userEvent.setup();
  const onEditComment = vi.fn().mockRejectedValueOnce(new Error('No')).mockResolvedValue(undefined);
  const { rerender } = render(<Panel onEditComment={onEditComment} />);
  expect(screen.queryByRole('button', { name: 'Delete' })).toBeNull();
  await user.click(button('Edit'));
  expect(document.activeElement).toBe(field('Edit comment'));
  await user.keyboard('{Control>}a{/Control} ');
  expect(button('Save').disabled).toBe(true);
  await user.keyboard('Better ');
  // The panel is drawn anew when a turned tablet moves it from the side column into a drawer.
  rerender(<Panel isAway />);
  rerender(<Panel onEditComment={onEditComment} />);
  expect(document.activeElement).toBe(field('Edit comment'));
  await user.click(button('Save'));
  await waitFor(() => expect(button('Save').disabled).toBe(false));
  expect(field('Edit comment').value).toBe(' Better ');
  await user.click(button('Save'));
  await waitFor(() => expect(screen.queryByRole('textbox', { name: 'Edit comment' })).toBeNull());
  expect(onEditComment.mock.calls).toEqual([
    [1, 'Better'],
    [1, 'Better'],
  ]);
  expect(document.activeElement).toBe(button('Edit'));
});

test('a slow save of one comment leaves the next one open, with its text', async () => {
  const user = userEvent.setup();
  let finish = () => {};
  const onEditComment = () => new Promise<void>((done) => (finish = done));
  const next = { id: 'd', commentId: 4, authorUserId: 7, author: 'Ana Lee', at: 'Just now', body: 'Next' };
  render(<Panel comments={[...comments, next]} onEditComment={onEditComment} />);
  await user.click(screen.getAllByRole('button', { name: 'Edit' })[0] as HTMLElement);
  await user.click(button('Save'));
  await user.click(screen.getAllByRole('button', { name: 'Edit' }).at(-1) as HTMLElement);
  await user.type(field('Edit comment'), ' one');
  await act(async () => finish());
  expect(field('Edit comment').value).toBe('Next one');
});

test('a comment goes only after a yes', async () => {
  const user = userEvent.setup();
  const onDeleteComment = vi.fn(async () => {});
  render(<Panel onDeleteComment={onDeleteComment} />);
  await user.click(button('Delete'));
  await user.click(button('Cancel'));
  expect(onDeleteComment).not.toHaveBeenCalled();
  button('Delete').focus();
  await user.keyboard('{Enter}');
  await user.tab();
  await user.keyboard('{Enter}');
  expect(onDeleteComment).toHaveBeenCalledExactlyOnceWith(1);
  expect(document.activeElement).toBe(field());
});

function Box({ onKeyDown }: { onKeyDown: () => void }) {
  const [text, setText] = useState('');
  return (
    <MentionMembersContext value={members}>
      <MentionTextarea aria-label="Text" value={text} onValueChange={setText} onKeyDown={onKeyDown} />
    </MentionMembersContext>
  );
}

test('a mention by keyboard: narrow, move, take, and go on writing in the middle of the text', async () => {
  const user = userEvent.setup();
  const onKeyDown = vi.fn();
  render(<Box onKeyDown={onKeyDown} />);
  await user.type(field('Text'), 'Hi , thanks');
  await user.keyboard('{Home}{ArrowRight>3/}@');
  expect(options()).toHaveLength(3);
  await user.keyboard('b');
  expect(options()).toEqual(['Ben Odeode@x.co', 'Bea Foxfox@x.co']);
  onKeyDown.mockClear();
  await user.keyboard('{ArrowUp}{Enter}');
  expect(onKeyDown).not.toHaveBeenCalled();
  expect(field('Text').value).toBe('Hi @Bea Fox , thanks');
  expect(options()).toEqual([]);
  await user.keyboard('!');
  expect(field('Text').value).toBe('Hi @Bea Fox !, thanks');

  await user.clear(field('Text'));
  await user.keyboard('@fox@');
  expect(options()).toEqual([]);
  await user.keyboard('{Backspace}');
  await user.click(screen.getByRole('option', { name: /Bea Fox/ }));
  expect(field('Text').value).toBe('@Bea Fox ');
  expect(document.activeElement).toBe(field('Text'));
});

test('Escape closes the list of people, and nothing else', async () => {
  const user = userEvent.setup();
  const onClose = vi.fn();
  render(
    <Dialog title="Note" onClose={onClose}>
      <Box onKeyDown={vi.fn()} />
    </Dialog>,
  );
  await user.type(field('Text'), '@an');
  expect(options()).toHaveLength(1);
  await user.keyboard('{Escape}');
  expect(options()).toEqual([]);
  expect(onClose).not.toHaveBeenCalled();
  await user.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalledOnce();
});
