import type { ReactNode } from 'react';
import { Layer } from './Layer';
import { innermost, isPressTaken } from './layers';

type OverlayProps = {
  onClose: () => void;
  /** Escape, Back and a press on the backdrop ask first. */
  isUnsaved?: boolean;
  /** The accessible name of the backdrop, which is a close button. */
  closeLabel?: string;
  /** When false, a press on the backdrop does nothing. */
  closesOnBackdrop?: boolean;
  /** Picks the element to focus on opening. The default is the panel itself. */
  firstFocus?: (root: HTMLElement) => HTMLElement | null;
  /** Classes for the z-index and for positioning the panel. */
  className?: string;
  /** The panel, which must have `role="dialog"`. */
  children: ReactNode;
};

const panelOf = (root: HTMLElement) => root.querySelector<HTMLElement>('[role="dialog"]');

/** Dims the page behind a modal panel. */
export const Overlay = ({
  onClose,
  isUnsaved,
  closeLabel = 'Close',
  closesOnBackdrop = true,
  firstFocus = panelOf,
  className = 'z-drawer',
  children,
}: OverlayProps) => (
  <Layer
    modal
    onClose={onClose}
    isUnsaved={isUnsaved}
    firstFocus={firstFocus}
    className={`fixed inset-0 overflow-clip text-ink text-sm ${className}`}
  >
    <button
      type="button"
      aria-label={closeLabel}
      aria-hidden={!closesOnBackdrop || undefined}
      tabIndex={-1}
      onMouseDown={(event) => event.preventDefault()}
      onClick={({ detail }) => {
        // A press that has closed a menu on the panel leaves the panel open.
        if (closesOnBackdrop && (detail === 0 || !isPressTaken())) innermost()?.close();
      }}
      className="absolute inset-0 animate-fade bg-scrim"
    />
    {children}
  </Layer>
);
