import { type ReactNode, useId } from 'react';
import { ModalCloseButton } from '../Button';
import { Overlay } from './Overlay';

type DrawerProps = {
  open: boolean;
  title: ReactNode;
  /** The accessible name, where the title alone says too little. */
  label?: string;
  /** A small word above the title. */
  eyebrow?: string;
  subtitle?: string;
  onClose: () => void;
  /** Escape, Back and a press on the backdrop ask first. "×" closes at once. */
  isUnsaved?: boolean;
  closesOnBackdrop?: boolean;
  /** The accessible name of the backdrop. */
  closeLabel?: string;
  /** The children get the room below the title, unpadded, and scroll themselves. */
  bare?: boolean;
  children: ReactNode;
  /** The class that sets the drawer's maximum width. */
  widthClass?: string;
};

/** A panel at the right edge, over the page. */
export const Drawer = ({ open, ...panel }: DrawerProps) => open && <Panel {...panel} />;

function Panel({
  title,
  label,
  eyebrow,
  subtitle,
  onClose,
  isUnsaved,
  closesOnBackdrop,
  closeLabel,
  bare = false,
  children,
  widthClass = 'max-w-md',
}: Omit<DrawerProps, 'open'>) {
  const id = useId();
  return (
    <Overlay onClose={onClose} isUnsaved={isUnsaved} closeLabel={closeLabel} closesOnBackdrop={closesOnBackdrop}>
      <div
        role="dialog"
        aria-modal="true"
        aria-label={label}
        aria-labelledby={label ? undefined : id}
        tabIndex={-1}
        className={`absolute inset-y-0 right-0 flex w-full animate-drawer flex-col bg-raised pt-[env(safe-area-inset-top)] shadow-dialog outline-none ${widthClass}`}
      >
        <div className="flex min-h-12 shrink-0 items-center justify-between gap-3 border-line border-b pr-2 pl-4">
          <div className="min-w-0 py-2.5">
            {eyebrow && <p className="caps text-ink-3">{eyebrow}</p>}
            <h2 id={id} className="truncate font-semibold text-base">
              {title}
            </h2>
            {subtitle && <p className="text-ink-3 text-xs">{subtitle}</p>}
          </div>
          <ModalCloseButton onClose={onClose} />
        </div>
        {bare ? (
          children
        ) : (
          <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain p-4 pb-[max(1rem,env(safe-area-inset-bottom))]">
            {children}
          </div>
        )}
      </div>
    </Overlay>
  );
}
