/*
 * Collects the name, topic, privacy and first members of a channel and creates it. All fields live
 * in one draft object, which is sent to `createChannel` just as it stands. Submitting the form
 * runs the request through `save`, and the new conversation goes to `onCreated`. After a refusal
 * the draft is still there, so the person can submit again.
 */
import { useState } from 'react';
import { SecondaryButton, SubmitButton } from '../../kit/Button';
import { Checkbox, FormError, TextField } from '../../kit/fields/Field';
import { LockIcon } from '../../kit/icons';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { createChannel } from '../chat-api';
import type { ChannelDraft, ChatConversation, ChatPerson } from '../chat-types';
import { ChatDialog } from './ChatDialog';
import { PeoplePicker } from './PeoplePicker';

type NewChannelDialogProps = {
  people: ChatPerson[];
  getToken: TokenGetter;
  onClose: () => void;
  onCreated: (conversation: ChatConversation) => void;
};

export function NewChannelDialog({ people, getToken, onClose, onCreated }: NewChannelDialogProps) {
  // The keys are those of the request, so a field added to `ChannelDraft` needs a starting value
  // here.
  const [draft, setDraft] = useState<ChannelDraft>({ name: '', topic: '', is_private: false, member_ids: [] });
  // Merges into the draft of the current render. Fields that change together must go into one
  // call, since a second call in the same event would start from the old draft and undo the first.
  const change = (changes: Partial<ChannelDraft>) => setDraft({ ...draft, ...changes });
  const { busy, error, save } = useSaving({ staysBusy: true });
  // Trimming is for this test only: a name of three spaces counts as empty, while the draft keeps
  // what was typed.
  const isNamed = draft.name.trim() !== '';
  return (
    <ChatDialog
      title="New channel"
      onClose={onClose}
      busy={busy}
      onSubmit={() => {
        // The handler checks the name itself and does not lean on the disabled button. `onCreated`
        // is chained inside the saved work, so it runs only after the channel exists.
        if (isNamed) void save(() => createChannel(draft, getToken).then(onCreated));
      }}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <SubmitButton disabled={!isNamed} busy={busy}>
            Create channel
          </SubmitButton>
        </>
      }
    >
      <TextField
        data-first
        label="Name"
        maxLength={80}
        placeholder="e.g. sales-team"
        autoComplete="off"
        value={draft.name}
        onChange={(event) => change({ name: event.target.value })}
      />
      <FormError>{error}</FormError>
      <TextField
        label="Topic (optional)"
        maxLength={250}
        autoComplete="off"
        value={draft.topic}
        onChange={(event) => change({ topic: event.target.value })}
      />
      <div>
        <Checkbox
          label={
            <span className="flex items-center gap-1.5">
              <LockIcon size={14} /> Private
            </span>
          }
          checked={draft.is_private}
          onChange={(is_private) => change({ is_private })}
        />
        <p className="pl-6.5 text-ink-3 text-xs">Only people you add can find and read it.</p>
      </div>
      <PeoplePicker
        caption="Add people"
        label="Add people to the channel"
        people={people}
        chosen={draft.member_ids}
        onChange={(member_ids) => change({ member_ids })}
      />
    </ChatDialog>
  );
}
