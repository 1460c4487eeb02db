import type { ReactNode } from 'react';
import { ModalCloseButton } from '../../kit/Button';
import { Overlay } from '../../kit/pop-ups/Overlay';

/** The card of the landing page's two dialogs. */
export const Greeting = ({ label, onClose, children }: { label: string; onClose: () => void; children: ReactNode }) => (
  <Overlay onClose={onClose} closeLabel="Dismiss" className="z-dialog flex items-center justify-center p-4">
    <div
      role="dialog"
      aria-modal="true"
      aria-label={label}
      tabIndex={-1}
      className="relative max-h-full w-full max-w-100 animate-pop overflow-y-auto rounded-xl bg-raised shadow-dialog outline-none"
    >
      {children}
      <ModalCloseButton onClose={onClose} className="absolute! top-3 right-3 bg-raised" />
    </div>
  </Overlay>
);
