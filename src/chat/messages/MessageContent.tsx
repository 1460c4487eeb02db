import { useSaving } from '../../kit/use-saving';
import { useTyped } from '../../kit/use-typed';
import { MAX_MESSAGE } from '../chat-rules';
import type { ChatMessage } from '../chat-types';
import { MessageAttachments } from './MessageAttachments';
import { MessageBody } from './MessageBody';
import { MessageEditor } from './MessageEditor';
import type { AboutMessage } from './Reactions';
import { RecordLinkPreviews } from './RecordLinkPreviews';
import { ActivityMessage, RecordCardMessage } from './SystemMessages';

/** The name of an edit that is not saved yet. */
export const editOf = ({ id, conversation_id }: ChatMessage) => `edit of ${id} in conversation ${conversation_id}`;

function Editing({ message, actions, onClose }: AboutMessage & { onClose: () => void }) {
  const { busy, save } = useSaving();
  const [typed, setTyped] = useTyped<string | null>(editOf(message), null);
  const close = () => {
    setTyped(null);
    onClose();
  };
  function onSave(markup: string) {
    const text = markup.trim();
    if (!text || text.length > MAX_MESSAGE) return;
    void save(async () => {
      if (text === message.body || (await actions.onEdit(message, text))) close();
    });
  }
  return (
    <MessageEditor
      text={typed ?? message.body}
      saving={busy}
      onText={(markup) => setTyped(markup === message.body ? null : markup)}
      onSave={onSave}
      onCancel={close}
    />
  );
}

type MessageContentProps = AboutMessage & { isEditing: boolean; onEdited: () => void };

/** What a message says, or the editor in its place. */
export function MessageContent({ message, actions, isEditing, onEdited }: MessageContentProps) {
  const { body, deleted_at, edited_at, system_kind, mention_ids, attachments } = message;
  const { selfId, nameOf, getToken, onError, recordPath, organizationId } = actions;
  if (deleted_at) return <p className="text-ink-3 italic">This message was deleted.</p>;
  if (system_kind === 'record_card' || system_kind === 'activity') {
    const SystemMessage = system_kind === 'activity' ? ActivityMessage : RecordCardMessage;
    return <SystemMessage message={message} fallbackPath={recordPath} organizationId={organizationId} />;
  }
  if (isEditing) return <Editing message={message} actions={actions} onClose={onEdited} />;
  return (
    <>
      {body && <MessageBody body={body} names={(mention_ids ?? []).map(nameOf)} selfName={nameOf(selfId)} />}
      {edited_at && <p className="text-2xs text-ink-3">(edited)</p>}
      <MessageAttachments files={attachments ?? []} getToken={getToken} onError={onError} />
      <RecordLinkPreviews body={body} getToken={getToken} />
    </>
  );
}
