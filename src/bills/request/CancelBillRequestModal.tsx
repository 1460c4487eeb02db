/*
 * Asks for confirmation and then cancels a pending bill request. The saving hook runs the
 * cancellation and supplies the busy state and the error that the dialog shows.
 */
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import { useSaving } from '../../kit/use-saving';
import type { PlatformBill } from '../../state/bill';
import { pendingNumber } from '../../state/ids';
import { cancelBillRequest } from '../bill-request-api';
import type { BillScreenProps } from '../bill-screen';

type CancelBillRequestModalProps = Pick<BillScreenProps, 'getToken' | 'onToast'> & {
  target: PlatformBill;
  onCancelled?: () => void;
  onClose: () => void;
};

export function CancelBillRequestModal({
  target,
  getToken,
  onToast,
  onCancelled,
  onClose,
}: CancelBillRequestModalProps) {
  const { busy, error, save } = useSaving({ staysBusy: true });
  const cancel = async () => {
    // If this call fails, the lines below do not run: no toast appears, the dialog is not closed
    // and the caller is not told of a cancellation.
    await cancelBillRequest(pendingNumber(target.id), getToken);
    onToast('Bill request cancelled');
    // Closing comes before onCancelled, so the caller may leave the page there without a dialog
    // still open.
    onClose();
    onCancelled?.();
  };
  return (
    <ConfirmModal
      title="Cancel this bill request?"
      message={`The link sent to ${target.supplierName.trim() || 'this vendor'} stops working, and they can no longer send this bill through it. You can ask them for a bill again later.`}
      confirmLabel="Cancel request"
      cancelLabel="Keep request"
      busyLabel="Cancelling…"
      busy={busy}
      error={error}
      onConfirm={() => save(cancel)}
      onCancel={onClose}
    />
  );
}
