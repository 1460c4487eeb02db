import { ENVIRONMENT, ERROR_REPORTS_URL } from '../build-settings';

type Report = (error: unknown, tags?: Record<string, string>) => void;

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
  if (ENVIRONMENT === 'development' || !ERROR_REPORTS_URL) return reportThrough(dropReport);
  const keep = (event: ErrorEvent | PromiseRejectionEvent) =>
    reportError('reason' in event ? event.reason : (event.error ?? event.message));
  window.addEventListener('error', keep);
  window.addEventListener('unhandledrejection', keep);
  const load = async () => {
    // If the library can't load, reports are dropped, or the queue of early errors would grow without limit.
    const send = await import('./reporter').then(({ startReporter }) => startReporter()).catch(() => dropReport);
    window.removeEventListener('error', keep);
    window.removeEventListener('unhandledrejection', keep);
    reportThrough(send);
  };
  const whenDrawn = () => setTimeout(load, 1000);
  if (document.readyState === 'complete') whenDrawn();
  else window.addEventListener('load', whenDrawn, { once: true });
}
