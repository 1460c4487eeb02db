/*
 * Gives results one shape, a tone and a sentence, and holds the sentences for the ways a connect
 * flow can end. Buttons build theirs on the spot with the helpers, while connect results are
 * looked up by their code.
 */
import type { GoogleConnectResult, QuickBooksConnectResult } from '../../connections/connect-results';
import type { SLACK_CONNECT_RESULTS } from '../../connections/slack/status-texts';
import { describeApiError } from '../../lib/requests/api-error';

/** How an action or a connect flow has ended, as the status line tells it. */
export type Outcome = { tone: 'ok' | 'error'; text: string };

export const ok = (text: string): Outcome => ({ tone: 'ok', text });
export const problem = (text: string): Outcome => ({ tone: 'error', text });
/** For a promise's `catch`. `attempt` reads like "Could not disconnect Slack". */
export const failed = (attempt: string) => (failure: unknown) => problem(`${attempt}: ${describeApiError(failure)}`);

/**
 * Being a Record over the result type, the table stops compiling when a result is added without a
 * message. The result read_denied has the error tone although sending and Drive work, because the
 * permission for reading is still lacking.
 */
export const GOOGLE_RESULT_MESSAGES: Record<GoogleConnectResult, Outcome> = {
  connected: ok('Google connected.'),
  denied: problem(
    "Google was not connected: no permission was granted. Tick the permissions on Google's screen to connect.",
  ),
  error: problem('Google could not be connected. Please try again.'),
  read_denied: problem(
    "Reading email was not allowed: tick it on Google's screen to turn it on. Sending and Drive still work.",
  ),
};

export const QUICKBOOKS_RESULT_MESSAGES: Record<QuickBooksConnectResult, Outcome> = {
  connected: ok('QuickBooks connected.'),
  denied: problem('QuickBooks was not connected: no permission was granted.'),
  error: problem('QuickBooks could not be connected. Please try again.'),
};

/**
 * Indexing the list's type by number gives the union of its entries, so list and table must agree.
 * In "taken" the workspace belongs to another organization; in "other_workspace" this organization
 * already has a different one.
 */
export const SLACK_RESULT_MESSAGES: Record<(typeof SLACK_CONNECT_RESULTS)[number], Outcome> = {
  connected: ok('Slack connected.'),
  denied: problem("Slack was not connected: the install was cancelled on Slack's screen."),
  error: problem('Slack could not be connected. Please try again.'),
  taken: problem(
    'That Slack workspace is already connected to another Plovrin organization. Disconnect it there first.',
  ),
  other_workspace: problem(
    'This organization is already connected to a Slack workspace. Disconnect it first to connect a different one.',
  ),
  enterprise: problem('Install Plovrin in one Slack workspace, not across a whole Enterprise Grid organization.'),
  start_in_plovrin: problem(
    'Slack is connected from Plovrin: press Connect Slack here to link your workspace to this organization.',
  ),
};
