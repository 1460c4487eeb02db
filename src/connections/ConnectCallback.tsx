import { useEffect, useRef, useState } from 'react';
import {
  announceGoogleResult,
  announceQuickBooksResult,
  readGoogleResult,
  readQuickBooksResult,
} from './connect-results';

const CLOSE_AFTER_MS = 300;

const textsOf = (service: string) => ({
  connected: `${service} connected. You can close this window.`,
  denied: 'Nothing was connected because no permission was granted. You can close this window.',
  error: `${service} could not be connected. Close this window and try again.`,
});

function finishGoogle(query: string) {
  const result = readGoogleResult(query) ?? 'error';
  announceGoogleResult(result);
  return result === 'read_denied'
    ? 'Google is connected, but reading email was not allowed. You can close this window.'
    : textsOf('Google')[result];
}

function finishQuickBooks(query: string) {
  const result = readQuickBooksResult(query) ?? 'error';
  announceQuickBooksResult(result);
  return textsOf('QuickBooks')[result];
}

/** Each announces the result in the query, and gives the sentence that tells it. */
const FINISH = { google: finishGoogle, quickbooks: finishQuickBooks };

/** The page on which a consent window ends: it tells the app the result and closes the window. */
export function ConnectCallback({ service }: { service: keyof typeof FINISH }) {
  const [text, setText] = useState('Finishing up…');
  // React may run an effect twice, and the result must be announced only once.
  const outcome = useRef('');
  useEffect(() => {
    if (!outcome.current) outcome.current = FINISH[service](window.location.search);
    const timers = [setTimeout(() => setText(outcome.current)), setTimeout(() => window.close(), CLOSE_AFTER_MS)];
    return () => timers.forEach(clearTimeout);
  }, [service]);
  return (
    <main className="flex min-h-dvh items-center justify-center bg-panel p-6">
      <div role="status">
        <h1 className="max-w-sm text-center text-base text-ink">{text}</h1>
      </div>
    </main>
  );
}
