import { type ReactNode, useEffect, useRef, useState } from 'react';
import { SecondaryButton, SubmitButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { describeApiError } from '../../lib/requests/api-error';

type CompanyFormModalProps = {
  title: string;
  error?: string | null;
  busy?: boolean;
  canSave: boolean;
  /** Can be called while saving; the request is not cancelled. */
  onClose: () => void;
  onSave: () => void;
  /** With `isFirm`, only the dialog's buttons close it. */
  isFirm?: boolean;
  children: ReactNode;
};

/** The frame of the dialogs that edit a company or a contact. */
export const CompanyFormModal = ({
  title,
  error,
  busy = false,
  canSave,
  onClose,
  onSave,
  isFirm = false,
  children,
}: CompanyFormModalProps) => (
  <Dialog
    title={title}
    onClose={isFirm ? undefined : onClose}
    busy={busy}
    onSubmit={() => {
      if (canSave) onSave();
    }}
    // Until the fields have loaded, the dialog itself takes the focus.
    firstFocus={(dialog) => dialog.querySelector('input') ?? dialog}
    footer={
      <>
        <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
        {/* The server validates e-mail addresses, not the browser. */}
        <SubmitButton formNoValidate disabled={!canSave} busy={busy}>
          {busy ? 'Saving…' : 'Save'}
        </SubmitButton>
      </>
    }
  >
    <div className="grid gap-4 pb-1">
      {children}
      {error && (
        // The error is sticky, so that it is visible without scrolling to the end of a long form.
        <div className="sticky -bottom-1 -my-2 bg-raised py-2">
          <FormError>{error}</FormError>
        </div>
      )}
    </div>
  </Dialog>
);

/** Saves a dialog's form. On success the dialog closes; on failure it stays open and shows the error. */
export function useSaving(onClose: () => void) {
  const [state, setState] = useState<{ busy: boolean; error: string | null }>({ busy: false, error: null });
  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  const save = async (send: () => Promise<unknown>) => {
    setState({ busy: true, error: null });
    try {
      await send();
      // If this dialog was cancelled meanwhile, `onClose` could close another one.
      if (isOpen.current) onClose();
    } catch (failure) {
      setState({ busy: false, error: describeApiError(failure) });
    }
  };
  return { ...state, save };
}
