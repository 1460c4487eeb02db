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
  /** Also while saving: what has been sent is saved all the same. */
  onClose: () => void;
  onSave: () => void;
  /** Closes only by its buttons. */
  isFirm?: boolean;
  children: ReactNode;
};

/** The frame of the dialogs that change a company or its people. */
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
    // While there is no field yet, the page behind must not keep the focus.
    firstFocus={(dialog) => dialog.querySelector('input') ?? dialog}
    footer={
      <>
        <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
        {/* What an address may look like, the server decides. */}
        <SubmitButton formNoValidate disabled={!canSave} busy={busy}>
          {busy ? 'Saving…' : 'Save'}
        </SubmitButton>
      </>
    }
  >
    <div className="grid gap-4 pb-1">
      {children}
      {error && (
        // Below the last field of a long form, nobody who presses Save would see it.
        <div className="sticky -bottom-1 -my-2 bg-raised py-2">
          <FormError>{error}</FormError>
        </div>
      )}
    </div>
  </Dialog>
);

/** Sends what a dialog holds. Taken, the dialog closes; refused, it stays as it is and says why. */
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
      // Cancelled meanwhile, it would close the dialog that has been opened since.
      if (isOpen.current) onClose();
    } catch (failure) {
      setState({ busy: false, error: describeApiError(failure) });
    }
  };
  return { ...state, save };
}
