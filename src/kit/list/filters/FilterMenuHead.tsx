import { LinkButton } from '../../Button';

type FilterMenuHeadProps = {
  title: string;
  clearLabel?: string;
  /** Pass false to hide the clear button while there is nothing to clear. */
  onClear: (() => void) | false;
  role?: 'menuitem';
};

/** The heading of a section in a filter menu, with a button that clears the section. */
export const FilterMenuHead = ({ title, clearLabel = 'Clear', onClear, role }: FilterMenuHeadProps) => (
  <div role={role && 'presentation'} className="flex min-h-6 items-center justify-between gap-3 text-xs">
    <span className="font-semibold">{title}</span>
    {onClear && (
      <LinkButton
        role={role}
        onClick={(event) => {
          // Clearing removes this button, so the focus moves to the menu first.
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
