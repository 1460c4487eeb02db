import { type ReactNode, useEffect, useRef } from 'react';
import { IconButton, LinkButton } from '../../kit/Button';
import { XIcon } from '../../kit/icons';
import { focusTrail, returnFocus } from '../../kit/pop-ups/layers';

type PaneTabsProps<Tab> = { label: string; tabs: readonly Tab[]; current: Tab; onTab: (tab: Tab) => void };

/** A low row of tabs. They are plain buttons, because some of them open a dialog instead of a pane. */
export const PaneTabs = <Tab extends string>({ label, tabs, current, onTab }: PaneTabsProps<Tab>) => (
  <nav aria-label={label} className="flex shrink-0 gap-2 px-2.5 shadow-[inset_0_-1px_0_var(--color-line)]">
    {tabs.map((tab) => (
      <button
        key={tab}
        type="button"
        aria-current={tab === current || undefined}
        onClick={() => onTab(tab)}
        className={`relative h-9 px-1.5 -outline-offset-2 transition-colors ${tab === current ? 'font-semibold text-ink after:absolute after:inset-x-1.5 after:bottom-0 after:h-0.5 after:bg-accent' : 'text-ink-2 hover:text-ink'}`}
      >
        {tab}
      </button>
    ))}
  </nav>
);

const WIDTHS = ['w-4/5', 'w-3/5', 'w-2/3', 'w-1/2'];

/** Grey bars in the place of rows that are loading. */
export const Placeholders = ({ count, className }: { count: number; className: string }) => (
  <div role="status" aria-label="Loading" className="space-y-2">
    {WIDTHS.slice(0, count).map((width) => (
      <div key={width} className={`rounded-md bg-press ${width} ${className}`} />
    ))}
  </div>
);

type SidePaneProps = {
  title: string;
  subtitle?: string;
  closeLabel: string;
  onClose: () => void;
  className: string;
  children: ReactNode;
};

/** The pane beside the conversation, which lies over it in a narrow window. It takes the focus, and gives it back. */
export function SidePane({ title, subtitle, closeLabel, onClose, className, children }: SidePaneProps) {
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => {
    const trail = focusTrail();
    heading.current?.focus({ preventScroll: true });
    return () => returnFocus(trail);
  }, []);
  return (
    <section
      aria-label={title}
      className={`flex min-h-0 shrink-0 flex-col border-line bg-panel max-lg:absolute max-lg:inset-y-0 max-lg:right-0 max-lg:z-header lg:border-l ${className}`}
    >
      <header className="flex h-13 shrink-0 items-center gap-2 pr-2 pl-4">
        <div className="min-w-0 flex-1">
          <h2 ref={heading} tabIndex={-1} className="font-semibold text-base outline-none">
            {title}
          </h2>
          {subtitle && <p className="truncate text-ink-3 text-xs">{subtitle}</p>}
        </div>
        <IconButton name={closeLabel} onClick={onClose}>
          <XIcon size={16} />
        </IconButton>
      </header>
      {children}
    </section>
  );
}

/** A line above a list that could not be brought up to date. */
export const ReloadFailure = ({ why, onRetry }: { why: string; onRetry: () => void }) => (
  <p role="alert" className="shrink-0 bg-danger-soft px-4 py-2 text-xs">
    {why} <LinkButton onClick={() => onRetry()}>Try again</LinkButton>
  </p>
);
