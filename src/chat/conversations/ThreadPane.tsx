/*
 * Shows one thread beside the conversation: its parent message, the replies and a composer. The
 * messages come from the store's `thread` and the unsent replies from usePending, so the pane
 * loads nothing itself and only asks for a reload after an error. Closing it goes through the
 * host. The composer appears once the parent is known, unless that is deleted or the person may
 * only read.
 */
import { useStore } from 'zustand';
import { LoadingState } from '../../kit/states';
import { markedTitle, recordPathOf } from '../chat-rules';
import type { MessageActions } from '../chat-types';
import { MessageList } from '../messages/MessageList';
import type { Chat } from './chat-store';
import { ReloadFailure, SidePane } from './pane-parts';
import { usePending, WritingArea } from './WritingArea';

type ThreadProps = { chat: Chat; conversationId: number; parentId: number; actions: MessageActions };

export function ThreadPane({ chat, conversationId, parentId, actions }: ThreadProps) {
  const conversation = useStore(chat.store, ({ view }) => view.conversation);
  const { parent, replies, error } = useStore(chat.store, ({ thread }) => thread);
  const pending = usePending(chat, parentId);
  // A thread with a record of its own links to that one. Both the type and the id are needed;
  // otherwise the recordPath of the conversation serves.
  const recordType = parent?.thread_record_type;
  const recordId = parent?.thread_record_id;
  const recordPath =
    recordType && recordId ? recordPathOf(recordType, recordId, actions.organizationId) : actions.recordPath;
  const threadActions = useThreadActions(actions, recordPath);
  // The failure notice and the messages do not exclude each other, so replies that are in the
  // store stay readable under an error. The loading text shows only when there is neither.
  return (
    <SidePane
      title="Thread"
      subtitle={conversation ? markedTitle(conversation, actions.selfId) : undefined}
      closeLabel="Close thread"
      onClose={() => chat.host().onOpenThread(null)}
      className="w-full low:scroll-pb-14 low:overflow-y-auto *:first:border-line *:first:border-b lg:w-80 xl:w-104"
    >
      {error && <ReloadFailure why={error} onRetry={chat.reloadThread} />}
      {!parent && !error && <LoadingState label="Loading…" />}
      {parent && (
        <MessageList
          pending={pending}
          thread
          readAtOpen={null}
          markNew={false}
          hasOlder={false}
          loadingOlder={false}
          emptyText=""
          messages={[parent, ...replies]}
          actions={threadActions}
          onLoadOlder={() => {}}
          onRetry={chat.retryPending}
        />
      )}
      {parent && !parent.deleted_at && !actions.readOnly && (
        <WritingArea chat={chat} conversationId={conversationId} parentId={parentId} placeholder="Reply…" />
      )}
    </SidePane>
  );
}

/** As a hook, this gives the same object until an input changes, so that a new reply draws no other row again. */
function useThreadActions(actions: MessageActions, recordPath: string | null): MessageActions {
  'use memo';
  // Keys after the spread win, so the two set to undefined are taken away from the rows of a
  // thread, whatever the conversation passed in.
  return { ...actions, recordPath, onOpenThread: undefined, onMarkUnread: undefined };
}
