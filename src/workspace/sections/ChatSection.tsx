/*
 * Connects the chat screen to the workspace. The open conversation, the open thread and the
 * permissions come from the workspace state, and choices made in the chat go back through
 * `goTogether`, so the place in the store decides what is open. Opening another conversation also
 * clears the thread.
 */
import { useEffect } from 'react';
import { ChatWorkspace } from '../../chat/conversations/ChatWorkspace';
import { showNotice } from '../notice';
import { personMay } from '../person';
import { takeEntry } from '../place/entry';
import { goTogether } from '../place/go-together';
import { useHandle, useWorkspace } from '../workspace';
import { chatOutsider, chatPeople } from './chat-people';

export function ChatSection() {
  const w = useHandle();
  const server = useWorkspace((state) => state.server);
  const { chatConversationId, chatThreadId } = useWorkspace(({ place }) => place);
  const people = useWorkspace(chatPeople);
  const canModerate = useWorkspace((state) => personMay(state, 'moderate_chat'));
  const outsider = useWorkspace(chatOutsider);
  const openAt = useWorkspace(({ entry }) => entry.chatMessage);
  // The entry is taken after the render that has passed `openAt` down. `void` keeps the result
  // from being used as a cleanup.
  useEffect(() => void (openAt && takeEntry(w, 'chatMessage')), [w, openAt]);
  // Stands below the hooks, because React needs the same hooks on each render.
  if (!server) return null;
  return (
    <ChatWorkspace
      people={people}
      canModerate={canModerate}
      outsider={outsider}
      openAt={openAt}
      selfId={server.me.user.id}
      organizationId={server.me.user.organization_id}
      getToken={server.getToken}
      conversationId={chatConversationId}
      threadId={chatThreadId}
      onOpenConversation={(id) => goTogether(w, { chatConversationId: id, chatThreadId: null })}
      onOpenThread={(id) => goTogether(w, { chatThreadId: id })}
      onToast={(message, tone) => showNotice(w, message, tone)}
    />
  );
}
