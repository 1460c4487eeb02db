/*
 * Lets the sender name the signers and word the invitation, without keeping any state of its own.
 * Values are read from `draft`, and a change goes to `onEdit` as an edit built by `set`,
 * `changeRecipient` or `removeRecipient`; the panel shows it once the parent passes the new draft
 * down. Adding a signer is left to the parent through `onAddSigner`. Cards are keyed by the
 * recipient's key, but numbered and coloured by position, so removing one renumbers those after
 * it.
 */
import type { ReactNode } from 'react';
import { IconButton, SecondaryButton } from '../../kit/Button';
import { Checkbox, fieldClass, TextField } from '../../kit/fields/Field';
import { RadioGroup } from '../../kit/fields/RadioGroup';
import { PlusIcon, XIcon } from '../../kit/icons';
import { MULTI_EMAIL_HINT } from '../../lib/formats/email-list';
import { EmailBodyEditor } from '../../records/email/EmailBodyEditor';
import { changeRecipient, type DraftProps, type PrepareRecipient, removeRecipient, set } from './draft';
import { SIGNER_DOT, signerColor } from './signer-colors';

/**
 * The values are what `draft.routing` holds. `as const` keeps them literal types, so the choice
 * can be passed to `set` without a cast.
 */
const ROUTINGS = [
  { value: 'sequential', label: 'In order', hint: 'Each person gets the link after the previous one finishes.' },
  { value: 'parallel', label: 'Everyone at once', hint: 'All recipients get their invite when you send.' },
] as const;

type RecipientsPanelProps = DraftProps & { ownEmail: string; onAddSigner: () => void; children: ReactNode };

/** Who signs, and what the invitation says. `children` stand at the end. */
export function RecipientsPanel({ draft, onEdit, ownEmail, onAddSigner, children }: RecipientsPanelProps) {
  // Builds the value and handler that a text field needs, to be spread into it. The text is stored
  // exactly as typed, so a half-written address in `cc` is kept; splitting it into a list is left
  // to `ccListOf`.
  const typedInto = (name: 'cc' | 'batchName' | 'subject') => ({
    value: draft[name],
    // Typing "Lease" as the subject gives `set({ subject: 'Lease' })`. TypeScript widens a
    // computed key of a union type to a plain string key, so it is the type of `name` above that
    // limits which draft fields can be written.
    onChange: ({ target }: { target: HTMLInputElement }) => onEdit(set({ [name]: target.value })),
  });
  // An empty `ownEmail` disables the copy box, as there is no address to copy to. From the `md`
  // width on the panel scrolls by itself; below that it scrolls with the box around it.
  return (
    <section
      aria-label="Recipients"
      className="grid shrink-0 auto-rows-max grid-cols-1 content-start gap-4 border-line p-4 max-md:border-t md:w-80 md:overflow-y-auto md:border-l"
    >
      <h3 className="font-semibold text-base">Recipients</h3>
      {draft.recipients.length > 1 ? (
        <RadioGroup
          label="When to invite"
          options={ROUTINGS}
          value={draft.routing}
          onChange={(routing) => onEdit(set({ routing }))}
        />
      ) : (
        <p className="-mt-2 text-ink-3 text-xs">
          Add another recipient to choose in-order or everyone-at-once invites.
        </p>
      )}
      <div className="grid gap-2">
        {draft.recipients.map((recipient, index) => (
          <RecipientCard key={recipient.key} draft={draft} onEdit={onEdit} recipient={recipient} index={index} />
        ))}
        <SecondaryButton onClick={onAddSigner}>
          <PlusIcon size={14} />
          Add signer
        </SecondaryButton>
      </div>
      <TextField
        label="Cc"
        inputMode="email"
        placeholder="kim@example.com, lee@example.com"
        hint={MULTI_EMAIL_HINT}
        {...typedInto('cc')}
      />
      <Checkbox
        label={
          <span className="min-w-0 [overflow-wrap:anywhere]">Send a copy to myself{ownEmail && ` (${ownEmail})`}</span>
        }
        checked={draft.copySelf}
        disabled={!ownEmail}
        onChange={(copySelf) => onEdit(set({ copySelf }))}
      />
      <TextField label="Batch name" placeholder="New-hire pack for Sam Ortiz" {...typedInto('batchName')} />
      <TextField label="Subject" {...typedInto('subject')} />
      <div>
        <p className="mb-1.5 font-medium text-xs">Note</p>
        <EmailBodyEditor compact value={draft.note} onChange={(note) => onEdit(set({ note }))} />
      </div>
      {children}
    </section>
  );
}

/**
 * Edits one signer. Changes address the person by `key` and not by `index`, so they reach the same
 * signer after the rows have shifted. The remove button appears only beside at least one other
 * card, which keeps the last signer from being removed here.
 */
function RecipientCard({
  draft,
  onEdit,
  recipient,
  index,
}: DraftProps & { recipient: PrepareRecipient; index: number }) {
  const { key, name, email } = recipient;
  // The active signer is part of the draft, not of the card, so pressing one card releases the
  // other.
  const isActive = key === draft.activeKey;
  return (
    <fieldset
      aria-label={`Signer ${index + 1}`}
      className={`grid gap-2 rounded-lg border p-2.5 pt-1.5 transition-colors ${signerColor(index)} ${
        isActive ? 'border-(--signer) bg-(--signer)/10' : 'border-line'
      }`}
    >
      <div className="flex items-center">
        <button
          type="button"
          aria-pressed={isActive}
          onClick={() => onEdit(set({ activeKey: key }))}
          className="flex h-7 flex-1 items-center gap-2 font-medium"
        >
          <span className={SIGNER_DOT} />
          {index + 1}. Signer
        </button>
        {draft.recipients.length > 1 && (
          <IconButton
            name={`Remove signer ${index + 1}`}
            className="size-6"
            onClick={() => onEdit(removeRecipient(key))}
          >
            <XIcon size={14} />
          </IconButton>
        )}
      </div>
      <input
        aria-label="Name"
        placeholder="Name"
        autoComplete="off"
        value={name}
        onChange={({ target }) => onEdit(changeRecipient(key, { name: target.value }))}
        className={fieldClass}
      />
      <input
        aria-label="Email"
        placeholder="Email"
        inputMode="email"
        autoComplete="off"
        autoCapitalize="none"
        value={email}
        onChange={({ target }) => onEdit(changeRecipient(key, { email: target.value }))}
        className={fieldClass}
      />
    </fieldset>
  );
}
