/*
 * Asks questions through `askConfirm` and `askPrompt` and answers them as a user would, first in
 * the dialog of a mounted `ConfirmHost`, then, with no host, through the browser's own confirm and
 * prompt. The `ask` helper starts a question without waiting for its answer, so a test can press
 * keys while the dialog is open and look at the answer afterwards.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Activity, StrictMode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { askConfirm, askPrompt } from './ask';
import { ConfirmHost } from './ConfirmHost';

const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });

/** Asks a question and returns an object whose `answer` is filled in once the question settles. */
async function ask<Answer>(question: () => Promise<Answer>) {
  const seen = { answer: 'none yet' as Answer | 'none yet' };
  await act(async () => {
    // Not awaited, because the question settles only when a later step of the test answers it.
    // Waiting here would never end.
    void question().then((answer) => {
      seen.answer = answer;
    });
  });
  return seen;
}

test('a question starts on Cancel and answers once', async () => {
  const user = userEvent.setup();
  // In development StrictMode runs layout effects, cleans them up and runs them again on mount, so
  // the host's flag for being shown has to come back on.
  render(<ConfirmHost />, { wrapper: StrictMode });
  const first = await ask(() => askConfirm({ title: 'Delete it?', message: 'For good.' }));
  const dialog = screen.getByRole('alertdialog', { name: 'Delete it?', description: 'For good.' });
  expect(document.activeElement).toBe(button('Cancel'));
  await user.keyboard('{Enter}');
  expect(first.answer).toBe(false);
  expect(dialog.isConnected).toBe(false);

  const second = await ask(() => askConfirm({ title: 'Delete it?', confirmLabel: 'Delete' }));
  await user.click(button('Delete'));
  expect(second.answer).toBe(true);
});

test('a second question takes the place of the first, which counts as cancelled', async () => {
  const user = userEvent.setup();
  render(<ConfirmHost />);
  const first = await ask(() => askConfirm({ title: 'One?' }));
  // Moves the focus off Cancel, so the check below proves that the second dialog starts afresh
  // instead of inheriting the focus.
  button('Confirm').focus();
  const second = await ask(() => askConfirm({ title: 'Two?' }));
  // The host settles the pending question with null before it stores the next one, and a confirm
  // turns that null into false.
  expect(first.answer).toBe(false);
  expect(screen.getAllByRole('alertdialog')).toHaveLength(1);
  expect(document.activeElement).toBe(button('Cancel'));
  await user.click(button('Confirm'));
  expect(second.answer).toBe(true);
});

test('a prompt wants a text unless told otherwise, and gives it trimmed', async () => {
  const user = userEvent.setup();
  render(<ConfirmHost />);
  // A single space as the default is empty once trimmed, so OK starts disabled and Enter settles
  // nothing.
  const name = await ask(() => askPrompt({ title: 'Rename', fieldLabel: 'Name', defaultValue: ' ' }));
  expect(document.activeElement).toBe(screen.getByLabelText('Name'));
  expect(button('OK').disabled).toBe(true);
  await user.keyboard('{Enter}');
  expect(name.answer).toBe('none yet');
  await user.keyboard(' Osterby {Enter}');
  expect(name.answer).toBe('Osterby');

  const link = await ask(() => askPrompt({ title: 'Link', required: false }));
  await user.click(button('OK'));
  // An empty string is a real answer here, unlike the null that Escape gives below.
  expect(link.answer).toBe('');

  const none = await ask(() => askPrompt({ title: 'Link' }));
  await user.keyboard('typed{Escape}');
  expect(none.answer).toBeNull();
});

test.each([
  ['https://', 'https://meet.example/abc', 'https://meet.example/abc'],
  ['https://old.example', 'https://meet.example/abc', 'https://meet.example/abc'],
  ['Contract', ' (signed)', 'Contract (signed)'],
])('into a field with %j, pasting %j gives %j', async (defaultValue, pasted, answer) => {
  const user = userEvent.setup();
  render(<ConfirmHost />);
  const text = await ask(() => askPrompt({ title: 'Text', defaultValue }));
  await user.paste(pasted);
  await user.keyboard('{Enter}');
  expect(text.answer).toBe(answer);
});

test('a hidden page keeps its question and what was typed; a page that goes away cancels it', async () => {
  const user = userEvent.setup();
  const page = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <ConfirmHost />
    </Activity>
  );
  const { rerender, unmount } = render(page('visible'), { wrapper: StrictMode });
  const name = await ask(() => askPrompt({ title: 'Rename' }));
  await user.keyboard('Oster');
  await act(async () => rerender(page('hidden')));
  expect(screen.queryByRole('alertdialog')).toBeNull();
  expect(name.answer).toBe('none yet');
  await act(async () => rerender(page('visible')));
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Oster');

  // Hiding has already cleaned up the layout effects, so on this unmount only the clean-up of the
  // insertion effect is left to answer the caller.
  await act(async () => rerender(page('hidden')));
  await act(async () => unmount());
  expect(name.answer).toBeNull();
});

// These tests run after those with a host, so that they fail if an unmounted host stays registered.
let confirm: ReturnType<typeof vi.fn>;
let prompt: ReturnType<typeof vi.fn>;
// Top-level hooks apply to the tests above as well. With a visible host the dialog answers, so the
// stubs go unused there.
beforeEach(() => {
  confirm = vi.fn(() => true);
  prompt = vi.fn();
  vi.stubGlobal('confirm', confirm);
  vi.stubGlobal('prompt', prompt);
});
afterEach(() => vi.unstubAllGlobals());

test('without a host the browser asks', async () => {
  expect(await askConfirm({ title: 'Leave?', message: '' })).toBe(true);
  await askConfirm({ title: 'Leave?', message: 'It is not saved.' });
  // An empty message adds nothing to the title, while a real one follows it after a blank line.
  expect(confirm.mock.calls).toEqual([['Leave?'], ['Leave?\n\nIt is not saved.']]);
});

// The browser gives null for a cancelled prompt, and that stays null even when the text is
// optional. A blank text becomes '' only with `required: false`; otherwise it counts as cancelled.
test.each([
  [null, {}, null],
  ['  ', {}, null],
  ['  ', { required: false }, ''],
  [null, { required: false }, null],
  [' a b ', {}, 'a b'],
])('the browser answers %j to %j: %j', async (typed, options, expected) => {
  prompt.mockReturnValue(typed);
  expect(await askPrompt({ title: 'Name', defaultValue: 'old', ...options })).toBe(expected);
  // The mock is made anew before each case, so the count covers this case alone.
  expect(prompt).toHaveBeenCalledExactlyOnceWith('Name', 'old');
});
