import { useEffect } from 'react';
import { PrimaryButton, SecondaryButton } from '../kit/Button';
import { reportError } from '../lib/reports/error-reports';

const reload = () => window.location.reload();

function useErrorReport(error: unknown) {
  useEffect(() => reportError(error), [error]);
}

/** This screen replaces the whole document, so it can't rely on style sheets, fonts or the session. */
export function GlobalErrorScreen({ error }: { error: unknown }) {
  useErrorReport(error);
  return (
    <main
      style={{
        display: 'grid',
        placeItems: 'center',
        minHeight: '100vh',
        fontFamily: 'system-ui, sans-serif',
        // Both colours are set because the dark theme may still be active.
        background: '#fff',
        color: '#1c1e24',
      }}
    >
      <div style={{ maxWidth: 420, padding: 24, textAlign: 'center' }}>
        <p style={{ fontWeight: 700, fontSize: 16 }}>Plovrin ran into a problem.</p>
        <p style={{ margin: '8px 0 16px', fontSize: 13, color: '#5d5f66' }}>
          Reload the page. If it keeps happening, contact support.
        </p>
        <button type="button" onClick={reload} style={{ padding: '8px 14px', font: 'inherit', fontSize: 14 }}>
          Reload page
        </button>
      </div>
    </main>
  );
}

/** Shown in place of a page that failed to render. `reset` renders the page again. */
export function RouteErrorPage({ error, reset }: { error: unknown; reset: () => void }) {
  useErrorReport(error);
  return (
    <main className="grid min-h-dvh place-items-center px-6 py-10 text-center">
      <div className="max-w-105">
        <h1 className="text-lg font-semibold">This page ran into a problem.</h1>
        <p className="mt-1.5 text-sm text-ink-2">
          Try again. If it keeps happening, reload the page or contact support.
        </p>
        <div className="mt-5 flex flex-wrap justify-center gap-2">
          <PrimaryButton onClick={reset}>Try again</PrimaryButton>
          <SecondaryButton onClick={reload}>Reload page</SecondaryButton>
        </div>
      </div>
    </main>
  );
}
