import type { ReactNode } from 'react';
import { AnchoredMenu } from '../../kit/pop-ups/AnchoredMenu';

type ComposerPopoverProps = { label: string; trigger: HTMLElement; onClose: () => void; children: ReactNode };

/** A small panel at a button of the formatting toolbar. The composer is at the window's foot, so it opens upwards. */
export const ComposerPopover = ({ label, ...panel }: ComposerPopoverProps) => (
  <AnchoredMenu
    role="dialog"
    aria-label={label}
    minWidth={272}
    estimatedHeight={240}
    align="start"
    firstFocus={(root) => root.querySelector<HTMLElement>('input, [aria-pressed=true]')}
    {...panel}
  />
);
