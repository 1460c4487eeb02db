import { type KeyboardEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { useIsWide } from '../../lib/device/use-matches';
import { isLong } from '../list/Rows';
import { moveInMenu, nextEntry } from './menu-keys';

type Entry = { label: string; disabled?: boolean };

/**
 * Lets the keys of a menu reach every entry of a long list, of which only those in view are rendered. Pass `move` to the
 * menu and `rows` to its `Rows`. The entry at `first` is rendered from the start.
 */
export function useFarEntries(entries: readonly Entry[], first?: number) {
  const isWide = useIsWide();
  const [held, setHeld] = useState(first);
  function move(event: KeyboardEvent<HTMLElement>) {
    if (!isLong(entries)) return moveInMenu(event);
    const menu = event.currentTarget;
    const row = document.activeElement?.closest<HTMLElement>('[data-index]');
    const focused = row && entries[Number(row.dataset.index)];
    const enabled = entries.filter(({ disabled }) => !disabled);
    const now = focused ? enabled.indexOf(focused) : -1;
    const next = nextEntry(event, enabled, now, ({ label }) => label);
    if (!next) return;
    event.preventDefault();
    const index = entries.indexOf(next);
    flushSync(() => setHeld(index));
    menu.querySelector<HTMLElement>(`[data-index="${index}"]`)?.focus();
  }
  return { move, rows: { held, height: isWide ? 32 : 40 } };
}
