import type { ReactNode } from 'react';
import type { Heading } from './console-pages';

type AdminShellProps = Heading & { breadcrumb?: ReactNode; actions?: ReactNode; children: ReactNode };

/** The column of a console page: its heading, its actions and its body. */
export const AdminShell = ({ title, description, breadcrumb, actions, children, ...look }: AdminShellProps) => (
  <div
    className={`mx-auto flex flex-col px-4 md:px-6 ${look.wide ? 'max-w-5xl' : 'max-w-4xl'} ${look.compact ? 'gap-3 py-4' : 'gap-5 py-6'} ${look.fillHeight ? 'md:h-[calc(100dvh-3.5rem)] md:min-h-140' : ''}`}
  >
    <div>
      {breadcrumb && <p className="mb-2">{breadcrumb}</p>}
      <div className="flex flex-wrap items-start justify-between gap-x-6 gap-y-3">
        <div className="min-w-0 flex-1 basis-64 [overflow-wrap:anywhere]">
          <h1 className={`line-clamp-3 font-semibold ${look.compact ? 'text-lg' : 'text-xl'}`}>{title}</h1>
          {description && <p className={`mt-0.5 text-ink-2 ${look.compact ? 'text-xs' : ''}`}>{description}</p>}
        </div>
        {actions && <div className="flex flex-wrap gap-2">{actions}</div>}
      </div>
    </div>
    {children}
  </div>
);
