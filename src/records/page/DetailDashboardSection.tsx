import type { ReactNode } from 'react';

/** The DOM id of a section, for scrolling it into view. */
export const detailSectionId = (id: string) => `detail-section-${id}`;

type DetailDashboardSectionProps = {
  id: string;
  title: string;
  count?: number;
  /** Controls shown at the right end of the title's line. */
  actions?: ReactNode;
  compact?: boolean;
  children: ReactNode;
  className?: string;
  bodyClassName?: string;
};

/** A titled card of a record page. */
export const DetailDashboardSection = ({
  id,
  title,
  count,
  actions,
  compact = false,
  children,
  className = '',
  bodyClassName = 'p-4',
}: DetailDashboardSectionProps) => (
  // The scroll margin keeps the section clear of a sticky page header.
  <section
    id={detailSectionId(id)}
    aria-label={title}
    className={`scroll-mt-16 rounded-lg border border-line bg-panel shadow-card ${className}`}
  >
    <div className={`flex items-center gap-2 border-line border-b px-4 ${compact ? 'min-h-9' : 'min-h-11'}`}>
      <h2 className={`caps ${compact ? 'text-ink-3' : 'text-ink-2 text-xs!'}`}>{title}</h2>
      {count !== undefined && <span className="figures text-ink-3 text-xs">{count}</span>}
      {actions && <div className="ml-auto flex items-center gap-2">{actions}</div>}
    </div>
    <div className={bodyClassName}>{children}</div>
  </section>
);
