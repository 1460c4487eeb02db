import type { ReactNode } from 'react';
import { PlovrinFooter } from './PlovrinFooter';
import { SiteHeader } from './SiteHeader';

/**
 * A public page between the site's header and footer. It needs an `AuthProvider` around it. The main area is at least as
 * high as the window, so that content which comes late pushes no footer away in view.
 */
export const SitePageShell = ({ home = false, children }: { home?: boolean; children: ReactNode }) => (
  <div className="bg-panel">
    <SiteHeader home={home} />
    <main className="min-h-dvh">{children}</main>
    <PlovrinFooter productLinksAbsolute={!home} />
  </div>
);
