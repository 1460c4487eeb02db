import type { KeyboardEvent } from 'react';

/** The enabled items of a menu or option list. */
export const menuEntries = (menu: Element) =>
  [...menu.querySelectorAll<HTMLButtonElement>('[role^="menuitem"], [role="option"]')].filter(
    ({ disabled }) => !disabled,
  );

/** A pause longer than this many milliseconds restarts the type-ahead search. */
const TYPING_PAUSE = 600;
let typed = '';
let typedAt = 0;

/** Arrow keys, Home, End and typed letters move the focus among the entries of a menu. */
export function moveInMenu(event: KeyboardEvent<HTMLElement>) {
  const entries = menuEntries(event.currentTarget);
  const now = entries.indexOf(document.activeElement as HTMLButtonElement);
  const next = nextEntry(event, entries, now, ({ textContent }) => textContent);
  if (!next) return;
  event.preventDefault();
  next.focus();
}

/** The entry to which a key moves the focus, or undefined. `now` is the index of the focused one, or -1. */
export function nextEntry<Entry>(
  event: KeyboardEvent<HTMLElement>,
  entries: Entry[],
  now: number,
  nameOf: (entry: Entry) => string,
) {
  const { key } = event;
  if (key === 'ArrowDown') return entries[(now + 1) % entries.length];
  if (key === 'ArrowUp') return entries.at(now <= 0 ? -1 : now - 1);
  // In a search field the other keys belong to the text.
  if (event.target instanceof HTMLInputElement) return;
  if (key === 'Home') return entries[0];
  if (key === 'End') return entries.at(-1);
  if (key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey) {
    return findByName(key, event.timeStamp, entries, now, nameOf);
  }
}

function findByName<Entry>(
  letter: string,
  time: number,
  entries: Entry[],
  now: number,
  nameOf: (entry: Entry) => string,
) {
  if (time - typedAt > TYPING_PAUSE) typed = '';
  if (letter === ' ' && !typed) return; // A leading space activates the focused entry.
  typed += letter.toLowerCase();
  typedAt = time;
  // Repeating a letter cycles through the entries that start with it. A longer prefix may still match the current
  // entry.
  const isRepeated = [...typed].every((one) => one === typed[0]);
  const start = isRepeated ? now + 1 : Math.max(now, 0);
  const wanted = isRepeated ? typed.slice(0, 1) : typed;
  return [...entries.slice(start), ...entries.slice(0, start)].find((entry) =>
    nameOf(entry).trim().toLowerCase().startsWith(wanted),
  );
}
