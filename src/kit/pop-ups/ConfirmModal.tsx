/*
 * Builds a confirmation on top of `Dialog`, with an optional message field and checkbox. It keeps
 * no state of its own: the note, the tick, `busy` and `error` come in as props, and changes go out
 * through callbacks. A missing required note blocks both the confirm button and the Enter key.
 * `Dialog` handles closing and calls `onCancel` for it, as the cancel button does.
 */
import { type KeyboardEvent, useRef } from 'react';
import { DangerButton, PrimaryButton, SecondaryButton } from '../Button';
import { Checkbox, FormError, TextArea, TextField } from '../fields/Field';
import { Dialog } from './Dialog';

type ConfirmModalProps = {
  title: string;
  message: string;
  confirmLabel: string;
  cancelLabel?: string;
  busy?: boolean;
  /** The confirm button's text while busy. */
  busyLabel?: string;
  error?: string | null;
  tone?: 'danger' | 'accent';
  note?: string;
  /** With `onNote`, the dialog shows a message field. */
  onNote?: (note: string) => void;
  noteLabel?: string;
  notePlaceholder?: string;
  noteRequired?: boolean;
  /** Makes the message field a single line in which Enter confirms. */
  oneLine?: boolean;
  checkboxLabel?: string;
  checkboxChecked?: boolean;
  /**
   * The checkbox appears only when both this and `checkboxLabel` are given.
   */
  onCheckbox?: (checked: boolean) => void;
  onConfirm: () => void;
  onCancel: () => void;
};

/** A confirmation dialog above all other layers. The caller closes it, so it can stay open while busy or failed. */
export function ConfirmModal({
  title,
  message,
  confirmLabel,
  cancelLabel = 'Cancel',
  busy = false,
  busyLabel = confirmLabel,
  error,
  tone = 'danger',
  note = '',
  onNote,
  noteLabel = 'Message',
  notePlaceholder,
  noteRequired = false,
  oneLine = false,
  checkboxLabel,
  checkboxChecked = false,
  onCheckbox,
  onConfirm,
  onCancel,
}: ConfirmModalProps) {
  const cancel = useRef<HTMLButtonElement>(null);
  // One ref serves the input and the text area, since just one of them is rendered. It stays null
  // without `onNote`, and the focus then goes to the cancel button.
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  // `noteRequired` has no effect without `onNote`, as the person would have no field to fill in.
  const isIncomplete = Boolean(onNote) && noteRequired && !note.trim();
  const ConfirmButton = tone === 'accent' ? PrimaryButton : DangerButton;
  const fieldProps = {
    ref: field,
    label: noteLabel,
    value: note,
    placeholder: notePlaceholder,
    required: noteRequired,
    disabled: busy,
    onChange: (event: { target: { value: string } }) => onNote?.(event.target.value),
  };
  const confirmByEnter = (event: KeyboardEvent) => {
    // During composition, Enter accepts the suggested characters of an input method and must not
    // confirm.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    // The key does not pass through the confirm button, so its disabled state gives no protection
    // here and both conditions are tested again.
    if (!isIncomplete && !busy) onConfirm();
  };
  const hasCheckbox = checkboxLabel && onCheckbox;

  return (
    <Dialog
      role="alertdialog"
      layer="z-confirm"
      size="sm"
      title={title}
      detail={message}
      busy={busy}
      onClose={onCancel}
      firstFocus={() => {
        // A pasted web address replaces a prefilled one. Behind any other text, the person writes on.
        const isWebAddress = /^https?:\/\/\S*$/.test(note);
        // For "Paid twice", the range is 10 to 10, which puts the cursor at the end. For a web
        // address it starts at 0, which selects everything.
        field.current?.setSelectionRange(isWebAddress ? 0 : note.length, note.length);
        return field.current ?? cancel.current;
      }}
      footer={
        <>
          <SecondaryButton ref={cancel} onClick={onCancel} disabled={busy}>
            {cancelLabel}
          </SecondaryButton>
          <ConfirmButton onClick={onConfirm} busy={busy} disabled={isIncomplete}>
            {busy ? busyLabel : confirmLabel}
          </ConfirmButton>
        </>
      }
    >
      {(onNote || hasCheckbox || error) && (
        <div className="space-y-3">
          {onNote &&
            (oneLine ? (
              <TextField {...fieldProps} onKeyDown={confirmByEnter} />
            ) : (
              <TextArea {...fieldProps} rows={3} />
            ))}
          {hasCheckbox && (
            <Checkbox label={checkboxLabel} checked={checkboxChecked} onChange={onCheckbox} disabled={busy} />
          )}
          <FormError>{error}</FormError>
        </div>
      )}
    </Dialog>
  );
}
