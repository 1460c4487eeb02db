/*
 * Lets a person settle how a record's chat should follow a change in sharing. The people newly
 * shared with can be ticked for joining, and those no longer shared with are removed or kept one
 * by one. Nothing is changed here: the choices go out as three id lists through `onAnswer`, or as
 * null to leave the chat alone.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Checkbox } from '../../kit/fields/Field';
import { RadioGroup } from '../../kit/fields/RadioGroup';
import { Note } from '../../kit/Note';
import type { RecordChatSyncAnswer, RecordChatSyncPreview } from '../chat-types';
import { ChatDialog } from './ChatDialog';
import { withTick } from './PeoplePicker';

type SyncRecordChatPromptProps = {
  preview: RecordChatSyncPreview;
  /** After a change of many records, the name tells one question from the next. */
  recordName?: string;
  /**
   * Null covers both the "Leave the chat as it is" button and closing the dialog. It differs from
   * an answer with empty lists.
   */
  onAnswer: (answer: RecordChatSyncAnswer | null) => void;
};

const FATES = [
  { value: 'remove', label: 'Remove' },
  { value: 'keep', label: 'Keep' },
];

/** Asks who joins a record's chat and who leaves it, after the record's sharing has changed. */
export function SyncRecordChatPrompt({
  preview: { to_add, to_remove },
  recordName,
  onAnswer,
}: SyncRecordChatPromptProps) {
  // Everyone starts ticked. The preview is read on the first render only, so a different preview
  // needs a fresh mount, for example through a key. Unticking and ticking again moves an id to the
  // end: [0, 1, 2] becomes [0, 2], then [0, 2, 1].
  const [add, setAdd] = useState(to_add.map(({ id }) => id));
  // Starts empty, so removal is the default and keeping someone takes a deliberate choice.
  const [keep, setKeep] = useState<number[]>([]);
  // Derived from `keep` and not stored, so nobody can be in both lists or in neither. With 3, 4
  // and 5 to remove and 4 kept, this is [3, 5].
  const remove = to_remove.map(({ id }) => id).filter((id) => !keep.includes(id));
  return (
    <ChatDialog
      title="Update the record's chat?"
      detail={recordName}
      onClose={() => onAnswer(null)}
      footer={
        <>
          <SecondaryButton onClick={() => onAnswer(null)}>Leave the chat as it is</SecondaryButton>
          <PrimaryButton onClick={() => onAnswer({ add, remove, keep })}>Update chat</PrimaryButton>
        </>
      }
    >
      {to_add.length > 0 && (
        <div className="grid gap-1.5">
          <h3 className="font-medium text-xs">Now shared with — add to the chat?</h3>
          {to_add.map(({ id, name }) => (
            <Checkbox
              key={id}
              label={name}
              checked={add.includes(id)}
              onChange={(isTicked) => setAdd(withTick(add, id, isTicked))}
            />
          ))}
        </div>
      )}
      {to_remove.length > 0 && (
        <div className="grid gap-1.5">
          <h3 className="font-medium text-xs">No longer shared with — remove from the chat?</h3>
          {to_remove.map(({ id, name }) => (
            <div key={id} className="grid grid-cols-[minmax(0,1fr)_auto] items-center gap-3">
              <span aria-hidden="true">{name}</span>
              <RadioGroup
                inline
                isLabelHidden
                label={name}
                options={FATES}
                value={keep.includes(id) ? 'keep' : 'remove'}
                onChange={(fate) => setKeep(withTick(keep, id, fate === 'keep'))}
              />
            </div>
          ))}
        </div>
      )}
      {keep.length > 0 && (
        <Note tone="warning">
          Keeping someone who can no longer open the record makes this chat a separate private conversation with its
          history, so they do not see the record's new comments. The record starts a new thread.
        </Note>
      )}
    </ChatDialog>
  );
}
