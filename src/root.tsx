import '@fontsource-variable/hanken-grotesk';
import './styles.css';
import { type ReactNode, useEffect } from 'react';
import { Links, Meta, Outlet, Scripts, ScrollRestoration } from 'react-router';
import type { Route } from './+types/root';
import { GlobalErrorScreen } from './auth/error-screens';
import { focusPressedButtons } from './kit/focus';
import { REVISION } from './lib/build-settings';
import { THEME_SCRIPT } from './lib/device/theme';

export const links: Route.LinksFunction = () => [
  // A browser may decode the icon again at each change of address, and an SVG costs it a whole document.
  { rel: 'icon', href: '/favicon.png', type: 'image/png' },
  { rel: 'apple-touch-icon', href: '/apple-touch-icon.png' },
];

export function Layout({ children }: { children: ReactNode }) {
  return (
    // The theme script may change `data-theme` before hydration.
    <html lang="en" data-theme="light" suppressHydrationWarning>
      <head>
        <meta charSet="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover" />
        <meta name="revision" content={REVISION} />
        {/* biome-ignore lint/security/noDangerouslySetInnerHtml: our own constant, run before anything is drawn */}
        <script dangerouslySetInnerHTML={{ __html: THEME_SCRIPT }} />
        <Meta />
        <Links />
      </head>
      <body>
        {children}
        <ScrollRestoration />
        <Scripts />
      </body>
    </html>
  );
}

export default function Root() {
  useEffect(focusPressedButtons, []);
  return <Outlet />;
}

/** The root error boundary, for errors that a page's own boundary can't catch. */
export function ErrorBoundary({ error }: Route.ErrorBoundaryProps) {
  return <GlobalErrorScreen error={error} />;
}
