import type { SlackStatus } from './slack-api';

export const SLACK_CONNECT_RESULTS = [
  'connected',
  'denied',
  'error',
  'taken',
  'other_workspace',
  'enterprise',
  'start_in_plovrin',
] as const;

/** The result that Slack's consent page has left in the address's query. */
export function readSlackResult(query: string) {
  const value = new URLSearchParams(query).get('slack');
  return SLACK_CONNECT_RESULTS.find((result) => result === value) ?? null;
}

/** What the settings say about the bills assistant inside Slack. */
export function agentNotice({ connected, agent, can_manage }: SlackStatus) {
  if (!connected) return null;
  if (agent === 'ready') {
    const text =
      'People can ask Plovrin about bills in Slack: message the Plovrin app, or mention @Plovrin in a channel. In a channel, only the person who asked sees the answer.';
    return { text, reconnect: false };
  }
  if (agent !== 'reconnect' || !can_manage) return null;
  return { text: 'Reconnect Slack to ask Plovrin about bills there.', reconnect: true };
}

export function matchedLabel({ matched, total }: Pick<SlackStatus, 'matched' | 'total'>) {
  if (total === 0) return 'No members yet.';
  if (matched !== total) return `${matched} of ${total} of your people are in Slack.`;
  return total === 1 ? 'Your one member is in Slack.' : `All ${total} of your people are in Slack.`;
}

type Headcount = Pick<SlackStatus, 'people' | 'in_workspace'>;
const persons = (count: number) => (count === 1 ? 'person' : 'people');

/** Says what a refresh of the Slack members has changed. */
export function refreshSummary(before: Headcount, after: Headcount) {
  const wasMatched = new Map(before.people.map(({ user_id, slack }) => [user_id, Boolean(slack)]));
  const namesTurned = (isMatched: boolean) =>
    after.people
      .filter(({ user_id, slack }) => Boolean(slack) === isMatched && wasMatched.get(user_id) === !isMatched)
      .map(({ name }) => name)
      .join(', ');
  const found = namesTurned(true);
  const lost = namesTurned(false);
  const rise = after.in_workspace - before.in_workspace;
  const parts = [
    rise > 0 && `${rise} new ${persons(rise)} in Slack`,
    rise < 0 && `${-rise} ${persons(-rise)} left Slack`,
    found && `now found: ${found}`,
    lost && `no longer found: ${lost}`,
  ].filter(Boolean);
  if (parts.length > 0) return `Refreshed: ${parts.join('; ')}.`;
  return `Refreshed: no change. ${after.in_workspace} ${persons(after.in_workspace)} in Slack.`;
}
