/*
 * Shows a bill request that still waits for its vendor, to either side of it. The vendor can
 * continue to the bill through the link; the side that asked can resend the request or cancel it.
 * Opening the link and resending run through one saving hook, so they share the busy state and the
 * error line. Cancelling is left to a separate dialog, which has its own.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { Surface } from '../../kit/Surface';
import { useSaving } from '../../kit/use-saving';
import { DetailHeader } from '../../records/page/DetailHeader';
import type { PlatformBill } from '../../state/bill';
import { BillStatusPill } from '../BillStatusPill';
import { type BillScreenProps, hasWork, openBillLink, VendorName, WorkName } from '../bill-screen';
import { CancelBillRequestModal } from './CancelBillRequestModal';
import { resendAndCopy } from './resend';

type PendingBillRequestViewProps = BillScreenProps & {
  bill: PlatformBill;
  onBack: () => void;
  backLabel?: string;
  onResent?: () => void;
  /**
   * Without this callback the page does not offer to cancel.
   */
  onCancelled?: () => void;
};

/**
 * The viewer is decided first, then the expiry. The vendor's own name is used only in the texts
 * for the side that asked.
 */
function explanation(vendor: string, isExpired: boolean, asVendor: boolean) {
  if (asVendor) {
    return isExpired
      ? 'This link has expired. Ask them to resend it, then open it again.'
      : 'Finish the invoice and bank details on the next screen. Nothing is paid until they approve it.';
  }
  return isExpired
    ? `The link sent to ${vendor} has expired. Resend to renew it.`
    : `Waiting for ${vendor} to send this bill. Nothing is paid until it arrives and you approve it.`;
}

/** The page of a request that the vendor has not answered yet. */
export function PendingBillRequestView(props: PendingBillRequestViewProps) {
  const { bill, onBack, backLabel = 'Bills', getToken, asVendor = false, onToast, onResent, onCancelled } = props;
  const { supplierName: vendor, requestLink } = bill;
  const { busy, error, save } = useSaving();
  // The bill passed in may still say that the link has expired after a resend. This flag overrides
  // it: requestExpired true and isRenewed true give isExpired false, so the text and the button
  // change at once.
  const [isRenewed, setIsRenewed] = useState(false);
  const [isCancelling, setIsCancelling] = useState(false);
  const isExpired = Boolean(bill.requestExpired) && !isRenewed;

  const resend = async () => {
    // The notice that comes back is one of these texts, depending on how the resend went. If the
    // call throws, the link keeps counting as expired and onResent is not called.
    const notice = await resendAndCopy(bill, getToken, {
      sent: `Reminder sent to ${vendor}`,
      sentLocally: `Reminder sent to ${vendor} — localhost link copied (email still uses production).`,
      unsent: 'Link renewed — email could not be sent, so share the link yourself.',
    });
    onToast(notice);
    // This also runs when the email could not be sent, because that notice too reports a renewed
    // link.
    setIsRenewed(true);
    onResent?.();
  };

  // A vendor whose link is missing or expired gets no button at all, and the empty row then hides
  // itself. The cancel button is disabled while a resend runs, so the two cannot be started
  // together from here.
  return (
    <div>
      <DetailHeader backLabel={backLabel} onBack={onBack} title={bill.number} badge={<BillStatusPill bill={bill} />} />
      <Surface className="mt-3 grid max-w-xl gap-3 p-4 [overflow-wrap:anywhere] max-md:mx-4">
        <p className="text-base">{explanation(vendor, isExpired, asVendor)}</p>
        {bill.description && <p className="rounded-md bg-sunken px-3 py-2">{bill.description}</p>}
        <div className="grid gap-1 text-ink-2">
          {hasWork(bill) && (
            <p>
              Work · <WorkName bill={bill} onOpen={props.onOpenWork} className="font-medium text-ink" />
            </p>
          )}
          {vendor && (
            <p>
              Vendor · <VendorName bill={bill} onOpen={props.onOpenCompany} className="font-medium text-ink" />
            </p>
          )}
        </div>
        <div className="flex flex-wrap gap-2 empty:hidden">
          {asVendor && requestLink && !isExpired && (
            <PrimaryButton busy={busy} onClick={() => save(() => openBillLink(requestLink))}>
              Continue bill
            </PrimaryButton>
          )}
          {!asVendor && (
            <PrimaryButton busy={busy} onClick={() => save(resend)}>
              {isExpired ? 'Resend link' : 'Resend request'}
            </PrimaryButton>
          )}
          {!asVendor && onCancelled && (
            <SecondaryButton disabled={busy} onClick={() => setIsCancelling(true)}>
              Cancel request
            </SecondaryButton>
          )}
        </div>
        <FormError>{error}</FormError>
      </Surface>
      {isCancelling && (
        <CancelBillRequestModal
          target={bill}
          getToken={getToken}
          onToast={onToast}
          onCancelled={onCancelled}
          onClose={() => setIsCancelling(false)}
        />
      )}
    </div>
  );
}
