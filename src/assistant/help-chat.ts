import './help-chat.css';
import { HELP_CHAT_SCRIPT_URL } from '../lib/build-settings';

type ChatEvent = 'onLoad' | 'onChatMinimized' | 'onChatHidden' | 'onChatEnded' | 'onChatMaximized';
type Action = 'maximize' | 'showWidget' | 'hideWidget';

/** The global object shared with the hosted chat, which adds its actions and calls the event handlers that we set. */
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

/** Calls an action or handler of the chat and ignores its errors, which must not break the page. */
function attempt(chat: HelpChat, what: ChatEvent | Action) {
  try {
    chat[what]?.();
  } catch {}
}

const hideHelpChatLauncher = () => document.body.classList.add('pl-tawk-launcher-hidden');

function hideHelpChatWidget(chat: HelpChat) {
  attempt(chat, 'hideWidget');
  hideHelpChatLauncher();
}

/** Hides the chat repeatedly for three seconds, because it shows itself again while it initialises. */
function keepHelpChatHidden(chat: HelpChat) {
  clearInterval(hiding);
  hideHelpChatWidget(chat);
  let left = 12;
  hiding = setInterval(() => {
    hideHelpChatWidget(chat);
    left -= 1;
    if (left === 0) clearInterval(hiding);
  }, 250);
}

/** Adds a handler for a chat event, which runs before any handler that was already set. */
function on(chat: HelpChat, event: ChatEvent, act: (chat: HelpChat) => void) {
  const before = { [event]: chat[event] };
  chat[event] = () => {
    act(chat);
    attempt(before, event);
  };
}

function hookHelpChatEvents(chat: HelpChat) {
  if (isHooked) return;
  isHooked = true;
  for (const event of ['onChatMinimized', 'onChatHidden', 'onChatEnded'] as const) on(chat, event, keepHelpChatHidden);
  on(chat, 'onChatMaximized', hideHelpChatLauncher);
}

function load(chat: HelpChat): Promise<HelpChat> {
  return new Promise((resolve, reject) => {
    on(chat, 'onLoad', () => {
      keepHelpChatHidden(chat);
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

/** Loads the hosted chat once and keeps it hidden. After a failure, the next call tries again. */
export async function loadHelpChat(): Promise<HelpChat> {
  if (!HELP_CHAT_SCRIPT_URL) throw new Error(FAILED);
  hideHelpChatLauncher();
  window.Tawk_API ??= {};
  hookHelpChatEvents(window.Tawk_API);
  loading ??= load(window.Tawk_API);
  return loading;
}

/** Opens the chat window. Rejects when the chat is not configured or can't be loaded. */
export async function openHelpChat(): Promise<void> {
  // An ad blocker may allow the script but block what it loads, in which case the chat never reports being ready.
  const tooLong = new Promise<never>((_, reject) => setTimeout(() => reject(new Error(FAILED)), LONGEST_WAIT));
  const chat = await Promise.race([loadHelpChat(), tooLong]);
  if (!chat.maximize) throw new Error(FAILED);
  clearInterval(hiding);
  document.body.classList.remove('pl-tawk-launcher-hidden');
  attempt(chat, 'showWidget');
  try {
    chat.maximize();
  } finally {
    hideHelpChatLauncher();
  }
  setTimeout(() => {
    hideHelpChatLauncher();
    if (!chat.isChatMaximized?.()) keepHelpChatHidden(chat);
  }, 400);
}
