import { type ReactNode, useState } from 'react';
import { IconButton } from '../Button';
import { MoreVerticalIcon } from '../icons';
import { AnchoredMenu } from './AnchoredMenu';

type RowMenuProps = {
  /** The accessible name of the menu button. */
  label: string;
  /** Renders the entries. Each entry must call `close` itself. */
  children: (close: () => void) => ReactNode;
};

/** A three-dot button that opens a menu. */
export function RowMenu({ label, children }: RowMenuProps) {
  /** The menu is open while `trigger` is set. */
  const [trigger, setTrigger] = useState<HTMLButtonElement | null>(null);
  const close = () => {
    trigger?.focus();
    setTrigger(null);
  };
  return (
    <>
      <IconButton
        name={label}
        aria-haspopup="menu"
        aria-expanded={trigger !== null}
        onClick={({ currentTarget }) => setTrigger(trigger ? null : currentTarget)}
        // Only the touch area needs a positioned button, which costs a list one more layer for each row.
        className={`size-7 md:pointer-fine:static ${trigger ? 'bg-press text-ink!' : ''}`}
      >
        <MoreVerticalIcon size={15} />
      </IconButton>
      {trigger && (
        <AnchoredMenu
          role="menu"
          aria-label={label}
          trigger={trigger}
          onClose={() => setTrigger(null)}
          minWidth={160}
          estimatedHeight={180}
          align="end"
          className="p-1"
        >
          {children(close)}
        </AnchoredMenu>
      )}
    </>
  );
}

type RowMenuItemProps = {
  onClick: () => void;
  danger?: boolean;
  disabled?: boolean;
  children: ReactNode;
};

/** A divider is drawn above the first `danger` item. */
export const RowMenuItem = ({ onClick, danger = false, disabled = false, children }: RowMenuItemProps) => (
  <>
    {danger && <hr className="-mx-1 my-1 border-line first:hidden [[data-danger]+&]:hidden" />}
    <button
      type="button"
      role="menuitem"
      data-danger={danger || undefined}
      disabled={disabled}
      onClick={onClick}
      className={`-outline-offset-2 flex min-h-8 w-full shrink-0 items-center gap-2 rounded-md px-2 py-1 text-left text-sm transition-colors disabled:pointer-events-none disabled:opacity-45 max-md:min-h-10 ${
        danger ? 'text-danger hover:bg-danger-soft' : 'text-ink hover:bg-hover'
      }`}
    >
      <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">{children}</span>
    </button>
  </>
);
