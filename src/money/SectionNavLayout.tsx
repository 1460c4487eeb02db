import type { ReactNode } from 'react';

type SectionLink = { label: string; on: boolean; pick: () => void };

type SectionNavLayoutProps = { title: string; links: SectionLink[]; hideNav?: boolean; children: ReactNode };

const ON = 'border-transparent bg-invert font-medium text-on-invert';
const OFF = 'border-edge text-ink-2 hover:bg-press hover:text-ink max-xl:bg-panel';

/**
 * Links between the parts of a section: a side column on wide screens, a row above the content on narrow ones. Below
 * 1280 px, a column would push the status and the menu of each row out of sight.
 */
export const SectionNavLayout = ({ title, links, hideNav = false, children }: SectionNavLayoutProps) => (
  <div className="flex flex-1 gap-3 max-xl:flex-col xl:gap-6">
    {links.length > 0 && !hideNav && (
      <nav aria-label={`${title} sections`} className="flex shrink-0 gap-1.5 xl:w-36 xl:flex-col xl:gap-0.5">
        <p className="caps px-2.5 py-1 text-ink-3 max-xl:hidden">{title}</p>
        {links.map(({ label, on, pick }) => (
          <button
            key={label}
            type="button"
            aria-current={on ? 'page' : undefined}
            onClick={pick}
            className={`h-8 rounded-full px-3.5 text-left text-sm transition-colors max-xl:border xl:rounded-md xl:px-2.5 ${on ? ON : OFF}`}
          >
            {label}
          </button>
        ))}
      </nav>
    )}
    <div className="flex min-w-0 flex-1 flex-col gap-4">{children}</div>
  </div>
);
