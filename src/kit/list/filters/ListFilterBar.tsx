import type { ReactNode } from 'react';
import { GhostButton } from '../../Button';
import { SearchIcon } from '../../icons';

type ListFilterBarProps = {
  search: string;
  onSearch: (search: string) => void;
  searchPlaceholder?: string;
  searchLabel?: string;
  filtersActive?: boolean;
  /** Resets search and filters. */
  onClear?: () => void;
  /** A text that says how many results are shown. */
  resultLabel?: string;
  /** The filter controls. */
  children?: ReactNode;
  /** Puts search and filters on one line when the window is wide enough. */
  inline?: boolean;
  /** Content shown at the end of the inline layout's line. */
  trailing?: ReactNode;
};

/** The bar above a list, with the search field followed by the filters. */
export function ListFilterBar({
  search,
  onSearch,
  searchPlaceholder,
  searchLabel = 'Search',
  filtersActive = false,
  onClear,
  resultLabel,
  children,
  inline = false,
  trailing,
}: ListFilterBarProps) {
  // The inline layout wraps, because a filter that is on must never be pushed out of sight.
  const layout = inline ? 'sm:flex sm:flex-wrap' : '';
  return (
    <div className={`grid grid-cols-[minmax(0,1fr)] items-center gap-2 ${layout}`}>
      <label className={`relative block ${inline ? 'sm:max-w-96 sm:flex-1 sm:basis-48' : 'max-w-md'}`}>
        <SearchIcon size={15} className="pointer-events-none absolute inset-y-0 left-2.5 my-auto text-ink-3" />
        <input
          type="search"
          aria-label={searchLabel}
          placeholder={searchPlaceholder}
          value={search}
          onChange={(event) => onSearch(event.target.value)}
          className="h-8 w-full rounded-md border border-edge bg-panel pr-3 pl-8 text-ink text-sm transition-colors hover:border-field focus:border-accent focus:outline-2 focus:outline-accent/30 focus:outline-offset-0 max-md:h-9"
        />
      </label>
      {(children || filtersActive) && (
        <div className="no-scrollbar -m-1 flex items-center gap-2 overflow-x-auto p-1 *:shrink-0 max-sm:gap-1.5 sm:flex-wrap">
          {children}
          {filtersActive && (
            <GhostButton onClick={onClear} className="max-sm:px-2 max-sm:text-xs">
              Clear
            </GhostButton>
          )}
        </div>
      )}
      {resultLabel && (
        <p role="status" className={`figures text-ink-3 text-xs ${inline ? 'sm:order-last sm:basis-full' : ''}`}>
          {resultLabel}
        </p>
      )}
      {inline && trailing && <div className="figures text-ink-3 text-xs sm:ml-auto">{trailing}</div>}
    </div>
  );
}
