/*
 * Lists the messages a person has saved, each with its author, its place and a short excerpt, and
 * hands the pressed one to `onOpen`. The list is loaded when the dialog opens, and a failed load
 * can be repeated from the dialog.
 */
import { SecondaryButton } from '../../kit/Button';
import { FailedState, LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { joinParts } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import type { SavedChatMessage } from '../chat-types';
import { listSaved } from '../message-api';
import { ChatDialog } from './ChatDialog';
import { placeLabel, ResultButton } from './ResultButton';

type SavedMessagesDialogProps = {
  getToken: TokenGetter;
  onClose: () => void;
  onOpen: (message: SavedChatMessage) => void;
};

/**
 * Folds line breaks and runs of spaces into single spaces, then cuts by code point, so that an
 * emoji's surrogate pair is not split. 160 characters stay whole; 161 become the first 159 and an
 * ellipsis. A body without text yields "(files)".
 */
function excerpt(body: string) {
  const letters = [...body.replace(/\s+/g, ' ').trim()];
  return letters.length > 160 ? `${letters.slice(0, 159).join('')}…` : letters.join('') || '(files)';
}

export function SavedMessagesDialog({ getToken, onClose, onOpen }: SavedMessagesDialogProps) {
  const { value: saved, loading, error, reload } = useLoad(() => listSaved(getToken), [getToken]);
  // Before the load ends `saved` has no value, so neither the empty text nor the list shows too
  // early.
  return (
    <ChatDialog
      title="Saved messages"
      onClose={onClose}
      footer={<SecondaryButton onClick={onClose}>Close</SecondaryButton>}
    >
      {loading && <LoadingState label="Loading…" />}
      {error && (
        <div role="alert">
          <FailedState title="Saved messages could not be loaded" why={error} onRetry={reload} />
        </div>
      )}
      {saved?.length === 0 && <p className="text-ink-2">Nothing saved yet. Hover a message and choose Save.</p>}
      {saved && saved.length > 0 && (
        <ul className="-mx-2">
          {saved.map((message) => (
            <ResultButton key={message.id} onClick={() => onOpen(message)}>
              <span className="text-ink-3 text-xs">{joinParts([message.author_name, placeLabel(message)])}</span>
              <span>{excerpt(message.body)}</span>
            </ResultButton>
          ))}
        </ul>
      )}
    </ChatDialog>
  );
}
