import type { ComponentType, ReactNode } from 'react';
import { PaymentProcessingNotice } from '../../invoices/PaymentProcessingNotice';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { copyText } from '../../lib/device/copy-text';
import { billLinkOnThisOrigin } from '../../lib/untrusted/token-link';
import type { PlatformBill } from '../../state/bill';
import { type BillStep, billSteps, isApproved, isBeforeApproval } from '../bill-steps';
import { paymentRoute } from '../payment-question';

type BillActionsProps = {
  bill: PlatformBill;
  asVendor: boolean;
  approverName?: string;
  /** What each button does. A step that the person may not take has no entry. */
  takers: Record<BillStep, (() => void) | undefined>;
  running?: BillStep;
  onToast: ShowNotice;
};

/** The button's text while its step is under way. The other steps have a dialog that says so. */
const AT_WORK: Partial<Record<BillStep, string>> = {
  revise: 'Opening…',
  approve: 'Approving…',
  // This step first asks whether to pay, and nothing is being paid meanwhile.
  pay: 'Working…',
  mark: 'Saving…',
};

const Hint = ({ children }: { children: ReactNode }) => <p className="mb-1 text-ink-2 text-xs">{children}</p>;

/** The steps that the person can take with a bill, or else who takes the next one. */
export function BillActions({ bill, asVendor, approverName, takers, running, onToast }: BillActionsProps) {
  const { status, requestLink, payoutsReady } = bill;
  const allowed = billSteps(bill, asVendor);
  const offers = (step: BillStep) => allowed[step] && takers[step] !== undefined;
  const button = (
    step: BillStep,
    Button: ComponentType<Parameters<typeof PrimaryButton>[0]>,
    label: string,
    hint?: string,
  ) =>
    offers(step) && (
      <>
        <Button
          className="max-md:h-10"
          busy={running === step}
          disabled={running !== undefined || (step === 'pay' && !payoutsReady)}
          onClick={() => takers[step]?.()}
        >
          {running === step ? AT_WORK[step] : label}
        </Button>
        {hint && <Hint>{hint}</Hint>}
      </>
    );
  async function copyReviseLink() {
    const link = billLinkOnThisOrigin(requestLink ?? '');
    onToast((await copyText(link)) ? 'Vendor revise link copied' : link);
  }
  const needsReview = status === 'Needs Review';
  return (
    <div className="grid gap-2 empty:hidden">
      {button(
        'revise',
        PrimaryButton,
        'Revise bill',
        needsReview
          ? 'They asked for changes. Update the invoice and send it again.'
          : 'You can submit a new version until they approve this for payment.',
      )}
      {needsReview && !asVendor && requestLink && (
        <>
          <Hint>Waiting for the vendor to revise via their link.</Hint>
          <SecondaryButton className="max-md:h-10" onClick={copyReviseLink}>
            Copy revise link
          </SecondaryButton>
        </>
      )}
      {isBeforeApproval(bill) && !needsReview && !offers('approve') && (
        <Hint>{approverName ? `Waiting for ${approverName} to approve this bill.` : 'Waiting for approval.'}</Hint>
      )}
      {button(
        'approve',
        PrimaryButton,
        'Approve',
        'Approve before paying. After this, only you can ask the vendor for a change.',
      )}
      {status === 'Payment Processing' && (
        <PaymentProcessingNotice
          expectedOn={bill.paymentExpectedOn}
          byStripe={bill.paymentExpectedByStripe}
          debitOn={bill.paymentDebitOn}
          after="The vendor is paid when it does."
        />
      )}
      {isApproved(bill) && !offers('pay') && <Hint>Approved. Waiting for Finance to pay it.</Hint>}
      {button(
        'pay',
        PrimaryButton,
        'Pay',
        payoutsReady ? paymentRoute(bill) : "Pay turns on once the vendor's bank is ready.",
      )}
      {button('mark', SecondaryButton, 'Mark as paid')}
      {button('changes', SecondaryButton, 'Ask for change')}
      {button('void', SecondaryButton, 'Void')}
    </div>
  );
}
