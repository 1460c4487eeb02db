import { Suspense, useState } from 'react';
import { late } from '../../kit/late';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { useSaving } from '../../kit/use-saving';
import { ApiError, describeApiError } from '../../lib/requests/api-error';
import type { PlatformBill } from '../../state/bill';
import type { BillMessage } from '../bill-api';
import { openBillLink } from '../bill-screen';
import type { BillStep } from '../bill-steps';

const BillEmailDialog = late(async () => (await import('./BillEmailDialog')).BillEmailDialog);

/** Gets the bill as it is now, when it is no longer as the person saw it. */
export type BillWatcher = (now: PlatformBill) => void;

/**
 * The workspace's operations on a bill. An absent one hides its button. Each rejects when the server refuses. All but the
 * last get the bill as the person saw it, and reject if it has changed since.
 */
export type BillOperations = {
  onApproveBill?: (shown: PlatformBill, anyway: boolean) => Promise<unknown>;
  onPayBill?: (shown: PlatformBill) => Promise<unknown>;
  onMarkBillPaid?: (shown: PlatformBill) => Promise<unknown>;
  onAskBillChanges?: (shown: PlatformBill, message: BillMessage, onChanged: BillWatcher) => Promise<unknown>;
  onVoidBill?: (shown: PlatformBill, message: BillMessage, onChanged: BillWatcher) => Promise<unknown>;
  /** Gives the link on which the vendor revises the bill. */
  onStartBillRevise?: (id: string) => Promise<string | undefined>;
};

/** The open dialog, and the bill as it was shown when the dialog opened. */
type Question = { is: 'mark' | 'approve-mismatch' | 'changes' | 'void'; shown: PlatformBill };

/** Runs a bill's steps, one at a time, and gives the dialog that is open for one of them. */
export function useBillSteps(props: BillOperations & { bill: PlatformBill; asVendor?: boolean; onToast: ShowNotice }) {
  const { bill, asVendor = false, onToast } = props;
  const { onApproveBill, onPayBill, onMarkBillPaid, onAskBillChanges, onVoidBill, onStartBillRevise } = props;
  const { busyWith, save } = useSaving<BillStep>();
  const [question, setQuestion] = useState<Question>();
  const ask = (is: Question['is']) => setQuestion({ is, shown: bill });
  const close = () => setQuestion(undefined);

  const run = (step: BillStep, take: () => Promise<unknown>) =>
    save(() => {
      close();
      return take().catch((failure) => onToast(describeApiError(failure), 'error'));
    }, step);

  const approve = (shown: PlatformBill, anyway: boolean) =>
    run('approve', async () =>
      onApproveBill?.(shown, anyway).catch((failure) => {
        if (anyway || !(failure instanceof ApiError) || failure.code !== 'amounts_mismatch') throw failure;
        setQuestion({ is: 'approve-mismatch', shown });
      }),
    );

  async function revise() {
    const link = (await onStartBillRevise?.(bill.id)) ?? bill.requestLink;
    return link ? openBillLink(link) : onToast('Could not open the revise link', 'error');
  }

  const takers = {
    revise: onStartBillRevise && (() => run('revise', revise)),
    approve: onApproveBill && (() => approve(bill, false)),
    pay: onPayBill && (() => run('pay', () => onPayBill(bill))),
    mark: onMarkBillPaid && (() => ask('mark')),
    changes: onAskBillChanges && (() => ask('changes')),
    void: onVoidBill && (() => ask('void')),
  };

  function dialogFor({ is, shown }: Question) {
    if (is === 'approve-mismatch') {
      return (
        <ConfirmModal
          tone="accent"
          title={`Approve ${bill.number} anyway?`}
          message="The PO, receipt and invoice amounts don't match. Approving marks an exception and still clears this for payment."
          confirmLabel="Approve anyway"
          onConfirm={() => approve(shown, true)}
          onCancel={close}
        />
      );
    }
    if (is === 'mark') {
      return (
        <ConfirmModal
          tone="accent"
          title={`Mark ${bill.number} paid?`}
          message="Use this when you already paid outside Plovrin (wire, cheque, or card)."
          confirmLabel="Mark as paid"
          onConfirm={() => run('mark', async () => onMarkBillPaid?.(shown))}
          onCancel={close}
        />
      );
    }
    const sendEmail = is === 'changes' ? onAskBillChanges : onVoidBill;
    return (
      sendEmail && (
        <Suspense>
          <BillEmailDialog
            kind={is}
            bill={shown}
            asVendor={asVendor}
            onSend={(message) => sendEmail(shown, message, (now) => setQuestion({ is, shown: now }))}
            onClose={close}
          />
        </Suspense>
      )
    );
  }

  return { takers, running: busyWith, dialog: question && dialogFor(question) };
}
