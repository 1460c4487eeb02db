/*
 * Turns a DialogRequest into the dialog that it names, and connects that dialog's answers to the
 * chat store and the host. The parent holds the request; a dialog closes or gives way to the next
 * one when goOn calls onDialog. goOn does nothing once this component is unmounted. Store changes,
 * list reloads and most notices do not pass through that check, because they still hold after the
 * dialog has been closed. Creating a channel is the one flow with two steps: its answer asks for
 * the Slack prompt next.
 */
import { useStore } from 'zustand';
import { useIsMounted } from '../../kit/use-saving';
import { markedTitle } from '../chat-rules';
import type { ChatConversation, ChatMessage, ChatPerson } from '../chat-types';
import { ChannelSettingsDialog } from '../dialogs/ChannelSettingsDialog';
import { DeleteMessageDialog } from '../dialogs/DeleteMessageDialog';
import { ForwardMessageDialog } from '../dialogs/ForwardMessageDialog';
import { HiddenConversationsDialog } from '../dialogs/HiddenConversationsDialog';
import { NewChannelDialog } from '../dialogs/NewChannelDialog';
import { NewMessageDialog } from '../dialogs/NewMessageDialog';
import { SavedMessagesDialog } from '../dialogs/SavedMessagesDialog';
import { SlackLinkPrompt } from '../dialogs/SlackLinkPrompt';
import { dropConversation, openAt, removeMessage, showUnhidden } from './chat-actions';
import { withConversation } from './chat-state';
import type { Chat } from './chat-store';
import { peopleIn } from './rail';

/**
 * The name picks the branch of the switch. The other fields carry what a dialog cannot take from
 * the open view: the chosen message, or the channel that was just created and may not be in the
 * loaded list yet.
 */
export type DialogRequest =
  | { name: 'new channel' | 'new message' | 'settings' | 'saved' | 'hidden' }
  | { name: 'forward' | 'delete'; message: ChatMessage }
  | { name: 'slack'; channel: ChatConversation };

type OpenDialogProps = {
  chat: Chat;
  dialog: DialogRequest;
  people: ChatPerson[];
  canModerate: boolean;
  outsider: boolean;
  onDialog: (dialog: DialogRequest | null) => void;
};

const NOBODY_YET = 'You can message the people you share a conversation with. There is nobody yet.';

/**
 * Names the place a forwarded message comes from. A direct message is called only that, without
 * its title, and a view that has no conversation yet gives "a conversation".
 */
function sourceTitle(conversation: ChatConversation | null, selfId: number) {
  if (!conversation) return 'a conversation';
  return conversation.kind === 'dm' ? 'a direct message' : markedTitle(conversation, selfId);
}

/** The one dialog that is open over the chat screen. */
export function OpenDialog({ chat, dialog, people, canModerate, outsider, onDialog }: OpenDialogProps) {
  const { selfId, getToken, onToast, onOpenConversation } = chat.host();
  // The fallback stands outside the selector. Made inside it, the empty array would be a new value
  // at each read, which useStore takes for a change.
  const conversations = useStore(chat.store, (state) => state.conversations) ?? [];
  const conversation = useStore(chat.store, ({ view }) => view.conversation);
  // A dialog can be closed while its request is under way. The late answer must not disturb what the person does then.
  const isMounted = useIsMounted();
  // `openId` has three cases: undefined leaves the open conversation alone, null closes it, and a
  // number opens that one. So goOn(null) closes just the dialog, while goOn(null, null) leaves the
  // conversation as well.
  function goOn(next: DialogRequest | null, openId?: number | null) {
    if (!isMounted.current) return;
    onDialog(next);
    if (openId !== undefined) onOpenConversation(openId);
  }
  const onClose = () => goOn(null);
  const common = { getToken, onClose };
  const others = (all: ChatPerson[]) => all.filter(({ id }) => id !== selfId);
  // The list is reloaded even after an early close, because the change has been made on the server
  // by then. Only the opening depends on goOn.
  function reloadAndOpen(id: number | null, next: DialogRequest | null = null) {
    chat.reloadList();
    goOn(next, id);
  }

  switch (dialog.name) {
    case 'new channel':
      return (
        <NewChannelDialog
          {...common}
          people={others(people)}
          onCreated={(channel) => {
            // After an early close neither the channel nor the Slack prompt opens, so this notice
            // is the only sign that the channel was made.
            if (!isMounted.current) onToast(`${markedTitle(channel, selfId)} was created.`);
            reloadAndOpen(channel.id, { name: 'slack', channel });
          }}
        />
      );
    case 'slack':
      return (
        <SlackLinkPrompt
          subjectType="conversation"
          subjectId={dialog.channel.id}
          privateOnly={dialog.channel.is_private}
          onDone={onClose}
        />
      );
    // An outsider is offered only people taken from the loaded conversations, and gets a text that
    // explains why there may be nobody.
    case 'new message':
      return (
        <NewMessageDialog
          {...common}
          people={others(outsider ? peopleIn(conversations) : people)}
          emptyText={outsider ? NOBODY_YET : undefined}
          onOpened={({ id }) => reloadAndOpen(id)}
        />
      );
    // Draws nothing while the view has no conversation, as before its first load.
    case 'settings':
      return (
        conversation && (
          <ChannelSettingsDialog
            {...common}
            conversation={conversation}
            people={people}
            canModerate={canModerate}
            onChanged={(changed) => {
              // This touches the open view only, and only if it still shows this channel. The
              // reload brings the change to the entry in the rail.
              chat.store.setState((state) => withConversation(state, changed));
              chat.reloadList();
            }}
            onLeft={() => reloadAndOpen(null)}
            onDeleted={() => {
              // The dialog closes first; dropConversation then takes the entry off the list and
              // leaves the conversation if it is still the open one.
              onClose();
              dropConversation(chat, conversation.id, 'Channel deleted for everyone.');
            }}
          />
        )
      );
    case 'saved':
      return (
        <SavedMessagesDialog
          {...common}
          onOpen={({ conversation_id, parent_id }) => {
            onClose();
            openAt(chat, conversation_id, parent_id);
          }}
        />
      );
    case 'hidden':
      return (
        <HiddenConversationsDialog
          {...common}
          selfId={selfId}
          onOpen={(unhidden) => {
            // Stands before goOn, so that a loaded list already holds the entry when the
            // conversation opens. It also runs if the dialog was closed early.
            showUnhidden(chat, unhidden);
            goOn(null, unhidden.id);
          }}
        />
      );
    case 'forward':
      return (
        <ForwardMessageDialog
          {...common}
          conversations={conversations}
          selfId={selfId}
          message={dialog.message}
          sourceTitle={sourceTitle(conversation, selfId)}
          onSent={(target) => {
            onClose();
            onToast(`Forwarded to ${markedTitle(target, selfId)}.`);
          }}
        />
      );
    // `others` is the author's name for somebody else's message and undefined for one's own.
    case 'delete':
      return (
        <DeleteMessageDialog
          others={dialog.message.author_user_id === selfId ? undefined : dialog.message.author_name}
          onCancel={onClose}
          onConfirm={async () => {
            // removeMessage shows its own failure and resolves to false, so the dialog then stays
            // open for another try.
            if (await removeMessage(chat, dialog.message)) onClose();
          }}
        />
      );
  }
}
