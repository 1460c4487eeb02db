import './help-chat.css';
import { HELP_CHAT_SCRIPT_URL } from '../lib/build-settings';

type ChatEvent = 'onLoad' | 'onChatMinimized' | 'onChatHidden' | 'onChatEnded' | 'onChatMaximized';
type Action = 'maximize' | 'showWidget' | 'hideWidget';

/** What the hosted chat and the page share: it brings the actions, and calls the events that it finds. */
type HelpChat = Partial<Record<ChatEvent | Action, () => void>> & { isChatMaximized?: () => boolean };

declare global {
  interface Window {
    Tawk_API?: HelpChat;
    Tawk_LoadStart?: Date;
  }
}

const FAILED = 'Could not load help chat.';
const LONGEST_WAIT = 10_000;

let loading: Promise<HelpChat> | undefined;
let hiding: ReturnType<typeof setInterval> | undefined;
let isHooked = false;

/** A fault of the chat's own is nobody else's business. */
function attempt(chat: HelpChat, what: ChatEvent | Action) {
  try {
    chat[what]?.();
  } catch {}
}

const hideLauncher = () => document.body.classList.add('pl-tawk-launcher-hidden');

function hideWidget(chat: HelpChat) {
  attempt(chat, 'hideWidget');
  hideLauncher();
}

/** While it settles, the chat shows itself again: hidden once, it would come back. */
function keepHidden(chat: HelpChat) {
  clearInterval(hiding);
  hideWidget(chat);
  let left = 12;
  hiding = setInterval(() => {
    hideWidget(chat);
    left -= 1;
    if (left === 0) clearInterval(hiding);
  }, 250);
}

/** Does something whenever the chat reports an event, and then what was to be done before. */
function on(chat: HelpChat, event: ChatEvent, act: (chat: HelpChat) => void) {
  const before = { [event]: chat[event] };
  chat[event] = () => {
    act(chat);
    attempt(before, event);
  };
}

function hookEvents(chat: HelpChat) {
  if (isHooked) return;
  isHooked = true;
  for (const event of ['onChatMinimized', 'onChatHidden', 'onChatEnded'] as const) on(chat, event, keepHidden);
  on(chat, 'onChatMaximized', hideLauncher);
}

function load(chat: HelpChat): Promise<HelpChat> {
  return new Promise((resolve, reject) => {
    on(chat, 'onLoad', () => {
      keepHidden(chat);
      resolve(chat);
    });
    const script = document.createElement('script');
    script.async = true;
    script.src = HELP_CHAT_SCRIPT_URL;
    script.charset = 'UTF-8';
    script.setAttribute('crossorigin', '*');
    script.onerror = () => {
      script.remove();
      loading = undefined;
      reject(new Error(FAILED));
    };
    window.Tawk_LoadStart = new Date();
    document.head.append(script);
  });
}

/** Fetches the hosted chat, once for all callers, and keeps it out of sight. After a failure the next call tries again. */
export async function loadHelpChat(): Promise<HelpChat> {
  if (!HELP_CHAT_SCRIPT_URL) throw new Error(FAILED);
  hideLauncher();
  window.Tawk_API ??= {};
  hookEvents(window.Tawk_API);
  loading ??= load(window.Tawk_API);
  return loading;
}

/** Opens the chat's window, and nothing else of it. Fails when there is no chat to be had. */
export async function openHelpChat(): Promise<void> {
  // A blocker may let the script through and stop what it loads: then it never reports.
  const tooLong = new Promise<never>((_, reject) => setTimeout(() => reject(new Error(FAILED)), LONGEST_WAIT));
  const chat = await Promise.race([loadHelpChat(), tooLong]);
  if (!chat.maximize) throw new Error(FAILED);
  clearInterval(hiding);
  document.body.classList.remove('pl-tawk-launcher-hidden');
  attempt(chat, 'showWidget');
  try {
    chat.maximize();
  } finally {
    hideLauncher();
  }
  setTimeout(() => {
    hideLauncher();
    if (!chat.isChatMaximized?.()) keepHidden(chat);
  }, 400);
}
