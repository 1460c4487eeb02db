import type { ReactNode } from 'react';
import { coverMark } from '../../kit/focus';
import { AlertTriangleIcon, LockIcon } from '../../kit/icons';

/**
 * Stacks banners at the bottom of the window. Render it last on a page: it takes up room at the page's end, so that
 * covered content can be scrolled clear of the banners.
 * In a low window a reminder waits at the end of the page and gives way to alerts, which always stay in sight.
 * It waits there also on a screen that keeps its own buttons at the bottom, in a bar marked `data-action-bar`.
 */
export const BottomBanners = ({ children }: { children: ReactNode }) => (
  <div className="pointer-events-none sticky bottom-0 z-popover mx-auto flex w-[min(100%,100vw-2rem)] max-w-140 flex-col gap-2 not-empty:pt-4 not-empty:pb-[max(1rem,env(safe-area-inset-bottom))] *:pointer-events-auto has-[[data-resting]:only-child]:static [main:has([data-action-bar])_&]:not-has-[[role=alert]]:static low:not-has-[[role=alert]]:static low:has-[[role=alert]]:*:[[role=status]]:hidden low:gap-1 low:not-empty:py-0">
    {children}
  </div>
);

const KINDS = {
  /** An alert reports that a request failed. */
  alert: { Icon: AlertTriangleIcon, ink: 'text-warning', box: 'border-warning/40 bg-warning-soft' },
  /** A status is a reminder that can wait. */
  status: { Icon: LockIcon, ink: 'text-accent-ink', box: 'border-line bg-raised' },
};

type BannerProps = {
  role: keyof typeof KINDS;
  'aria-label'?: string;
  text: string;
  /** A resting banner stays at the end of the page instead of floating, as long as it is the only banner. */
  resting?: boolean;
  children: ReactNode;
};

/** A banner for `BottomBanners`. `children` are its buttons. */
export function Banner({ role, text, resting, children, ...label }: BannerProps) {
  const { Icon, ink, box } = KINDS[role];
  return (
    <div
      role={role}
      {...label}
      {...coverMark}
      data-resting={resting || undefined}
      className={`flex animate-pop flex-wrap items-center justify-end gap-x-4 gap-y-2 rounded-lg border px-4 py-3 text-sm shadow-menu low:py-1.5 ${box}`}
    >
      <p className="flex flex-1 basis-64 gap-2.5 [overflow-wrap:anywhere]">
        <Icon size={16} className={`mt-0.5 shrink-0 ${ink}`} />
        <span className="min-w-0 low:max-h-[20dvh] low:overflow-y-auto">{text}</span>
      </p>
      <div className="flex items-center gap-3">{children}</div>
    </div>
  );
}
