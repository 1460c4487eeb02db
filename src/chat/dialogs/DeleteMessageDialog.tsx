/*
 * Asks before a message is deleted, and leaves the deleting to `onConfirm`, which runs through
 * `save` for the busy state and the error.
 */
import { DangerButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { useSaving } from '../../kit/use-saving';
import { isolate } from '../../lib/formats/names';
import { ChatDialog } from './ChatDialog';

type DeleteMessageDialogProps = {
  /** The author's name, when the message is somebody else's. */
  others?: string | null;
  /**
   * Also runs when the dialog's frame is closed, so both ways out mean the same.
   */
  onCancel: () => void;
  /** The dialog is busy until `onConfirm` settles, and shows why it rejected. */
  onConfirm: () => unknown;
};

/**
 * A name in `others` switches the text to the one for another person's message; null, undefined or
 * an empty name gives the text for one's own. Nothing here closes the dialog after success, so
 * that is up to the caller.
 */
export function DeleteMessageDialog({ others, onCancel, onConfirm }: DeleteMessageDialogProps) {
  const { busy, error, save } = useSaving();
  return (
    <ChatDialog
      title="Delete message?"
      size="sm"
      detail={
        others
          ? `This removes ${isolate(others)}'s message for everyone in the conversation. It is recorded in the audit log.`
          : 'This removes your message for everyone in the conversation. Its place shows that a message was deleted.'
      }
      onClose={onCancel}
      busy={busy}
      footer={
        <>
          <SecondaryButton onClick={onCancel}>Cancel</SecondaryButton>
          <DangerButton busy={busy} onClick={() => save(onConfirm)}>
            Delete
          </DangerButton>
        </>
      }
    >
      {error && <FormError>{error}</FormError>}
    </ChatDialog>
  );
}
