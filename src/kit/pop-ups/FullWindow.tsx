import type { ReactNode } from 'react';
import { Layer } from './Layer';

type FullWindowProps = {
  label: string;
  /** Called on Escape. Without it, only the content's own buttons close the window. */
  onClose?: () => void;
  children: ReactNode;
};

/** A modal column that covers the whole window, for an editor with a header of its own. */
export const FullWindow = ({ label, onClose, children }: FullWindowProps) => (
  <Layer
    modal
    role="dialog"
    aria-modal="true"
    aria-label={label}
    tabIndex={-1}
    onClose={() => onClose?.()}
    firstFocus={(root) => root}
    className="fixed inset-0 z-dialog flex animate-fade flex-col bg-panel pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)] text-ink text-sm outline-none"
  >
    {children}
  </Layer>
);
