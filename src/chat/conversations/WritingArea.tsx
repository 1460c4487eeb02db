/*
 * Provides the foot of a message list, for a conversation and a thread alike: who is typing, the
 * composer, and the choice of pending sends that belong in the list. A parentId of null means the
 * conversation itself, a number means that thread. Both the typing marks and the pending sends are
 * read from the store by these ids.
 */
import { useStore } from 'zustand';
import { sendTyping } from '../chat-api';
import { otherMembers, typingLabel } from '../chat-rules';
import type { PendingSend } from '../chat-types';
import { ChatComposer } from '../composer/ChatComposer';
import { uploadAttachment } from '../message-api';
import { TypingIndicator } from '../messages/TypingIndicator';
import { typingKey } from './apply-event';
import type { Chat } from './chat-store';

/** The pending sends of one thread, or of the open conversation. That one also shows what failed in a closed thread. */
export function usePending(chat: Chat, parentId: number | null) {
  const conversationId = useStore(chat.store, ({ view }) => view.conversationId);
  const threadId = useStore(chat.store, ({ thread }) => thread.parentId);
  const pending = useStore(chat.store, (state) => state.pending);
  // Suppose thread 7 is open. A failed send in thread 5 shows in the conversation, because no open
  // pane would show it, while a failed send in thread 7 shows in that thread alone. An unfailed
  // send in closed thread 5 shows in neither.
  const isHere = (send: PendingSend) =>
    send.parentId === parentId || (parentId === null && send.failed && send.parentId !== threadId);
  return pending.filter((send) => send.conversationId === conversationId && isHere(send));
}

type WritingProps = {
  chat: Chat;
  conversationId: number;
  parentId: number | null;
  placeholder: string;
  allowEveryone?: boolean;
};

/** The typing line and the composer under a list of messages. */
export function WritingArea({ chat, conversationId, parentId, placeholder, allowEveryone }: WritingProps) {
  const conversation = useStore(chat.store, ({ view }) => view.conversation);
  const typists = useStore(chat.store, ({ typing }) => typing[typingKey(conversationId, parentId)]);
  // Empty until the conversation has loaded, so the composer has nobody to offer before then.
  const others = conversation ? otherMembers(conversation, chat.host().selfId) : [];
  // The composer's name holds both ids, so it differs between conversations and between threads. A
  // typing signal that fails is dropped without a notice, since writing and sending do not depend
  // on it.
  return (
    <>
      <TypingIndicator text={typingLabel(Object.values(typists ?? {}).map(({ name }) => name))} />
      <ChatComposer
        name={`message to ${parentId ?? 'all'} in conversation ${conversationId}`}
        placeholder={placeholder}
        allowEveryone={allowEveryone}
        people={others.map(({ user_id, display_name }) => ({ id: user_id, name: display_name }))}
        onUpload={(file) => uploadAttachment(conversationId, file, chat.host().getToken)}
        onTyping={() => void sendTyping(conversationId, parentId, chat.host().getToken).catch(() => {})}
        onSend={(body, mentionIds, attachments) => chat.sendPending(body, parentId, mentionIds, attachments)}
      />
    </>
  );
}
