/*
 * Shows the open conversation: header, tabs, messages and the field for writing. The chat's store
 * supplies the view, and the body is chosen from it in turn: a failure, placeholders, or the
 * current tab. Company channels have two more tabs, which filter the messages already loaded. The
 * composer stands apart from the tabs and is hidden instead of unmounted when they change.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { useSaving } from '../../kit/use-saving';
import { conversationTitle, isCompanyChannel, markedTitle } from '../chat-rules';
import type { ChatMessage, MessageActions } from '../chat-types';
import { MessageList } from '../messages/MessageList';
import { ConversationHeader } from './ConversationHeader';
import { join } from './chat-actions';
import type { Chat } from './chat-store';
import { PinnedMessages } from './PinnedMessages';
import { PaneTabs, Placeholders, ReloadFailure } from './pane-parts';
import { usePending, WritingArea } from './WritingArea';

/**
 * The order carries meaning: the first two are for every conversation, and slice(0, 2) cuts off
 * the rest for those that are not a company's.
 */
const PANES = ['Messages', 'Pinned', 'Activity', 'Files'] as const;
type Pane = (typeof PANES)[number];

/** The panes of a company's channel that show a part of the loaded messages. */
const EXTRACTS = {
  Activity: {
    holds: ({ system_kind }: ChatMessage) => system_kind === 'record_card' || system_kind === 'activity',
    emptyText: 'No Plovrin cards in the loaded messages.',
  },
  Files: {
    holds: ({ attachments }: ChatMessage) => Boolean(attachments?.length),
    emptyText: 'No files in the loaded messages.',
  },
};

type PaneProps = {
  chat: Chat;
  conversationId: number;
  actions: MessageActions;
  outsider: boolean;
  areDetailsOpen: boolean;
  onDetails: () => void;
};

/** The open conversation. Key it by the conversation's id, so that the tab and the composer start afresh. */
export function ConversationPane({ chat, conversationId, actions, outsider, areDetailsOpen, onDetails }: PaneProps) {
  const { selfId } = actions;
  const { conversation, error, loading, loadedOnce } = useStore(chat.store, ({ view }) => view);
  // The choice is kept apart from the pane shown. If the conversation is unknown for a moment,
  // Files is not among the tabs and Messages shows instead; once the company channel is back, so
  // is Files.
  const [chosen, setChosen] = useState<Pane>('Messages');
  const panes = conversation && isCompanyChannel(conversation) ? PANES : PANES.slice(0, 2);
  const pane = panes.includes(chosen) ? chosen : 'Messages';
  // A reload that fails for a passing reason leaves the messages in place.
  const blocker = loadedOnce ? null : error;
  return (
    <section
      aria-label={conversation ? `Conversation ${conversationTitle(conversation, selfId)}` : 'Conversation'}
      data-pane
      tabIndex={-1}
      className="@container flex min-h-0 min-w-0 flex-1 flex-col outline-none low:min-h-full low:flex-none"
    >
      <ConversationHeader
        conversation={conversation}
        selfId={selfId}
        areDetailsOpen={areDetailsOpen}
        onDetails={onDetails}
        onBack={() => chat.host().onOpenConversation(null)}
      />
      {conversation ? (
        <PaneTabs label="Conversation sections" tabs={panes} current={pane} onTab={setChosen} />
      ) : (
        <div className="h-9 shrink-0 border-line border-b" />
      )}
      {blocker && <Failure chat={chat} conversationId={conversationId} {...blocker} />}
      {error && !blocker && <ReloadFailure why={error.message} onRetry={chat.reloadConversation} />}
      {loading && (
        <div className="flex-1 p-4">
          <Placeholders count={3} className="h-10" />
        </div>
      )}
      {!loading && !blocker && (
        <>
          {pane === 'Messages' && <Messages chat={chat} actions={actions} />}
          {pane === 'Pinned' && <PinnedMessages chat={chat} conversationId={conversationId} actions={actions} />}
          {(pane === 'Activity' || pane === 'Files') && (
            <Extract key={pane} chat={chat} actions={actions} {...EXTRACTS[pane]} />
          )}
        </>
      )}
      {!blocker && actions.readOnly && pane === 'Messages' && (
        <p className="border-line border-t bg-sunken px-4 py-3 text-center text-ink-2">
          This channel is archived. You can read it, but nothing new can be added.
        </p>
      )}
      {!actions.readOnly && (
        // The composer is only hidden, so that a look at the pins or a failure does not cost the draft.
        <div hidden={pane !== 'Messages' || Boolean(error?.status)} className="shrink-0">
          <WritingArea
            chat={chat}
            conversationId={conversationId}
            parentId={null}
            placeholder={conversation ? `Message ${markedTitle(conversation, selfId)}` : 'Message'}
            allowEveryone={conversation?.kind === 'channel' && !outsider}
          />
        </div>
      )}
    </section>
  );
}

/**
 * Fills the body when the conversation has never loaded. A 403 is taken as a channel that the
 * viewer may join, and useSaving supplies the busy state while join runs; any other status offers
 * another load.
 */
function Failure({
  chat,
  conversationId,
  status,
  message,
}: {
  chat: Chat;
  conversationId: number;
  status: number;
  message: string;
}) {
  const { busy, save } = useSaving();
  return (
    <div className="flex flex-1 flex-col items-center justify-center gap-3 p-6 text-center text-ink-2">
      <p role="alert">{message}</p>
      {status === 403 ? (
        <PrimaryButton busy={busy} onClick={() => save(() => join(chat, conversationId))}>
          Join channel
        </PrimaryButton>
      ) : (
        <SecondaryButton onClick={() => chat.openAfresh(conversationId)}>Try again</SecondaryButton>
      )}
    </div>
  );
}

type ListInputs = { chat: Chat; actions: MessageActions };

/**
 * The main list, with what is still being sent at its side. When the view has jumped, a bar above
 * offers the way back, which reopens the conversation with an explicit null as its target.
 */
function Messages({ chat, actions }: ListInputs) {
  const { conversationId, messages, readAtOpen, hasOlder, loadingOlder, jumped } = useStore(
    chat.store,
    ({ view }) => view,
  );
  // The target outlives the jumped view in the store, so its message gets the focus only while
  // jumped is set.
  const jump = useStore(chat.store, (state) => state.jump);
  // The null parent selects messages of the conversation itself, not replies in a thread, and
  // matches the parentId given to the composer.
  const pending = usePending(chat, null);
  return (
    <>
      {jumped && (
        <p className="flex shrink-0 flex-wrap justify-center gap-x-2 bg-accent-soft px-4 py-2 text-xs">
          You are looking at an older part of this conversation.
          <LinkButton onClick={() => chat.openAfresh(conversationId, null)}>Back to latest</LinkButton>
        </p>
      )}
      <MessageList
        messages={messages}
        pending={pending}
        readAtOpen={readAtOpen}
        hasOlder={hasOlder}
        loadingOlder={loadingOlder}
        actions={actions}
        onLoadOlder={chat.loadOlder}
        onRetry={chat.retryPending}
        focusId={jumped ? (jump?.messageId ?? null) : null}
      />
    </>
  );
}

/**
 * Filters on each render, so a new message that passes holds appears at once. Nothing older can be
 * loaded from here because hasOlder is fixed at false: a file further back shows up only after the
 * Messages tab has loaded it. Unsent messages and the mark for new ones are left out, as they
 * belong to the full list.
 */
function Extract({ chat, actions, holds, emptyText }: ListInputs & (typeof EXTRACTS)['Files']) {
  const messages = useStore(chat.store, ({ view }) => view.messages);
  return (
    <MessageList
      actions={actions}
      emptyText={emptyText}
      pending={[]}
      readAtOpen={null}
      markNew={false}
      hasOlder={false}
      loadingOlder={false}
      messages={messages.filter(holds)}
      onLoadOlder={chat.loadOlder}
      onRetry={chat.retryPending}
    />
  );
}
