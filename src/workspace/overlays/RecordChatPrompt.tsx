import { StartRecordChatPrompt } from '../../chat/dialogs/StartRecordChatPrompt';
import { SyncRecordChatPrompt } from '../../chat/dialogs/SyncRecordChatPrompt';
import { setNeverAskToStart } from '../../chat/record-chats';
import { useHandle, useWorkspace } from '../workspace';

/** Mounts the question about a record's chat, and hands the answer to whoever asked. */
export function RecordChatPrompt() {
  const w = useHandle();
  const request = useWorkspace((state) => state.recordChatRequest);
  const members = useWorkspace(({ data }) => data.teamMembers);
  const selfId = useWorkspace(({ server }) => server?.me.user.id);
  const close = () => w.setState({ recordChatRequest: null });

  if (!request) return null;
  if (request.kind === 'sync') {
    return (
      <SyncRecordChatPrompt
        key={JSON.stringify(request.preview)}
        preview={request.preview}
        recordName={request.recordName}
        onAnswer={(answer) => {
          request.receive(answer);
          close();
        }}
      />
    );
  }
  const people = members
    .filter(({ id, role, status }) => /^\d+$/.test(id) && role !== 'Vendor' && status !== 'Disabled')
    .map(({ id, name, email }) => ({ id: Number(id), name, email }))
    .filter(({ id }) => id !== selfId);
  return (
    <StartRecordChatPrompt
      people={people}
      onAnswer={(memberIds, neverAsk) => {
        if (neverAsk) setNeverAskToStart();
        request.receive(memberIds);
        close();
      }}
    />
  );
}
