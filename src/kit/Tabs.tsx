import type { KeyboardEvent } from 'react';

/** `count` may be a placeholder such as "…" while the number loads. */
export type Tab<Id extends string = string> = { id: Id; label: string; count?: number | string };

type TabsProps<Id extends string> = {
  /** The accessible name of the tab list. */
  label: string;
  tabs: readonly Tab<Id>[];
  active: Id;
  onTab: (id: Id) => void;
  /**
   * In a narrow column the tabs stand closer, with plain counts. Those that still don't fit take a second line: a mouse
   * could not scroll to tabs out of sight.
   */
  wraps?: boolean;
  /** Leaves room after each label, so that counts that arrive later don't move the tabs. */
  keepsRoomForCounts?: boolean;
};

type CountLook = Pick<TabsProps<string>, 'wraps' | 'keepsRoomForCounts'> & { isOpen: boolean };

function countClass({ wraps, keepsRoomForCounts, isOpen }: CountLook) {
  if (wraps) return '-ml-0.5 text-ink-3';
  const room = keepsRoomForCounts ? 'min-w-5.5 px-1 empty:invisible' : 'min-w-4.5 px-1.5';
  const colours = isOpen ? 'bg-accent-soft text-accent-ink' : 'bg-press text-ink-2';
  return `inline-flex h-4.5 items-center justify-center rounded-full ${room} ${colours}`;
}

/** A row of tabs with the active one underlined. The arrow keys switch tabs. */
export function Tabs<Id extends string>({
  label: name,
  tabs,
  active,
  onTab,
  wraps,
  keepsRoomForCounts,
}: TabsProps<Id>) {
  const moveByArrow = ({ key, altKey, metaKey, currentTarget }: KeyboardEvent<HTMLElement>) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[key];
    // With Alt or Meta, the arrow keys are the browser's Back and Forward.
    if (!step || altKey || metaKey) return;
    const next = (tabs.findIndex(({ id }) => id === active) + step + tabs.length) % tabs.length;
    currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')[next]?.focus();
    if (tabs[next]) onTab(tabs[next].id);
  };
  const wideGap = keepsRoomForCounts ? '' : 'sm:gap-x-5';
  return (
    <div
      role="tablist"
      aria-label={name}
      onKeyDown={moveByArrow}
      className={`no-scrollbar flex shrink-0 gap-x-3 overflow-x-auto shadow-[inset_0_-1px_0_var(--color-line)] ${wraps ? 'flex-wrap px-3' : `px-4 ${wideGap}`}`}
    >
      {tabs.map(({ id, label, count }) => {
        const isOpen = id === active;
        return (
          <button
            key={id}
            type="button"
            role="tab"
            aria-selected={isOpen}
            tabIndex={isOpen ? 0 : -1}
            onClick={() => onTab(id)}
            className={`-mx-1.5 -outline-offset-2 relative flex h-10 shrink-0 items-center gap-1.5 rounded-md px-1.5 text-sm transition-colors ${
              isOpen
                ? 'font-semibold text-ink after:absolute after:inset-x-1.5 after:bottom-0 after:h-0.5 after:bg-accent has-[:empty]:after:right-8.5'
                : 'text-ink-2 hover:text-ink'
            }`}
          >
            {label}
            {(count !== undefined || keepsRoomForCounts) && (
              <span className={`figures font-medium text-2xs ${countClass({ wraps, keepsRoomForCounts, isOpen })}`}>
                {count}
              </span>
            )}
          </button>
        );
      })}
    </div>
  );
}
