/*
 * Lists the conversations that the person has hidden and lets them bring one back. The list is
 * loaded when the dialog opens; unhiding first tells the server, then takes the row out of the
 * loaded list and passes the conversation to `onOpen`. Loading and saving report their errors
 * separately, so a failed unhide leaves the list in place.
 */
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { FailedState, LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { listHidden, unhideConversation } from '../chat-api';
import { conversationTitle, isCompanyChannel } from '../chat-rules';
import type { ChatConversation } from '../chat-types';
import { ChatDialog } from './ChatDialog';

type HiddenConversationsDialogProps = {
  selfId: number;
  getToken: TokenGetter;
  onClose: () => void;
  onOpen: (conversation: ChatConversation) => void;
};

/**
 * Captions by conversation kind. A company channel never gets its caption here, because the row
 * asks `isCompanyChannel` first.
 */
const KINDS = { dm: 'Direct message', record: 'Record', channel: 'Channel' };

export function HiddenConversationsDialog({ selfId, getToken, onClose, onOpen }: HiddenConversationsDialogProps) {
  const hidden = useLoad(() => listHidden(getToken), [getToken]);
  // The number is the id of the conversation being unhidden. It is given to `save` along with the
  // work, and each row compares `busyWith` with its own id, so the busy mark lands on the pressed
  // row.
  const { busyWith, error, save } = useSaving<number>();

  async function unhide(conversation: ChatConversation) {
    // If this rejects, the two steps below are skipped: the row stays, and nothing is opened.
    await unhideConversation(conversation.id, getToken);
    // Edits the loaded list in place of a second request. The default covers a list that has no
    // value yet, and removing the last row brings up the "Nothing hidden" text.
    hidden.put((now = []) => now.filter(({ id }) => id !== conversation.id));
    onOpen(conversation);
  }

  return (
    <ChatDialog
      title="Hidden"
      detail="Conversations you hid from your list. Unhide one to put it back; it also comes back when someone writes."
      onClose={onClose}
      footer={<SecondaryButton onClick={onClose}>Close</SecondaryButton>}
    >
      <FormError>{error}</FormError>
      {hidden.loading && <LoadingState label="Loading…" />}
      {hidden.error && (
        <div role="alert">
          <FailedState title="Hidden conversations could not be loaded" why={hidden.error} onRetry={hidden.reload} />
        </div>
      )}
      {hidden.value?.length === 0 && (
        <p className="text-ink-2">Nothing hidden. Hide a direct message or client chat from its header.</p>
      )}
      <ul className="divide-y divide-line empty:hidden">
        {hidden.value?.map((conversation) => (
          <li key={conversation.id} className="flex items-center gap-3 py-2">
            <div className="min-w-0 flex-1">
              <p className="font-medium">{conversationTitle(conversation, selfId)}</p>
              <p className="text-ink-3 text-xs">
                {isCompanyChannel(conversation) ? 'Client or vendor' : KINDS[conversation.kind]}
              </p>
            </div>
            <SecondaryButton
              size="sm"
              className="tap"
              busy={busyWith === conversation.id}
              onClick={() => save(() => unhide(conversation), conversation.id)}
            >
              Unhide
            </SecondaryButton>
          </li>
        ))}
      </ul>
    </ChatDialog>
  );
}
