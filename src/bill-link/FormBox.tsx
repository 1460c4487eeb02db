import type { ReactNode } from 'react';

/** One part of the bill's form, under a line. `aside` stands at the right of the title. */
export const FormBox = ({ title, aside, children }: { title?: string; aside?: ReactNode; children: ReactNode }) => (
  <div className="grid grid-cols-1 gap-3 border-line border-t pt-5">
    {title && (
      <div className="flex items-baseline justify-between gap-3">
        <h2 className="shrink-0 font-semibold text-base">{title}</h2>
        {aside}
      </div>
    )}
    {children}
  </div>
);
