/*
 * Tests loading, opening and hiding the hosted chat without any network. The script element is
 * caught on its way into the page, and `arrive` or an `error` event then plays the part of its
 * outcome. Fake timers step through the repeated hiding and the ten-second limit.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

/**
 * Must equal the address in the mock below, since `scripts` searches by it.
 */
const SCRIPT = 'https://chat.test/widget.js';
vi.mock('../lib/build-settings', () => ({ HELP_CHAT_SCRIPT_URL: 'https://chat.test/widget.js' }));

let openHelpChat: typeof import('./help-chat').openHelpChat;
let loadHelpChat: typeof import('./help-chat').loadHelpChat;

beforeEach(async () => {
  vi.useFakeTimers();
  // The module keeps its loading promise, timer and hook flag in variables, so each test imports a
  // fresh copy.
  vi.resetModules();
  // The script is never fetched: each test simulates its success or failure.
  vi.spyOn(document.head, 'append').mockImplementation((script) => void document.body.append(script));
  vi.spyOn(HTMLScriptElement.prototype, 'src', 'set').mockImplementation(function (this: HTMLScriptElement, address) {
    this.dataset.address = address;
  });
  ({ openHelpChat, loadHelpChat } = await import('./help-chat'));
});
afterEach(() => {
  document.body.replaceChildren();
  // `loadHelpChat` reuses an existing object, which would carry the handlers of the previous test.
  delete window.Tawk_API;
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const scripts = () => document.querySelectorAll<HTMLScriptElement>(`script[data-address="${SCRIPT}"]`);

/** Simulates the hosted chat finishing its load and showing its launcher. */
function arrive() {
  const chat = { at: 'launcher' as 'launcher' | 'hidden' | 'window' };
  // Fills in the same object that `loadHelpChat` has already hooked, so `onLoad` below runs its
  // handler.
  Object.assign(window.Tawk_API ?? {}, {
    showWidget: () => (chat.at = 'launcher'),
    hideWidget: () => (chat.at = 'hidden'),
    maximize: () => (chat.at = 'window'),
    isChatMaximized: () => chat.at === 'window',
  });
  window.Tawk_API?.onLoad?.();
  return chat;
}

it('loads once for everybody, out of sight, and opens its window to stay', async () => {
  void loadHelpChat();
  const opened = [openHelpChat(), openHelpChat()];
  expect(scripts()).toHaveLength(1);
  const chat = arrive();
  expect(chat.at).toBe('hidden');
  await Promise.all(opened);
  // Outlasts both the three seconds of repeated hiding and the check 400 ms after opening, either
  // of which could close the window.
  await vi.advanceTimersByTimeAsync(5000);
  expect(chat.at).toBe('window');

  window.Tawk_API?.onChatMinimized?.();
  expect(chat.at).toBe('hidden');
  // The chat shows its launcher again while it initialises.
  chat.at = 'launcher';
  await vi.advanceTimersByTimeAsync(250);
  expect(chat.at).toBe('hidden');
  expect(document.body.classList).toContain('pl-tawk-launcher-hidden');
});

it('tells of a blocked script, and tries again the next time', async () => {
  for (const _ of [1, 2]) {
    const opening = openHelpChat();
    // A failure removes its script element and clears the shared promise, so each round finds
    // exactly one, newly made.
    expect(scripts()).toHaveLength(1);
    scripts()[0]?.dispatchEvent(new Event('error'));
    await expect(opening).rejects.toThrow('Could not load help chat.');
  }
  const opening = openHelpChat();
  const chat = arrive();
  await opening;
  expect(chat.at).toBe('window');
});

it('gives up on a chat that never reports', async () => {
  // The expectation is attached before time advances, so the rejection is already handled when it
  // happens.
  const opening = expect(openHelpChat()).rejects.toThrow('Could not load help chat.');
  await vi.advanceTimersByTimeAsync(10_000);
  await opening;
  // A late arrival still gets hidden by `onLoad`, but the call that gave up no longer opens the
  // window.
  const chat = arrive();
  await vi.advanceTimersByTimeAsync(5000);
  expect(chat.at).toBe('hidden');
});
