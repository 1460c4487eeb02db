import type { KeyboardEvent } from 'react';

export type WorkTab = 'needs' | 'waiting';

type TaskTabsProps = {
  workTab: WorkTab;
  onTab: (tab: WorkTab) => void;
  focusCount: number;
  waitingCount: number;
  loading?: boolean;
};

/** What needs the person, and what is with somebody else. The arrow keys change between them. */
export function TaskTabs({ workTab, onTab, focusCount, waitingCount, loading = false }: TaskTabsProps) {
  const tabs = [
    { id: 'needs', label: 'Needs you', count: focusCount },
    { id: 'waiting', label: 'Waiting on others', count: waitingCount },
  ] as const;

  function onKeyDown({ key, currentTarget }: KeyboardEvent<HTMLElement>) {
    if (key !== 'ArrowLeft' && key !== 'ArrowRight') return;
    currentTarget.querySelector<HTMLElement>('[aria-selected="false"]')?.focus();
    onTab(workTab === 'needs' ? 'waiting' : 'needs');
  }

  return (
    <div
      role="tablist"
      aria-label="Tasks"
      onKeyDown={onKeyDown}
      className="flex gap-5 px-4 shadow-[inset_0_-1px_0_var(--color-line)]"
    >
      {tabs.map(({ id, label, count }) => {
        const isOpen = id === workTab;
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
            <span
              className={`figures inline-flex h-4.5 min-w-4.5 items-center justify-center rounded-full px-1.5 font-medium text-2xs ${
                isOpen ? 'bg-accent-soft text-accent-ink' : 'bg-press text-ink-2'
              }`}
            >
              {loading ? '…' : count}
            </span>
          </button>
        );
      })}
    </div>
  );
}
