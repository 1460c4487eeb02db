/*
 * Shows a channel or record chat with its members, and lets the user add people, leave, archive or
 * delete. Each request runs through the one `save` of `useSaving`, which supplies the busy state
 * and the error shown at the bottom. Archiving and deleting first go through a question held in
 * `asking`; leaving and adding start at once. The dialog keeps no copy of the conversation:
 * results go out through the callbacks, and what it shows follows the `conversation` prop.
 */
import { useState } from 'react';
import { SlackLinkBox } from '../../connections/slack/SlackLinkBox';
import { DangerButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { useSaving } from '../../kit/use-saving';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { addChannelMembers, archiveChannel, deleteChannel, leaveChannel } from '../chat-api';
import type { ChatConversation, ChatMember, ChatPerson } from '../chat-types';
import { ChatDialog } from './ChatDialog';
import { ExternalTag } from './ExternalTag';
import { PeoplePicker } from './PeoplePicker';
import { slackSubjectOf } from './slack-subject';

type ChannelSettingsDialogProps = {
  conversation: ChatConversation;
  /**
   * Everybody who could be offered for adding; those who are members already are filtered out
   * below.
   */
  people: ChatPerson[];
  getToken: TokenGetter;
  canModerate: boolean;
  onClose: () => void;
  /**
   * Receives the conversation as the server returned it after adding or archiving. The caller has
   * to pass it back in as `conversation`, or the dialog goes on showing the old members and state.
   */
  onChanged: (conversation: ChatConversation) => void;
  /**
   * Like `onDeleted`, runs only after the request has succeeded; on failure the dialog stays and
   * shows the error.
   */
  onLeft: () => void;
  onDeleted: () => void;
};

export function ChannelSettingsDialog({
  conversation,
  people,
  getToken,
  canModerate,
  onClose,
  onChanged,
  onLeft,
  onDeleted,
}: ChannelSettingsDialogProps) {
  // `count` comes from the server's `member_count`, not from the length of `members`. The delete
  // question uses it too: 1 gives "1 member", 5 gives "all 5 members".
  const { id, kind, name, topic, members, member_count: count, archived_at } = conversation;
  const [chosen, setChosen] = useState<number[]>([]);
  // Which question is open, if any. Since there is one value for both, asking about one replaces
  // the other, and nothing is sent until the question's own button is pressed.
  const [asking, setAsking] = useState<'delete' | 'archive' | null>(null);
  const { busy, busyWith, error, save } = useSaving<'add' | 'archive' | 'delete' | 'leave'>();
  // While anything is being saved, every button that uses this is disabled, but only the pressed
  // one shows as busy. The add button sets `disabled` again after spreading this, because it must
  // also stay off while nobody is chosen.
  const stateOf = (button: typeof busyWith) => ({ disabled: busy, busy: busyWith === button });
  const slack = slackSubjectOf(conversation);
  const candidates = people.filter((person) => !members.some(({ user_id }) => user_id === person.id));
  // A record chat can be left but not archived or deleted from here, whatever the user's rights.
  const moderates = canModerate && kind === 'channel';

  // The choice is cleared only after the request succeeds, so a failed attempt keeps it for
  // another try. The people added then drop out of the candidates once the new conversation
  // arrives as a prop.
  async function add() {
    onChanged(await addChannelMembers(id, chosen, getToken));
    setChosen([]);
  }
  // The question closes after success only. Once `archived_at` is set, the archive and add buttons
  // and the people picker disappear, while leaving and deleting remain.
  async function archive() {
    onChanged(await archiveChannel(id, getToken));
    setAsking(null);
  }

  return (
    <ChatDialog
      title={kind === 'record' ? name || 'Record chat' : `# ${name || 'Channel'}`}
      onClose={onClose}
      busy={busy}
      footer={
        <>
          {moderates && (
            <SecondaryButton className="text-danger! sm:mr-auto" disabled={busy} onClick={() => setAsking('delete')}>
              Delete channel
            </SecondaryButton>
          )}
          {moderates && !archived_at && (
            <SecondaryButton disabled={busy} onClick={() => setAsking('archive')}>
              Archive channel
            </SecondaryButton>
          )}
          <SecondaryButton
            {...stateOf('leave')}
            onClick={() => save(() => leaveChannel(id, getToken).then(onLeft), 'leave')}
          >
            Leave channel
          </SecondaryButton>
          {!archived_at && (
            <PrimaryButton {...stateOf('add')} disabled={busy || chosen.length === 0} onClick={() => save(add, 'add')}>
              Add people
            </PrimaryButton>
          )}
        </>
      }
    >
      {slack && <SlackLinkBox {...slack} />}
      {asking && (
        <div key={asking} role="alert" className="grid gap-2 rounded-md bg-danger-soft p-3">
          <p className="font-medium">
            {asking === 'delete' ? 'Delete this channel for everyone?' : 'Archive this channel for everyone?'}
          </p>
          <p>
            {asking === 'delete'
              ? `It disappears for ${count === 1 ? '1 member' : `all ${count} members`} and can no longer be opened or searched. Its messages are kept for the record but nobody can read them here. To keep it readable, archive it instead. This is recorded in the audit log.`
              : 'It disappears from the channel list and nothing new can be posted. Its messages stay readable. This is recorded in the audit log.'}
          </p>
          <div className="flex gap-2">
            {asking === 'delete' ? (
              <DangerButton
                {...stateOf('delete')}
                onClick={() => save(() => deleteChannel(id, getToken).then(onDeleted), 'delete')}
              >
                {busyWith === 'delete' ? 'Deleting…' : 'Delete for everyone'}
              </DangerButton>
            ) : (
              <DangerButton {...stateOf('archive')} onClick={() => save(archive, 'archive')}>
                Archive
              </DangerButton>
            )}
            {/* The focus also scrolls the question into sight. */}
            <SecondaryButton autoFocus disabled={busy} onClick={() => setAsking(null)}>
              Keep it
            </SecondaryButton>
          </div>
        </div>
      )}
      {topic && <p className="text-ink-2">{topic}</p>}
      <Members members={members} count={count} />
      {!archived_at && candidates.length > 0 && (
        <PeoplePicker
          caption="Add people"
          label="Add people to the channel"
          people={candidates}
          chosen={chosen}
          onChange={setChosen}
        />
      )}
      {error && (
        <div className="sticky -bottom-1 bg-raised py-1">
          <FormError>{error}</FormError>
        </div>
      )}
    </ChatDialog>
  );
}

/**
 * The heading shows the count it is given, which can differ from the number of rows if the list
 * does not hold everyone.
 */
const Members = ({ members, count }: { members: ChatMember[]; count: number }) => (
  <div>
    <h3 className="mb-1.5 font-medium text-xs">{pluralize(count, 'member')}</h3>
    <ul className="grid grid-cols-1 gap-1">
      {members.map(({ user_id, display_name, active, external, company }) => (
        <li key={user_id} className="flex min-h-6 items-center gap-2">
          <span
            role="img"
            aria-label={active ? 'Active' : 'Away'}
            className={`size-2 shrink-0 rounded-full ${active ? 'bg-success' : 'bg-edge'}`}
          />
          {display_name}
          {external && <ExternalTag company={company} />}
        </li>
      ))}
    </ul>
  </div>
);
