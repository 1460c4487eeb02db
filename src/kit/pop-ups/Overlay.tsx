import type { ReactNode } from 'react';
import { Layer } from './Layer';
import { isPressTaken } from './layers';

type OverlayProps = {
  onClose: () => void;
  /** The name of the dimmed page, which is a button too. */
  closeLabel?: string;
  /** What takes the focus on opening; the panel itself unless told. */
  firstFocus?: (root: HTMLElement) => HTMLElement | null;
  /** The layer it stands on, and how it arranges its panel. */
  className?: string;
  /** The panel, with the role of a dialog. */
  children: ReactNode;
};

const panelOf = (root: HTMLElement) => root.querySelector<HTMLElement>('[role="dialog"]');

/** Dims the page and puts a panel on it: at an edge, or wherever the panel likes to stand. */
export const Overlay = ({
  onClose,
  closeLabel = 'Close',
  firstFocus = panelOf,
  className = 'z-drawer',
  children,
}: OverlayProps) => (
  <Layer
    modal
    onClose={onClose}
    firstFocus={firstFocus}
    className={`fixed inset-0 overflow-clip text-ink text-sm ${className}`}
  >
    <button
      type="button"
      aria-label={closeLabel}
      tabIndex={-1}
      onMouseDown={(event) => event.preventDefault()}
      onClick={({ detail }) => {
        // A press that has closed a menu on the panel leaves the panel open.
        if (detail === 0 || !isPressTaken()) onClose();
      }}
      className="absolute inset-0 animate-fade bg-scrim"
    />
    {children}
  </Layer>
);
