import { BUILD_TARGET, ENVIRONMENT, ERROR_REPORTS_URL, REVISION } from '../build-settings';
import { scrubLinkTokens } from './scrub';

type Tags = Record<string, string>;
type Report = (error: unknown, tags?: Tags) => void;

const tags: Tags = { build_target: BUILD_TARGET };

const options = {
  dsn: ERROR_REPORTS_URL,
  environment: ENVIRONMENT,
  enabled: ENVIRONMENT !== 'development',
  tracesSampleRate: 0.1,
  initialScope: { tags, attributes: tags }, // Errors carry `tags`; traces carry `attributes`.
  release: REVISION || undefined,
  beforeSend: scrubLinkTokens,
  // Traces are sent span by span, so `beforeSendTransaction` would never be called.
  beforeSendSpan: scrubLinkTokens,
  beforeBreadcrumb: scrubLinkTokens,
  dataCollection: { userInfo: false },
  // These two options stop the library from adding headers to our requests and text to errors that users see.
  tracePropagationTargets: [],
  enhanceFetchErrorMessages: 'report-only' as const,
};

const early: Parameters<Report>[] = [];
let report: Report = (...call) => void early.push(call);

/** Reports an error. Errors raised before the reporting library has loaded are queued and sent afterwards. */
export const reportError: Report = (error, tags) => report(error, tags);

function reportThrough(next: Report) {
  report = next;
  for (const call of early.splice(0)) next(...call);
}
const dropReport: Report = () => {};

/** Starts error reporting; call once per page load. The library is large, so it loads after the first view. */
export function startErrorReports() {
  if (!options.enabled || !options.dsn) return reportThrough(dropReport);
  const keep = (event: ErrorEvent | PromiseRejectionEvent) =>
    reportError('reason' in event ? event.reason : (event.error ?? event.message));
  window.addEventListener('error', keep);
  window.addEventListener('unhandledrejection', keep);
  const load = async () => {
    // If the library can't load, reports are dropped, or the queue of early errors would grow without limit.
    const send = await loadLibrary().catch(() => dropReport);
    window.removeEventListener('error', keep);
    window.removeEventListener('unhandledrejection', keep);
    reportThrough(send);
  };
  const whenDrawn = () => setTimeout(load, 1000);
  if (document.readyState === 'complete') whenDrawn();
  else window.addEventListener('load', whenDrawn, { once: true });
}

async function loadLibrary(): Promise<Report> {
  const { init, captureException, browserTracingIntegration } = await import('@sentry/react');
  init({ ...options, integrations: [browserTracingIntegration()] });
  return (error, tags) => void captureException(error, { tags });
}
