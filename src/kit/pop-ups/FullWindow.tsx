import type { ComponentProps, ReactNode } from 'react';
import { Layer } from './Layer';
import { nothing } from './layers';

type FullWindowProps = Pick<ComponentProps<typeof Layer>, 'onClose' | 'busy'> & {
  label: string;
  /** Escape does not close a firm window, and Back asks first. */
  isFirm?: boolean;
  /** Escape and Back ask first. */
  isUnsaved?: boolean;
  children: ReactNode;
};

/** A modal column that covers the whole window, for an editor with a header of its own. */
export const FullWindow = ({ label, isFirm = false, isUnsaved = isFirm, children, ...rest }: FullWindowProps) => (
  <Layer
    modal
    role="dialog"
    aria-modal="true"
    aria-label={label}
    tabIndex={-1}
    isUnsaved={isUnsaved}
    onEscape={isFirm ? nothing : undefined}
    {...rest}
    firstFocus={(root) => root}
    className="fixed inset-0 z-dialog flex animate-fade flex-col bg-panel pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)] text-ink text-sm outline-none"
  >
    {children}
  </Layer>
);
