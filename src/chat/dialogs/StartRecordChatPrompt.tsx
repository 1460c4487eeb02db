/*
 * Asks whether a comment on a public record should start a chat, and with whom. Both ways out go
 * through `onAnswer`: a list of ids starts the chat, null means just comment.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Checkbox } from '../../kit/fields/Field';
import type { ChatPerson } from '../chat-types';
import { ChatDialog } from './ChatDialog';
import { PeoplePicker } from './PeoplePicker';

type StartRecordChatPromptProps = {
  people: ChatPerson[];
  /** `memberIds` is null when no chat is wanted. */
  onAnswer: (memberIds: number[] | null, neverAsk: boolean) => void;
};

/** Offers to start a chat for a public record that is about to get a comment. */
export function StartRecordChatPrompt({ people, onAnswer }: StartRecordChatPromptProps) {
  // May stay empty: starting with nobody ticked answers `[]`, which still asks for a chat and must
  // not be treated like null.
  const [chosen, setChosen] = useState<number[]>([]);
  const [neverAsk, setNeverAsk] = useState(false);
  // Shared by "Just comment" and closing the dialog, so both carry the state of the "Do not ask
  // again" box. Starting a chat passes false even when the box is ticked.
  const decline = () => onAnswer(null, neverAsk);
  return (
    <ChatDialog
      title="Start a chat about this record?"
      detail="This record is open to everyone in the organization. A chat keeps its comments in one conversation in Chat, where people you add are notified. Its comments and the chat show the same messages."
      onClose={decline}
      footer={
        <>
          <SecondaryButton onClick={decline}>Just comment</SecondaryButton>
          <PrimaryButton onClick={() => onAnswer(chosen, false)}>Start chat and comment</PrimaryButton>
        </>
      }
    >
      <PeoplePicker
        caption="Who should be in it?"
        label="People in the record's chat"
        people={people}
        chosen={chosen}
        onChange={setChosen}
      />
      <Checkbox label="Do not ask again for public records" checked={neverAsk} onChange={setNeverAsk} />
    </ChatDialog>
  );
}
