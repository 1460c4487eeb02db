/*
 * Lays out the chat screen: the rail of conversations, the open conversation, and beside it a
 * thread, the search or the details, with dialogs on top. The route arrives as props, is pushed
 * into a chat object in layout effects, and the screen then renders from that object's store, not
 * from the props. Picking a row runs the other way: it calls the host's onOpenConversation.
 * Dialog, search and details are local state, and search takes the place of both the thread and
 * the details.
 */
import { Suspense, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { isFocusLost } from '../../kit/focus';
import { MessageSquareIcon } from '../../kit/icons';
import { late } from '../../kit/late';
import { useOnChange } from '../../kit/use-on-change';
import type { ChatPerson } from '../chat-types';
import { ConversationPane } from './ConversationPane';
import { ConversationSidebar } from './ConversationSidebar';
import { hide, jumpTo, toggleConversationMute, toggleConversationPin } from './chat-actions';
import { firstChatState, type JumpTarget } from './chat-state';
import { type Chat, type ChatHost, createChat } from './chat-store';
import type { DialogRequest } from './OpenDialog';
import { ThreadPane } from './ThreadPane';
import { useMessageActions } from './use-message-actions';

/**
 * These three come through import(), so their code stays out of the script that first paints the
 * chat. Each is rendered inside a Suspense boundary, which covers the wait if it is wanted before
 * fetchAhead has brought it.
 */
const OpenDialog = late(async () => (await import('./OpenDialog')).OpenDialog);
const ConversationDetails = late(async () => (await import('./ConversationDetails')).ConversationDetails);
const ChatSearchPanel = late(async () => (await import('../dialogs/ChatSearchPanel')).ChatSearchPanel);
const fetchAhead = () => void Promise.all([OpenDialog.fetch(), ConversationDetails.fetch(), ChatSearchPanel.fetch()]);

/**
 * Extends ChatHost because the whole props object is handed to the chat as its host, at creation
 * and again after each render.
 */
type ChatWorkspaceProps = ChatHost & {
  organizationId?: number | null;
  conversationId: number | null;
  threadId: number | null;
  /** The message around which its conversation opens. It is read when it is new. */
  openAt?: JumpTarget;
  people: ChatPerson[];
  canModerate: boolean;
  /** Whether the viewer reaches chat only through the conversations that they were added to. */
  outsider?: boolean;
};

/** By person and organization: what could not be sent is there again after a sign-out by mistake. */
const chats = new Map<string, Chat>();

/** Makes the screen's state, and keeps it in step with the route. */
function useChat(props: ChatWorkspaceProps) {
  const { conversationId, threadId, openAt } = props;
  // A target counts only while the route shows its own conversation. With conversation 5 on the
  // route and openAt pointing into 8, jump is null and the conversation opens in the usual way.
  const jump = openAt?.conversationId === conversationId ? openAt : null;
  // The initializer runs at mount, not at each render, so the component keeps one chat for its
  // whole life. Person 7 in organization 3 has the key "7 at 3"; a later mount with that key finds
  // the same chat in the map, with its store, instead of making a new one.
  const [chat] = useState(() => {
    const first = firstChatState(conversationId, threadId, jump);
    const person = `${props.selfId} at ${props.organizationId}`;
    const known = chats.get(person) ?? createChat(props, first);
    chats.set(person, known);
    // A kept chat still holds the state of its last visit, so it has to be told where the route
    // stands now. A new one gets the same call, which keeps a single path for both.
    known.enter(first);
    return known;
  });
  // There is no dependency list on purpose: the host is replaced after every commit, so the chat
  // calls the callbacks of the latest render. It stands before show and start because effects of
  // one kind run in order, and layout effects before the others.
  useLayoutEffect(() => chat.setHost(props));
  useLayoutEffect(() => chat.show(conversationId, threadId), [chat, conversationId, threadId]);
  useEffect(() => chat.start(), [chat]);
  // Covers a new target that arrives while the screen is already mounted; the one present at mount
  // went in through firstChatState. A target for another conversation leaves jump null, and
  // nothing is reopened.
  useOnChange(openAt, () => jump && chat.openAfresh(conversationId, jump));
  return chat;
}

/**
 * Takes the first writing field in document order, which puts the conversation's field before one
 * in the thread pane. Without a pane or a field it does nothing.
 */
const focusField = (panes: HTMLElement | null) => panes?.querySelector<HTMLElement>('[data-writing]')?.focus();

/** Focuses the open conversation, or else the rail, when the control that had the focus is gone or out of sight. */
function catchFocus(panes: HTMLElement | null) {
  const focused = document.activeElement;
  // Focus that sits on a visible element is left alone. In a browser without checkVisibility the
  // call gives undefined, which counts as visible, so only lost focus is then caught.
  if (!isFocusLost() && focused?.checkVisibility?.() !== false) return;
  // The last pane in document order wins, so the conversation comes before the rail. The panes
  // carry tabIndex -1 so that a script can focus them, and preventScroll keeps the page where it
  // is.
  [...(panes?.querySelectorAll<HTMLElement>('[data-pane]') ?? [])].at(-1)?.focus({ preventScroll: true });
}

export function ChatWorkspace(props: ChatWorkspaceProps) {
  const { selfId, getToken, people, canModerate, organizationId = null, outsider = false } = props;
  const chat = useChat(props);
  const conversations = useStore(chat.store, (state) => state.conversations);
  const listError = useStore(chat.store, (state) => state.listError);
  const conversationId = useStore(chat.store, ({ view }) => view.conversationId);
  const conversation = useStore(chat.store, ({ view }) => view.conversation);
  // An error counts as being shut out only if it has a non-zero status. A failure without one
  // leaves the thread on screen.
  const isShutOut = useStore(chat.store, ({ view }) => Boolean(view.error?.status));
  const parentId = useStore(chat.store, ({ thread }) => thread.parentId);
  const pending = useStore(chat.store, (state) => state.pending);
  const [dialog, setDialog] = useState<DialogRequest | null>(null);
  // The key remounts the panel for each search from the rail, because the query is passed as an
  // initial value. A search while the panel is open with key 1 gets key 2, even if the words are
  // the same.
  const [search, setSearch] = useState<{ query: string; key: number } | null>(null);
  const [areDetailsOpen, setDetailsOpen] = useState(false);
  const [shownId, setShownId] = useState(conversationId);
  // State is set during the render so that details of the previous conversation are never painted
  // beside the new one. Storing the id first makes the condition false in the next pass, which
  // ends the loop. The settings dialog belongs to one conversation and closes too; other dialogs
  // stay.
  if (shownId !== conversationId) {
    setShownId(conversationId);
    setDetailsOpen(false);
    if (dialog?.name === 'settings') setDialog(null);
  }
  const actions = useMessageActions(chat, { selfId, getToken, canModerate, organizationId }, setDialog);
  // Undefined means that the list has not arrived; an empty list counts as here.
  const isListHere = conversations !== undefined;
  useEffect(() => {
    if (!isListHere) return;
    // This effect can run before the list is painted, and the list must not wait for the dialogs' script.
    const timer = setTimeout(fetchAhead);
    return () => clearTimeout(timer);
  }, [isListHere]);
  const panes = useRef<HTMLDivElement>(null);
  // From the keyboard, the way from the rail to the field would lead through every message.
  const openedByKey = useRef<number | null>(null);
  useOnChange(conversationId, () => {
    // The order matters: once the field has the focus, catchFocus finds it in place and leaves it
    // there. After a click with the pointer the id is null, and only catchFocus acts.
    if (openedByKey.current === conversationId) focusField(panes.current);
    catchFocus(panes.current);
  });

  const isOpen = conversationId !== null;
  const showsThread = !search && isOpen && parentId !== null && !isShutOut;
  return (
    <div className="flex min-h-0 flex-1 flex-col bg-panel">
      <h1 className="sr-only">Chat</h1>
      <div ref={panes} className="relative flex min-h-0 flex-1">
        <nav
          aria-label="Conversations"
          data-pane
          tabIndex={-1}
          className={`flex min-h-0 w-full shrink-0 flex-col border-line bg-canvas outline-none max-md:low:overflow-y-auto md:w-56 md:border-r xl:w-64 ${isOpen || search ? 'max-md:hidden' : ''} ${showsThread ? 'max-lg:invisible' : ''}`}
        >
          <ConversationSidebar
            conversations={conversations}
            selfId={selfId}
            loadError={listError}
            openId={conversationId}
            unsentIds={pending.filter(({ failed }) => failed).map((send) => send.conversationId)}
            canCreate={!outsider}
            onOpen={(id, isByKey) => {
              // Noted before the host is called, so that it is in place when the change of
              // conversation is handled.
              openedByKey.current = isByKey ? id : null;
              props.onOpenConversation(id);
              // Choosing the open row again changes no id, so the handler above would not run.
              // With 12 open, Enter on row 12 moves to the field from here.
              if (isByKey && id === conversationId) focusField(panes.current);
            }}
            onReload={chat.reloadList}
            onTogglePin={(item) => toggleConversationPin(chat, item)}
            onNewChannel={() => setDialog({ name: 'new channel' })}
            onNewMessage={() => setDialog({ name: 'new message' })}
            onSaved={() => setDialog({ name: 'saved' })}
            onHidden={() => setDialog({ name: 'hidden' })}
            onSearch={(query) => setSearch({ query, key: (search?.key ?? 0) + 1 })}
          />
        </nav>
        <div
          // In a low window the conversation scrolls as a whole, and starts at its end, with the newest message.
          className={`flex min-w-0 flex-1 low:flex-col-reverse low:overflow-y-auto ${!isOpen || search ? 'max-md:hidden' : ''} ${showsThread ? 'max-lg:invisible' : ''}`}
        >
          {isOpen ? (
            <ConversationPane
              key={conversationId}
              chat={chat}
              conversationId={conversationId}
              actions={actions}
              outsider={outsider}
              areDetailsOpen={areDetailsOpen}
              onDetails={() => setDetailsOpen(true)}
            />
          ) : (
            <NothingOpen />
          )}
        </div>
        {showsThread && (
          <ThreadPane
            key={parentId}
            chat={chat}
            conversationId={conversationId}
            parentId={parentId}
            actions={actions}
          />
        )}
        <Suspense>
          {search && (
            <div className="min-w-0 border-line max-md:flex-1 md:w-72 md:shrink-0 md:border-l xl:w-96">
              <ChatSearchPanel
                key={search.key}
                people={people}
                selfId={selfId}
                getToken={getToken}
                initialQuery={search.query}
                conversations={conversations ?? []}
                onClose={() => setSearch(null)}
                onOpenResult={(id, messageId, threadId) => {
                  // The search has to close first or the thread of the result could not show,
                  // since showsThread requires that there is no search.
                  setSearch(null);
                  jumpTo(chat, id, messageId, threadId);
                }}
              />
            </div>
          )}
          {!search && !showsThread && areDetailsOpen && conversation && (
            <ConversationDetails
              conversation={conversation}
              onClose={() => setDetailsOpen(false)}
              onManage={() => setDialog({ name: 'settings' })}
              onToggleMute={() => toggleConversationMute(chat, conversation)}
              onTogglePin={() => toggleConversationPin(chat, conversation)}
              onHide={() => hide(chat, conversation.id)}
            />
          )}
        </Suspense>
      </div>
      <Suspense>
        {dialog && (
          <OpenDialog
            chat={chat}
            dialog={dialog}
            people={people}
            canModerate={canModerate}
            outsider={outsider}
            onDialog={setDialog}
          />
        )}
      </Suspense>
    </div>
  );
}

/**
 * Has no data-pane mark, so with nothing open catchFocus falls back to the rail.
 */
const NothingOpen = () => (
  <section aria-label="Conversation" className="flex flex-1 flex-col items-center justify-center p-6 text-center">
    <MessageSquareIcon size={24} className="text-ink-3" />
    <h2 className="mt-3 font-semibold text-base">Pick a conversation</h2>
    <p className="mt-1 max-w-xs text-ink-2">
      Choose a channel or direct message on the left, or start a new one with the pencil button.
    </p>
  </section>
);
