/*
 * Drives the floating button, its panel and the question drawer through the rendered page. Window
 * width comes from a stubbed `matchMedia`, and the idle tests use fake timers to stand just before
 * and on the two-second limit. The `tucked` and `introClosed` flags live outside React and in
 * device storage, so they outlast a render and are reset after each test.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AskAssistantDrawer } from './AskAssistantDrawer';
import { AssistantFloatingButton } from './AssistantFloatingButton';
import { introClosed, tucked } from './device';

let isWide: boolean;
/**
 * The `matchMedia` listener that was registered last. Calling it announces a change of `isWide`.
 */
let resized: () => void;
const onOpen = vi.fn();
const onUploadDocument = vi.fn();

beforeEach(() => {
  isWide = true;
  vi.stubGlobal('matchMedia', () => ({
    // A getter, so that a query object created earlier still reports the current `isWide`.
    get matches() {
      return isWide;
    },
    addEventListener: (_: string, changed: () => void) => (resized = changed),
    removeEventListener: () => {},
  }));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  // Must come before the flags are written: the real `localStorage` has to be back for the writes
  // to succeed and drop the values kept in memory. A remembered `false` would otherwise hide what
  // is stored.
  vi.unstubAllGlobals();
  tucked.write(false);
  introClosed.write(false);
  vi.clearAllMocks();
});

const assistant = (props = {}) => (
  <AssistantFloatingButton
    autoOpenOnIdle
    hidden={false}
    screenKey="home::"
    onUploadDocument={onUploadDocument}
    links={[{ label: 'Invoices', detail: 'Receivables and drafts', onOpen }]}
    {...props}
  />
);
const button = (name: string) => screen.getByRole('button', { name });
/**
 * Returns null when the panel is closed, whereas `button` throws when nothing matches.
 */
const panel = () => screen.queryByRole('dialog', { name: 'Plov AI' });
const wait = (time: number) => act(() => vi.advanceTimersByTime(time));

it('introduces itself to somebody who does nothing, until they have met', () => {
  vi.useFakeTimers();
  const { rerender } = render(assistant());
  wait(1999);
  expect(panel()).toBeNull();
  wait(1);
  expect(panel()).not.toBeNull();
  fireEvent.click(button('Dismiss'));
  expect(panel()).toBeNull();

  // Switching the prop off and on runs the idle effect again, which now stops at `introClosed`,
  // set by Dismiss.
  rerender(assistant({ autoOpenOnIdle: false }));
  rerender(assistant());
  wait(5000);
  expect(panel()).toBeNull();
});

it('leaves a panel open that was closed and opened again during the wait', () => {
  vi.useFakeTimers();
  render(assistant());
  // `fireEvent.click` sends no `pointerdown`, so the wait that began on mounting keeps running.
  // When it ends after 2000 ms, closing has already set `introClosed`, and the callback leaves the
  // reopened panel as it is.
  for (const name of ['Open Plov AI', 'Close Plov AI', 'Open Plov AI']) fireEvent.click(button(name));
  wait(2000);
  expect(panel()).not.toBeNull();
});

it('stays quiet while somebody works, and does not count presses on itself as work', () => {
  vi.useFakeTimers();
  const { rerender } = render(assistant());
  wait(1000);
  // Cancels the wait halfway, at 1000 of 2000 ms, and nothing starts it again while the props stay
  // the same.
  fireEvent.pointerDown(document.body);
  wait(5000);
  expect(panel()).toBeNull();

  // Returning from another screen restarts the idle timer.
  rerender(assistant({ autoOpenOnIdle: false }));
  rerender(assistant());
  // This press lands inside an element marked with `floatMark`, so the wait goes on and ends on
  // time.
  fireEvent.pointerDown(button('Open Plov AI'));
  wait(2000);
  expect(panel()).not.toBeNull();
});

it('leads on by keyboard, and closes with Escape', async () => {
  const person = userEvent.setup();
  render(assistant({ autoOpenOnIdle: false }));
  await person.tab();
  await person.keyboard('{Enter}');
  expect(button('Close Plov AI').getAttribute('aria-expanded')).toBe('true');
  // The focus is still on the assistant's button, so Escape takes the path that closes the panel
  // and focuses that button again. The next Enter relies on it.
  await person.keyboard('{Escape}');
  expect(panel()).toBeNull();

  await person.keyboard('{Enter}');
  // Matched by its beginning, because the button's name also includes the detail and the word
  // "Open".
  await person.click(screen.getByRole('button', { name: /^Invoices/ }));
  expect(onOpen).toHaveBeenCalledOnce();
  expect(panel()).toBeNull();
  expect(document.activeElement).toBe(button('Open Plov AI'));

  await person.keyboard('{Enter}');
  await person.click(button('Upload a document'));
  expect(onUploadDocument).toHaveBeenCalledOnce();
});

it('takes a document that is dropped on it, refuses one that misses, and leaves other things alone', () => {
  render(assistant({ autoOpenOnIdle: false }));
  const file = new File([], 'Terms.pdf');
  // `fireEvent` returns false when a handler called `preventDefault`. Dropped text gives true and
  // is left to the browser, while a file that misses gives false without starting an upload.
  const drop = (type: string, place = button('Open Plov AI')) =>
    fireEvent.drop(place, { dataTransfer: { types: [type], files: [file], items: [] } });
  expect(drop('text/plain')).toBe(true);
  expect(drop('Files', document.body)).toBe(false);
  expect(onUploadDocument).not.toHaveBeenCalled();
  expect(drop('Files')).toBe(false);
  expect(onUploadDocument).toHaveBeenCalledExactlyOnceWith({ files: [file], hasFolder: false });
});

it.each(['kept by the device', 'refused by the device'])('hides at the edge and comes back: %s', async (how) => {
  // With storage that reads nothing and throws on writing, the flag has to work from memory, and
  // the steps below must give the same result.
  if (how.startsWith('refused')) {
    vi.stubGlobal('localStorage', {
      getItem: () => null,
      setItem: () => {
        throw new Error('Full');
      },
      removeItem: () => {
        throw new Error('Blocked');
      },
    });
  }
  render(assistant({ autoOpenOnIdle: false }));
  await userEvent.click(button('Open Plov AI'));
  await userEvent.click(button('Hide this button'));
  expect(document.activeElement).toBe(button('Show Plov AI'));
  // Hiding at the edge is not the same as dismissing: the introduction may still come later.
  expect(introClosed.read()).toBe(false);
  await userEvent.click(button('Show Plov AI'));
  expect(document.activeElement).toBe(button('Open Plov AI'));
});

it('follows another tab to the edge and back', () => {
  render(assistant({ autoOpenOnIdle: false }));
  fireEvent.click(button('Hide Plov AI'));
  localStorage.removeItem('plovrin.plovAi.tucked');
  // Browsers send `storage` events to other tabs, not to the one that wrote, so the test
  // dispatches the event itself.
  act(() => void window.dispatchEvent(new Event('storage')));
  expect(button('Open Plov AI')).toBeTruthy();
  localStorage.setItem('plovrin.plovAi.tucked', '1');
  act(() => void window.dispatchEvent(new Event('storage')));
  expect(button('Show Plov AI')).toBeTruthy();
});

it('leaves narrow screens alone', () => {
  isWide = false;
  render(assistant());
  expect(screen.queryByRole('button')).toBeNull();
  isWide = true;
  act(() => resized());
  expect(button('Open Plov AI')).toBeTruthy();
});

it('sends what is asked, but no blanks', async () => {
  const onSend = vi.fn();
  const drawer = (open: boolean, messages: { role: 'user'; text: string }[] = []) => (
    <AskAssistantDrawer
      open={open}
      onClose={() => {}}
      contextLabel=""
      suggestedPrompts={['What should we do next?']}
      messages={messages}
      onSend={onSend}
    />
  );
  const { rerender } = render(drawer(true));
  expect(screen.getByRole('dialog', { name: 'Ask Plovrin' }).textContent).toContain('Workspace');
  await userEvent.click(button('What should we do next?'));
  const field = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'Question' });
  expect(document.activeElement).toBe(field());
  // The field keeps these two blanks, so the next entry is submitted as "  Who is late? " and must
  // arrive trimmed.
  await userEvent.type(field(), '  {Enter}');
  expect(button('Send')).toHaveProperty('disabled', true);
  await userEvent.type(field(), 'Who is late? {Enter}');
  expect(onSend.mock.calls).toEqual([['What should we do next?'], ['Who is late?']]);
  expect(field().value).toBe('');

  await userEvent.type(field(), 'Half a que');
  rerender(drawer(false));
  // Reopening with one message shows that the draft is gone and the suggestions have made way for
  // the log.
  rerender(drawer(true, [{ role: 'user', text: 'Who is late?' }]));
  expect(field().value).toBe('');
  expect(screen.queryByRole('button', { name: 'What should we do next?' })).toBeNull();
  expect(screen.getByRole('log').textContent).toContain('Who is late?');
});
