import type { ComponentProps, ReactNode } from 'react';
import { SecondaryButton, SubmitButton } from '../Button';
import { FormError } from '../fields/Field';
import { Dialog } from './Dialog';

type FormDialogProps = Pick<
  ComponentProps<typeof Dialog>,
  'title' | 'label' | 'detail' | 'size' | 'busy' | 'isFirm' | 'isUnsaved'
> & {
  error?: string | null;
  canSave?: boolean;
  saveLabel?: string;
  busyLabel?: string;
  /** "Cancel" calls `onClose` also while saving: what has been sent is saved all the same. */
  onClose: () => void;
  onSave: () => void;
  /** Disables "Cancel" while the dialog is busy. */
  staysOpenWhileBusy?: boolean;
  /** Further buttons, which stand between "Cancel" and the one that saves. */
  actions?: ReactNode;
  children: ReactNode;
};

/** A dialog with fields, "Cancel" and "Save". `useSaving` gives its `busy` and `error`. */
export const FormDialog = ({
  error,
  busy = false,
  canSave = true,
  saveLabel = 'Save',
  busyLabel = 'Saving…',
  onClose,
  onSave,
  staysOpenWhileBusy = false,
  actions,
  children,
  ...frame
}: FormDialogProps) => (
  <Dialog
    {...frame}
    onClose={onClose}
    busy={busy}
    onSubmit={() => {
      if (canSave) onSave();
    }}
    // Without a field, the dialog itself takes the focus from the page behind it.
    firstFocus={(dialog) => dialog.querySelector<HTMLElement>('input:not([type=file]), textarea') ?? dialog}
    footer={
      <>
        <SecondaryButton disabled={busy && staysOpenWhileBusy} onClick={onClose}>
          Cancel
        </SecondaryButton>
        {actions}
        {/* The screen and the server decide what is valid, not the browser. */}
        <SubmitButton formNoValidate disabled={!canSave} busy={busy}>
          {busy ? busyLabel : saveLabel}
        </SubmitButton>
      </>
    }
  >
    <div className="grid grid-cols-1 gap-4 pb-1">
      {children}
      {error && (
        // The error sticks to the bottom: below the last field of a long form, nobody would see it.
        <div className="sticky -bottom-1 -my-2 bg-raised py-2">
          <FormError>{error}</FormError>
        </div>
      )}
    </div>
  </Dialog>
);
