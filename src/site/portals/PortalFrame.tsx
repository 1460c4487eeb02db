/*
 * Gives the portal pages their header, their column and a place for one notice at a time. The
 * content is a function that receives `say`; calling it stores a message, which stays until its
 * time is up or it is closed.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { PlovrinLogo } from '../../kit/PlovrinLogo';
import { NOTICE_MS, NoticePlace } from '../../kit/pop-ups/Notice';
import { StatusPill } from '../../kit/StatusPill';
import { companies } from '../../state/sample/companies';

export const PORTAL_CARD = 'rounded-lg border border-line bg-panel p-4 shadow-card';

type PortalFrameProps = {
  title: string;
  /**
   * An id missing from the sample companies leaves the name blank.
   */
  companyId: string;
  status?: string;
  /** Draws the page. The sample's buttons do nothing but `say` something. */
  children: (say: (message: string) => void) => ReactNode;
};

export function PortalFrame({ title, companyId, status, children }: PortalFrameProps) {
  // The id rises while a notice is up, so the same text said twice still counts as new: 1, then 2.
  // After closing it starts at 1 again.
  const [notice, setNotice] = useState<{ id: number; message: string } | null>(null);
  // A new message clears the old timer, which would otherwise take the new one away too early.
  useEffect(() => {
    if (!notice) return;
    const timer = setTimeout(() => setNotice(null), NOTICE_MS.info);
    return () => clearTimeout(timer);
  }, [notice]);
  return (
    <div className="min-h-dvh bg-canvas text-ink text-sm">
      <header className="border-line border-b bg-panel">
        <div className="mx-auto flex h-14 max-w-5xl items-center gap-3 px-4 sm:px-6">
          <PlovrinLogo size="md" rounded="lg" priority />
          <div className="mr-auto min-w-0">
            <p className="font-semibold">{title}</p>
            <p className="truncate text-ink-3 text-xs">
              {companies.find(({ id }) => id === companyId)?.name} · via Plovrin
            </p>
          </div>
          <StatusPill tone="accent">{status}</StatusPill>
        </div>
      </header>
      <main className="mx-auto grid max-w-5xl grid-cols-1 gap-5 px-4 py-8 sm:px-6">
        {children((message) => setNotice((last) => ({ id: (last?.id ?? 0) + 1, message })))}
      </main>
      <NoticePlace notice={notice} onClose={() => setNotice(null)} />
    </div>
  );
}
