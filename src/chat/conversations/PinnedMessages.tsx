/*
 * Lists the pinned messages of one conversation and lets a person unpin them. The list comes from
 * a request, and at each render the changes that the store has recorded since are laid over it, so
 * a new pin or an edit shows without another request. Unpinning goes through togglePin, whose
 * answer lands in the same `changes` and so takes the row away.
 */
import { useStore } from 'zustand';
import { SecondaryButton } from '../../kit/Button';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useOnChange } from '../../kit/use-on-change';
import type { ChatMessage, MessageActions } from '../chat-types';
import { listPins } from '../message-api';
import { togglePin } from './chat-actions';
import { replaceMessage } from './chat-state';
import type { Chat } from './chat-store';
import { ReloadFailure } from './pane-parts';

/**
 * A known id is replaced in its place, under replaceMessage's rule against older copies. An
 * unknown one is appended, since it may just have been pinned; the filter after the reduce drops
 * it if it is not.
 */
const withPin = (pins: ChatMessage[], message: ChatMessage) =>
  pins.some(({ id }) => id === message.id) ? replaceMessage(pins, message) : [...pins, message];

type PinsProps = { chat: Chat; conversationId: number; actions: MessageActions };

export function PinnedMessages({ chat, conversationId, actions: { getToken, readOnly } }: PinsProps) {
  const conversation = useStore(chat.store, ({ view }) => view.conversation);
  const changes = useStore(chat.store, (state) => state.changes);
  const { value, error, reload } = useLoad(async () => {
    // Counted before the request starts, so that a change arriving while it runs is laid over the
    // answer, which may be older. With 5 changes at the start and 2 more during the request,
    // slice(5) gives those 2. This relies on `changes` only growing at its end.
    const known = chat.store.getState().changes.length;
    return { pins: await listPins(conversationId, getToken), known };
  }, [conversationId]);
  // The conversation is loaded again when something may have been missed.
  useOnChange(conversation, reload);
  if (error) return <ReloadFailure why={error} onRetry={reload} />;
  if (!value) return <LoadingState label="Loading…" />;
  // The store's `changes` cover more than this conversation, hence the filter.
  const later = changes.slice(value.known).filter(({ conversation_id }) => conversation_id === conversationId);
  const pins = later.reduce(withPin, value.pins).filter(({ pinned, deleted_at }) => pinned && !deleted_at);
  if (pins.length === 0)
    return <p className="p-10 text-center text-ink-2">Nothing pinned yet. Hover a message and choose Pin.</p>;
  // In a low window the list fills the pane instead of stretching it.
  return (
    <ul className="min-h-0 flex-1 divide-y divide-line overflow-y-auto px-4 low:basis-0">
      {pins.map((message) => (
        <li key={message.id} className="flex items-center gap-3 py-2.5">
          <div className="min-w-0 flex-1">
            <p className="truncate text-ink-3 text-xs">
              <span className="font-medium text-ink">{message.author_name}</span>
              {message.pinned_by && ` · pinned by ${message.pinned_by}`}
            </p>
            <p className="line-clamp-2 [overflow-wrap:anywhere]">{message.body.split('\n')[0]}</p>
          </div>
          {!readOnly && (
            <SecondaryButton size="sm" onClick={() => togglePin(chat, message)}>
              Unpin
            </SecondaryButton>
          )}
        </li>
      ))}
    </ul>
  );
}
