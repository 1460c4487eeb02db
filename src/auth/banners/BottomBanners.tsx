import type { ReactNode } from 'react';
import { AlertTriangleIcon, LockIcon } from '../../kit/icons';

/**
 * The banners at the foot of the window, one above the other. The last piece of a page: they take up room at its end,
 * so that whatever they cover can be scrolled clear of them.
 */
export const BottomBanners = ({ children }: { children: ReactNode }) => (
  <div className="pointer-events-none sticky bottom-0 z-popover mx-auto flex w-[min(100%,100vw-2rem)] max-w-140 flex-col gap-2 not-empty:pt-4 not-empty:pb-[max(1rem,env(safe-area-inset-bottom))] *:pointer-events-auto has-[[data-resting]:only-child]:static [@media(height<30rem)]:static">
    {children}
  </div>
);

const KINDS = {
  /** Something that was asked for did not work. */
  alert: { Icon: AlertTriangleIcon, ink: 'text-warning', box: 'border-warning/40 bg-warning-soft' },
  /** Can wait. */
  status: { Icon: LockIcon, ink: 'text-accent-ink', box: 'border-line bg-raised' },
};

type BannerProps = {
  role: keyof typeof KINDS;
  'aria-label'?: string;
  text: string;
  resting?: boolean;
  children: ReactNode;
};

/** `children` are its buttons. */
export function Banner({ role, text, resting, children, ...label }: BannerProps) {
  const { Icon, ink, box } = KINDS[role];
  return (
    <div
      role={role}
      {...label}
      data-resting={resting || undefined}
      className={`flex animate-pop flex-wrap items-center justify-end gap-x-4 gap-y-2 rounded-lg border px-4 py-3 text-sm shadow-menu ${box}`}
    >
      <p className="flex flex-1 basis-64 gap-2.5 [overflow-wrap:anywhere]">
        <Icon size={16} className={`mt-0.5 shrink-0 ${ink}`} />
        <span className="min-w-0">{text}</span>
      </p>
      <div className="flex items-center gap-3">{children}</div>
    </div>
  );
}
