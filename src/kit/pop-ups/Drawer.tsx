import { type ReactNode, useId } from 'react';
import { ModalCloseButton } from '../Button';
import { Overlay } from './Overlay';

type DrawerProps = {
  open: boolean;
  title: ReactNode;
  onClose: () => void;
  children: ReactNode;
  /** The class that sets the drawer's maximum width. */
  widthClass?: string;
};

/** A panel at the right edge, over the page. */
export const Drawer = ({ open, ...panel }: DrawerProps) => open && <Panel {...panel} />;

function Panel({ title, onClose, children, widthClass = 'max-w-md' }: Omit<DrawerProps, 'open'>) {
  const id = useId();
  return (
    <Overlay onClose={onClose}>
      <div
        role="dialog"
        aria-modal="true"
        aria-labelledby={id}
        tabIndex={-1}
        className={`absolute inset-y-0 right-0 flex w-full animate-drawer flex-col bg-raised pt-[env(safe-area-inset-top)] shadow-dialog outline-none ${widthClass}`}
      >
        <div className="flex h-12 shrink-0 items-center justify-between gap-3 border-line border-b pr-2 pl-4">
          <h2 id={id} className="min-w-0 truncate font-semibold text-base">
            {title}
          </h2>
          <ModalCloseButton onClose={onClose} />
        </div>
        <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain p-4 pb-[max(1rem,env(safe-area-inset-bottom))]">
          {children}
        </div>
      </div>
    </Overlay>
  );
}
