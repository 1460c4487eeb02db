/*
 * Draws a tab list whose open tab is held by the parent: clicks and arrow keys just report an id
 * through `onTab`, and the look follows once `activeTab` has changed.
 */
import type { KeyboardEvent } from 'react';

export type DetailTab = { id: string; label: string; count?: number };

type DetailTabsProps = { tabs: DetailTab[]; activeTab: string; onTab: (id: string) => void };

/** The views of a record's side column. The arrow keys go from one to the next. */
export function DetailTabs({ tabs, activeTab, onTab }: DetailTabsProps) {
  const moveByArrow = ({ key, currentTarget }: KeyboardEvent<HTMLElement>) => {
    // Any other key gives undefined here, which carries through to `next` and ends the handler.
    const step = { ArrowRight: 1, ArrowLeft: -1 }[key];
    const now = tabs.findIndex(({ id }) => id === activeTab);
    // Adding the length keeps the index from going negative, so the ends wrap: with 3 tabs, left
    // from the first is (0 - 1 + 3) % 3 = 2, and right from the last is 3 % 3 = 0.
    const next = step && (now + step + tabs.length) % tabs.length;
    const tab = next !== undefined && tabs[next];
    if (!tab) return;
    // The index fits because the buttons are drawn in the order of `tabs`. A tabIndex of -1 still
    // lets a script focus the button.
    currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')[next]?.focus();
    onTab(tab.id);
  };
  return (
    <div
      role="tablist"
      aria-label="Details"
      onKeyDown={moveByArrow}
      className="no-scrollbar flex shrink-0 gap-4 overflow-x-auto px-4 shadow-[inset_0_-1px_0_var(--color-line)]"
    >
      {tabs.map(({ id, label, count }) => {
        const isOpen = id === activeTab;
        return (
          <button
            key={id}
            type="button"
            role="tab"
            aria-selected={isOpen}
            tabIndex={isOpen ? 0 : -1}
            onClick={() => onTab(id)}
            className={`-mx-1.5 -outline-offset-2 relative flex h-10 shrink-0 items-center gap-1.5 px-1.5 text-sm transition-colors ${
              isOpen
                ? 'font-semibold text-ink after:absolute after:inset-x-1.5 after:bottom-0 after:h-0.5 after:bg-accent'
                : 'text-ink-2 hover:text-ink'
            }`}
          >
            {label}
            {count !== undefined && (
              <span className="figures inline-flex h-4.5 min-w-4.5 items-center justify-center rounded-full bg-press px-1.5 font-medium text-2xs text-ink-2">
                {count}
              </span>
            )}
          </button>
        );
      })}
    </div>
  );
}
