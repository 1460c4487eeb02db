import { AppSelect } from '../../kit/fields/AppSelect';
import type { SlackLinking } from './use-slack-linking';

/** Chooses among the Slack channels, which are loaded when the select is first opened. */
export function ChannelSelect({ linking, id, size }: { linking: SlackLinking; id?: string; size?: 'sm' }) {
  const { value: channels, loading } = linking.channels;
  return (
    <AppSelect
      id={id}
      size={size}
      aria-label={id ? undefined : 'Existing Slack channel'}
      placeholder={channels ? 'Choose a channel…' : 'Pick an existing channel…'}
      emptyText={loading ? 'Loading…' : undefined}
      options={(channels ?? []).map(({ id, name, is_private }) => ({
        value: id,
        label: `${is_private ? '🔒 ' : '#'}${name}`,
      }))}
      value={linking.chosenId}
      disabled={linking.busy}
      onOpen={linking.askForChannels}
      onChange={linking.choose}
    />
  );
}

/** The hint under an empty select, without its full stop. */
export const noChannelText = (privateOnly = true) =>
  `No channel to pick yet. In Slack, invite @Plovrin to a ${privateOnly ? 'private ' : ''}channel first`;
