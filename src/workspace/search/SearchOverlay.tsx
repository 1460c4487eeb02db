/*
 * Shows the search dialog while `searchOpened` is set, and goes to the record that is chosen.
 * `Search` holds just the typed text and the id of the marked result; the results are computed
 * from the workspace state on each render, so records that arrive meanwhile appear without typing
 * again. Arrow keys and the pointer move the mark, and Enter or a click ends in `open`, which
 * closes the search and goes to the result's place.
 */
import { type KeyboardEvent, useId, useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { SearchIcon } from '../../kit/icons';
import { Overlay } from '../../kit/pop-ups/Overlay';
import { FailedLists, failureOf } from '../lists/FailedLists';
import { isArriving } from '../lists/shown';
import { navigationShell } from '../person';
import { go } from '../place/go';
import type { ListName } from '../state';
import { useHandle, useWorkspace } from '../workspace';
import { type SearchResult, searchWorkspace } from './search';
import { closeSearch, searchLabel } from './shortcut';

/** The lists that the search covers, for each navigation. */
const SEARCHED: Record<'workspace' | 'vendor', ListName[]> = {
  workspace: ['works', 'directory', 'invoices', 'bills'],
  vendor: ['bills'],
};

/** The search dialog, which finds and opens records by keyboard. */
export function SearchOverlay() {
  const opened = useWorkspace((state) => state.searchOpened);
  // The key resets the search when it is opened again while already open.
  return opened && <Search key={opened} />;
}

function Search() {
  const w = useHandle();
  const listId = useId();
  const [query, setQuery] = useState('');
  // The id last marked by arrow key or pointer. While it is undefined, or no longer among the
  // results, the first result counts as marked.
  const [marked, setMarked] = useState<string>();
  const state = useWorkspace((now) => now);
  const lists = SEARCHED[navigationShell(state)];
  const isWaiting = isArriving(state, ...lists);
  // A failure is reported after the waiting has ended, so the hint can say "Searching…" until
  // then.
  const isIncomplete = !isWaiting && failureOf(state, lists) !== undefined;
  const results = searchWorkspace(state, query);
  // The marked result is tracked by id, because results that arrive late can shift its index.
  const current = results.find(({ id }) => id === marked) ?? results[0];
  const close = () => closeSearch(w);

  const open = ({ to }: SearchResult) => {
    close();
    go(w, to);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    // While an input method is composing, Enter and the arrows belong to it. Other keys pass
    // through, so typing keeps working.
    if (event.nativeEvent.isComposing || (!step && event.key !== 'Enter')) return;
    event.preventDefault();
    if (!current) return;
    // Wraps at both ends. With 5 results, down from index 4 gives 5 % 5 = 0, and up from index 0
    // gives -1 % 5 = -1, which `at` reads as the last.
    if (step) setMarked(results.at((results.indexOf(current) + step) % results.length)?.id);
    else open(current);
  };

  // The hint stays empty when there are results, and also when a list failed and nothing was
  // found: "No matches" could then be untrue, and `FailedLists` is shown instead.
  let hint = '';
  if (!query.trim()) hint = `${searchLabel(state)}.`;
  else if (results.length === 0 && !isIncomplete) hint = isWaiting ? 'Searching…' : 'No matches';
  // Focus starts in the input, and `aria-activedescendant` tells a screen reader which row is
  // marked. That works as long as its value and the row's `id` are built the same way, from
  // `listId` and the result's id.
  return (
    <Overlay
      onClose={close}
      closeLabel="Close search"
      firstFocus={(root) => root.querySelector('input')}
      className="z-search flex flex-col items-center px-4 pt-[max(1rem,env(safe-area-inset-top))] md:pt-24"
    >
      <div
        role="dialog"
        aria-modal="true"
        aria-label="Search"
        className="relative flex max-h-[min(32rem,80dvh)] w-full max-w-xl animate-pop flex-col overflow-hidden rounded-xl bg-raised shadow-dialog"
      >
        <div className="flex shrink-0 items-center gap-3 border-line border-b py-2.5 pr-2.5 pl-4">
          <SearchIcon size={16} className="shrink-0 text-ink-3" />
          <input
            role="combobox"
            aria-label="Search"
            aria-expanded={results.length > 0}
            aria-controls={listId}
            aria-activedescendant={current && `${listId}-${current.id}`}
            placeholder="Search projects, companies, invoices…"
            value={query}
            onChange={(event) => {
              setQuery(event.target.value);
              // A new text starts again at the first result; otherwise a mark from the previous
              // text could stay on a row further down.
              setMarked(undefined);
            }}
            onKeyDown={onKeyDown}
            className="h-8 min-w-0 flex-1 bg-transparent text-base outline-none placeholder:text-ink-3"
          />
          <SecondaryButton size="sm" onClick={close}>
            Esc
          </SecondaryButton>
        </div>
        <p role="status" className="text-center text-ink-2 not-empty:px-4 not-empty:py-8">
          {hint}
        </p>
        <div id={listId} role="listbox" aria-label="Results" className="min-h-0 overflow-y-auto overscroll-contain">
          {results.map((result) => (
            <div
              key={result.id}
              id={`${listId}-${result.id}`}
              role="option"
              tabIndex={-1}
              aria-selected={result === current}
              ref={(row) => {
                // This function is new on each render, so React calls it again whenever the mark
                // moves. `nearest` doesn't scroll a row that is already in full view. The optional
                // call is for environments such as jsdom, which lack the method.
                if (row && result === current) row.scrollIntoView?.({ block: 'nearest' });
              }}
              onClick={() => open(result)}
              onKeyDown={onKeyDown}
              onPointerMove={() => setMarked(result.id)}
              className={`mx-1.5 my-0.5 flex scroll-my-1.5 cursor-pointer items-center gap-3 rounded-md px-2.5 py-2 first:mt-1.5 last:mb-1.5 ${result === current ? 'bg-accent-soft' : ''}`}
            >
              <span className="caps w-16 shrink-0 text-ink-3">{result.type}</span>
              <span className="min-w-0 flex-1">
                <span className="block truncate font-medium">{result.label}</span>
                <span className="block truncate text-ink-2 text-xs">{result.sub}</span>
              </span>
            </div>
          ))}
        </div>
        {query.trim() && isIncomplete && (
          <FailedLists lists={lists} title="Some records could not be searched" className="m-2" />
        )}
      </div>
    </Overlay>
  );
}
