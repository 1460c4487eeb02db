import { scrubLinkTokens } from './scrub';
import { BUILD_TARGET, ENVIRONMENT, ERROR_REPORTS_URL, REVISION } from './settings';

type Tags = Record<string, string>;
type Report = (error: unknown, tags?: Tags) => void;

export const errorReportOptions = {
  dsn: ERROR_REPORTS_URL,
  environment: ENVIRONMENT,
  enabled: ENVIRONMENT !== 'development',
  tracesSampleRate: 0.1,
  initialScope: { tags: { build_target: BUILD_TARGET } },
  release: REVISION || undefined,
  beforeSend: scrubLinkTokens,
  beforeSendTransaction: scrubLinkTokens,
  beforeBreadcrumb: scrubLinkTokens,
};

const early: Parameters<Report>[] = [];
let report: Report = (...call) => void early.push(call);

/** Sends an error to error reporting; what comes before that has loaded is kept and sent then. */
export const reportError: Report = (error, tags) => report(error, tags);

/** Once a page load. The reporting code is large, so it comes after the first view. */
export function startErrorReports() {
  if (!errorReportOptions.enabled || !errorReportOptions.dsn) {
    report = () => {};
    early.length = 0;
    return;
  }
  const keep = (event: ErrorEvent | PromiseRejectionEvent) =>
    reportError('reason' in event ? event.reason : event.error);
  window.addEventListener('error', keep);
  window.addEventListener('unhandledrejection', keep);
  const load = async () => {
    const { init, captureException, browserTracingIntegration } = await import('@sentry/react');
    init({ ...errorReportOptions, integrations: [browserTracingIntegration()] });
    window.removeEventListener('error', keep);
    window.removeEventListener('unhandledrejection', keep);
    report = (error, tags) => void captureException(error, { tags });
    for (const call of early.splice(0)) report(...call);
  };
  const whenDrawn = () => setTimeout(() => void load().catch(() => {}), 1000);
  if (document.readyState === 'complete') whenDrawn();
  else window.addEventListener('load', whenDrawn, { once: true });
}
