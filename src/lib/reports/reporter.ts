import { browserTracingIntegration, captureException, init } from '@sentry/react';
import { BUILD_TARGET, ENVIRONMENT, ERROR_REPORTS_URL, REVISION } from '../build-settings';
import { scrubLinkTokens } from './scrub';

const tags = { build_target: BUILD_TARGET };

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

/** Sets the reporting library going, and gives the function that sends one error. */
export function startReporter() {
  init({ ...options, integrations: [browserTracingIntegration()] });
  return (error: unknown, tags?: Record<string, string>) => void captureException(error, { tags });
}
