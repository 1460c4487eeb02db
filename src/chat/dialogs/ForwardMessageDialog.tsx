/*
 * Posts a quoted copy of one message into another conversation, with an optional note above it.
 * The search text narrows the conversations to a short list, and pressing a row stores that
 * conversation together with a client id for the send. The Forward button hands `forward` to
 * `save`, which builds the body, sends it and then reports the target through `onSent`. The choice
 * is kept apart from the search, so a search can hide the chosen row without losing it.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError, TextArea, TextField } from '../../kit/fields/Field';
import { CheckIcon, LockIcon } from '../../kit/icons';
import { matchesQuery } from '../../kit/matches-query';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { publicOrigin } from '../../lib/untrusted/token-link';
import { conversationTitle, forwardBody, messagePath, newClientId } from '../chat-rules';
import type { ChatConversation, ChatMessage } from '../chat-types';
import { withWholeAddresses } from '../markup/serialize';
import { sendMessage } from '../message-api';
import { ChatDialog } from './ChatDialog';

type ForwardMessageDialogProps = {
  message: ChatMessage;
  sourceTitle: string;
  conversations: ChatConversation[];
  selfId: number;
  getToken: TokenGetter;
  onClose: () => void;
  onSent: (target: ChatConversation) => void;
};

/**
 * Caps the rows, not the search: matches beyond the fiftieth come into view once the search is
 * narrower.
 */
const MOST_TARGETS = 50;

/**
 * Privacy counts for channels alone; a conversation of another kind gets "@" even when it is
 * private.
 */
function markOf({ kind, is_private }: ChatConversation) {
  if (kind !== 'channel') return '@';
  return is_private ? <LockIcon size={14} /> : '#';
}

export function ForwardMessageDialog({
  message,
  sourceTitle,
  conversations,
  selfId,
  getToken,
  onClose,
  onSent,
}: ForwardMessageDialogProps) {
  const [search, setSearch] = useState('');
  /** A retry keeps the target's client id, so that a forward whose answer was lost is not posted twice. */
  const [target, setTarget] = useState<{ conversation: ChatConversation; clientId: string }>();
  const [note, setNote] = useState('');
  const { busy, error, save } = useSaving({ staysBusy: true });
  // The cut comes after the filter, so archived or unmatched conversations take up no places. With
  // 60 open matches, the first 50 are shown in the order they were given.
  const targets = conversations
    .filter((one) => !one.archived_at && matchesQuery(search, conversationTitle(one, selfId)))
    .slice(0, MOST_TARGETS);
  // Forward depends on this and not on `target` alone, so nothing can go to a conversation that
  // the search has hidden. Without a target the comparison is against undefined, which equals no
  // id, and the button stays disabled.
  const isTargetListed = targets.some(({ id }) => id === target?.conversation.id);

  async function forward() {
    if (!target) return;
    const body = forwardBody(message, sourceTitle, publicOrigin() + messagePath(message), withWholeAddresses(note));
    const { conversation, clientId } = target;
    // `onSent` must wait for this: a rejected send leaves the function here, so the caller is not
    // told of a forward that failed.
    await sendMessage({ conversationId: conversation.id, clientId, body }, getToken);
    onSent(conversation);
  }

  return (
    <ChatDialog
      title="Forward message"
      onClose={onClose}
      busy={busy}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <PrimaryButton disabled={!isTargetListed} busy={busy} onClick={() => save(forward)}>
            Forward
          </PrimaryButton>
        </>
      }
    >
      <div>
        <TextField
          data-first
          label="Forward to"
          placeholder="Find a channel or person"
          autoComplete="off"
          value={search}
          onChange={(event) => setSearch(event.target.value)}
        />
        <ul aria-label="Conversations to forward to" className="mt-1.5 max-h-48 overflow-y-auto">
          {targets.map((conversation) => {
            // Pressing the chosen row again hands back the same `target` object and so the same
            // client id. Moving to another row makes a new id, and so does coming back to the
            // first one afterwards.
            const isChosen = conversation.id === target?.conversation.id;
            return (
              <li key={conversation.id}>
                <button
                  type="button"
                  aria-pressed={isChosen}
                  onClick={() => setTarget(isChosen ? target : { conversation, clientId: newClientId() })}
                  className="-outline-offset-2 flex h-8 w-full items-center gap-2 rounded-md px-2 text-left not-aria-pressed:hover:bg-hover aria-pressed:bg-accent-soft aria-pressed:font-semibold aria-pressed:text-accent-ink max-md:h-10"
                >
                  <span aria-hidden="true" className="flex w-4 shrink-0 justify-center text-ink-3">
                    {markOf(conversation)}
                  </span>
                  <span className="flex-1 truncate">{conversationTitle(conversation, selfId)}</span>
                  {isChosen && <CheckIcon size={14} className="shrink-0" />}
                </button>
              </li>
            );
          })}
          {targets.length === 0 && <li className="p-2 text-ink-3">Nothing matches.</li>}
        </ul>
      </div>
      <TextArea label="Add a note (optional)" rows={2} value={note} onChange={(event) => setNote(event.target.value)} />
      <blockquote className="border-edge border-l-2 pl-3">
        <p className="font-medium">{message.author_name}</p>
        <p className="line-clamp-3 whitespace-pre-wrap text-ink-2">{message.body}</p>
        {Boolean(message.attachments?.length) && (
          <p className="mt-1 text-ink-3 text-xs">Its files stay with the original; the forward links to it.</p>
        )}
      </blockquote>
      <FormError>{error}</FormError>
    </ChatDialog>
  );
}
