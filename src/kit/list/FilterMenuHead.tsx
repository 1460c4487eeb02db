import { LinkButton } from '../Button';

type FilterMenuHeadProps = {
  title: string;
  clearLabel?: string;
  /** Absent while there is nothing to clear. */
  onClear: (() => void) | false;
  role?: 'menuitem';
};

/** Names a part of a filter's menu and takes its choice back. */
export const FilterMenuHead = ({ title, clearLabel = 'Clear', onClear, role }: FilterMenuHeadProps) => (
  <div role={role && 'presentation'} className="flex min-h-6 items-center justify-between gap-3 text-xs">
    <span className="font-semibold">{title}</span>
    {onClear && (
      <LinkButton
        role={role}
        onClick={(event) => {
          // The button goes with what it clears: the focus would leave the menu.
          event.currentTarget.closest<HTMLElement>('[tabindex="-1"]')?.focus();
          onClear();
        }}
        className="-outline-offset-2 h-6"
      >
        {clearLabel}
      </LinkButton>
    )}
  </div>
);
