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
  initialScope: { tags, attributes: tags }, // errors carry the first, traces the second
  release: REVISION || undefined,
  beforeSend: scrubLinkTokens,
  // Traces leave span by span. The hook for whole transactions would never be called.
  beforeSendSpan: scrubLinkTokens,
  beforeBreadcrumb: scrubLinkTokens,
  dataCollection: { userInfo: false },
  // Otherwise the library adds headers to our requests and its own words to the errors that people read.
  tracePropagationTargets: [],
  enhanceFetchErrorMessages: 'report-only' as const,
};

const early: Parameters<Report>[] = [];
let report: Report = (...call) => void early.push(call);

/** Sends an error to error reporting; what comes before that has loaded is kept and sent then. */
export const reportError: Report = (error, tags) => report(error, tags);

function reportThrough(next: Report) {
  report = next;
  for (const call of early.splice(0)) next(...call);
}
const dropReport: Report = () => {};

/** Once a page load. The reporting code is large, so it comes after the first view. */
export function startErrorReports() {
  if (!options.enabled || !options.dsn) return reportThrough(dropReport);
  const keep = (event: ErrorEvent | PromiseRejectionEvent) =>
    reportError('reason' in event ? event.reason : (event.error ?? event.message));
  window.addEventListener('error', keep);
  window.addEventListener('unhandledrejection', keep);
  const load = async () => {
    // Blocked or offline: without an end the list of early errors would grow for as long as the page is open.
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
