import { type ReactNode, useId } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError, TextField } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { EmailBodyEditor } from './EmailBodyEditor';
import { EmailRecipientsFields, type RecipientSuggestion } from './EmailRecipientsFields';

/** An e-mail as typed. `message` is plain text until the editor has been used, and HTML after that. */
export type EmailDraft = { to: string; cc: string; copySelf: boolean; subject: string; message: string };
export const BLANK_EMAIL: EmailDraft = { to: '', cc: '', copySelf: false, subject: '', message: '' };

type EmailComposeDialogProps = {
  title: string;
  /** The accessible name. The default is the title. */
  label?: string;
  description?: string;
  warning?: string;
  /** Content shown above the address fields. */
  extra?: ReactNode;
  draft: EmailDraft;
  onDraft: (changes: Partial<EmailDraft>) => void;
  toPlaceholder?: string;
  toOptions?: readonly RecipientSuggestion[];
  subjectHint?: string;
  /** The signed-in user's own address. */
  selfEmail: string;
  showTo?: boolean;
  /** Whether Cc, "Copy myself", the subject and the message are shown. */
  showCompose?: boolean;
  error?: ReactNode;
  busy: boolean;
  /** By default, an e-mail can be sent once To is filled. */
  canSend?: boolean;
  sendLabel: string;
  busyLabel?: string;
  /** A firm dialog closes only by "Cancel", not by Escape or a press beside it. */
  isFirm?: boolean;
  isUnsaved?: boolean;
  onCancel: () => void;
  onSend: () => void;
};

/** The frame of every dialog that sends an e-mail. It is not a form, so that Enter in a field sends nothing. */
export function EmailComposeDialog({
  title,
  label,
  description,
  warning,
  extra,
  draft,
  onDraft,
  subjectHint,
  showTo = true,
  showCompose = true,
  error,
  busy,
  canSend,
  sendLabel,
  busyLabel = 'Sending…',
  isFirm,
  isUnsaved,
  onCancel,
  onSend,
  ...recipients
}: EmailComposeDialogProps) {
  const toListId = useId();
  return (
    <Dialog
      title={title}
      label={label}
      detail={description}
      busy={busy}
      onClose={onCancel}
      isFirm={isFirm}
      isUnsaved={isUnsaved}
      footer={
        <>
          {error && (
            <div className="mb-1 w-full">
              <FormError>{error}</FormError>
            </div>
          )}
          {showTo && !draft.to.trim() && (
            <p className="mb-1 w-full text-ink-2 text-xs">Add at least one email in To.</p>
          )}
          <SecondaryButton disabled={busy} onClick={onCancel}>
            Cancel
          </SecondaryButton>
          <PrimaryButton busy={busy} disabled={!(canSend ?? draft.to.trim())} onClick={() => onSend()}>
            {busy ? busyLabel : sendLabel}
          </PrimaryButton>
        </>
      }
    >
      <div className="grid grid-cols-1 gap-3" inert={busy}>
        {warning && <Note tone="warning">{warning}</Note>}
        {extra}
        <EmailRecipientsFields
          {...recipients}
          toListId={toListId}
          showTo={showTo}
          showCc={showCompose}
          to={draft.to}
          cc={draft.cc}
          copySelf={draft.copySelf}
          onTo={(to) => onDraft({ to })}
          onCc={(cc) => onDraft({ cc })}
          onCopySelf={(copySelf) => onDraft({ copySelf })}
        />
        {showCompose && (
          <>
            <TextField
              label="Subject"
              hint={subjectHint}
              value={draft.subject}
              onChange={(event) => onDraft({ subject: event.target.value })}
            />
            <fieldset className="min-w-0">
              <legend className="mb-1.5 font-medium text-xs">Message</legend>
              <EmailBodyEditor compact value={draft.message} onChange={(message) => onDraft({ message })} />
            </fieldset>
          </>
        )}
      </div>
    </Dialog>
  );
}
