import type { ReactNode } from 'react';

type SectionTitleProps = {
  title: ReactNode;
  subtitle?: ReactNode;
  /** A control shown at the right end of the heading. */
  action?: ReactNode;
  hideSubtitleOnMobile?: boolean;
};

/** The `h1` of a screen. Use one per screen. */
export const SectionTitle = ({ title, subtitle, action, hideSubtitleOnMobile = true }: SectionTitleProps) => (
  <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-2">
    <div className="min-w-0 flex-1 basis-32">
      <h1 className="truncate font-semibold text-ink text-lg outline-none lg:text-xl">{title}</h1>
      {subtitle && (
        <p className={`text-ink-3 text-sm [overflow-wrap:anywhere] ${hideSubtitleOnMobile ? 'max-lg:hidden' : ''}`}>
          {subtitle}
        </p>
      )}
    </div>
    {action && <div className="flex shrink-0 items-center gap-2">{action}</div>}
  </div>
);
