import type { ReactNode } from 'react';

/** Frames its content as a sheet of paper, which is white in both themes. */
export const DocPreviewFrame = ({ children }: { children: ReactNode }) => (
  <div className="mx-auto w-full border border-paper-line bg-paper p-5 text-paper-ink shadow-card max-sm:border-x-0 sm:min-h-144 sm:max-w-160 sm:rounded-sm sm:p-10">
    {children}
  </div>
);
