/*
 * Opens a direct conversation with one person or a small group. `PeoplePicker` reports the ticked
 * ids, which are kept here and passed to `openDm`; the conversation it yields goes to `onOpened`.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { openDm } from '../chat-api';
import type { ChatConversation, ChatPerson } from '../chat-types';
import { ChatDialog } from './ChatDialog';
import { PeoplePicker } from './PeoplePicker';

type NewMessageDialogProps = {
  people: ChatPerson[];
  /**
   * May be left undefined: it is passed on as it is, and the picker's own default text then
   * applies.
   */
  emptyText?: string;
  getToken: TokenGetter;
  onClose: () => void;
  onOpened: (conversation: ChatConversation) => void;
};

export function NewMessageDialog({ people, emptyText, getToken, onClose, onOpened }: NewMessageDialogProps) {
  // User ids in the order they were ticked. The button stays disabled while this is empty, so
  // `openDm` gets at least one id.
  const [chosen, setChosen] = useState<number[]>([]);
  const { busy, error, save } = useSaving({ staysBusy: true });
  // With nobody to choose, the picker renders no input, so the first focus falls back to the
  // dialog itself. The detail line is left out in that case too.
  return (
    <ChatDialog
      title="New message"
      detail={people.length > 0 && 'Choose one person, or up to 8 for a group.'}
      onClose={onClose}
      busy={busy}
      firstFocus={(dialog) => dialog.querySelector('input') ?? dialog}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <PrimaryButton
            disabled={chosen.length === 0}
            busy={busy}
            onClick={() => save(() => openDm(chosen, getToken).then(onOpened))}
          >
            Open conversation
          </PrimaryButton>
        </>
      }
    >
      <PeoplePicker
        label="Choose people to message"
        max={8}
        people={people}
        chosen={chosen}
        emptyText={emptyText}
        onChange={setChosen}
      />
      <FormError>{error}</FormError>
    </ChatDialog>
  );
}
