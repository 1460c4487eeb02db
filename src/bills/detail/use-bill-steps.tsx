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

/** The workspace's operations on a bill. An absent one hides its button. Each rejects when the server refuses. */
export type BillOperations = {
  onApproveBill?: (id: string, anyway: boolean) => Promise<unknown>;
  onPayBill?: (id: string) => Promise<unknown>;
  onMarkBillPaid?: (id: string) => Promise<unknown>;
  onAskBillChanges?: (id: string, message: BillMessage) => Promise<unknown>;
  onVoidBill?: (id: string, message: BillMessage) => Promise<unknown>;
  /** Gives the link on which the vendor revises the bill. */
  onStartBillRevise?: (id: string) => Promise<string | undefined>;
};

type Question = 'mark' | 'approve-mismatch' | 'changes' | 'void';

/** Runs a bill's steps, one at a time, and gives the dialog that is open for one of them. */
export function useBillSteps(props: BillOperations & { bill: PlatformBill; asVendor?: boolean; onToast: ShowNotice }) {
  const { bill, asVendor = false, onToast } = props;
  const { onApproveBill, onPayBill, onMarkBillPaid, onAskBillChanges, onVoidBill, onStartBillRevise } = props;
  const { busyWith, save } = useSaving<BillStep>();
  const [question, setQuestion] = useState<Question>();
  const close = () => setQuestion(undefined);

  const run = (step: BillStep, take: () => Promise<unknown>) =>
    save(() => {
      close();
      return take().catch((failure) => onToast(describeApiError(failure), 'error'));
    }, step);

  const approve = (anyway: boolean) =>
    run('approve', async () =>
      onApproveBill?.(bill.id, anyway).catch((failure) => {
        if (anyway || !(failure instanceof ApiError) || failure.code !== 'amounts_mismatch') throw failure;
        setQuestion('approve-mismatch');
      }),
    );

  async function revise() {
    const link = (await onStartBillRevise?.(bill.id)) ?? bill.requestLink;
    return link ? openBillLink(link) : onToast('Could not open the revise link', 'error');
  }

  const takers = {
    revise: onStartBillRevise && (() => run('revise', revise)),
    approve: onApproveBill && (() => approve(false)),
    pay: onPayBill && (() => run('pay', () => onPayBill(bill.id))),
    mark: onMarkBillPaid && (() => setQuestion('mark')),
    changes: onAskBillChanges && (() => setQuestion('changes')),
    void: onVoidBill && (() => setQuestion('void')),
  };

  const sendEmail = question === 'changes' ? onAskBillChanges : onVoidBill;
  const dialog =
    question === 'approve-mismatch' ? (
      <ConfirmModal
        tone="accent"
        title={`Approve ${bill.number} anyway?`}
        message="The PO, receipt and invoice amounts don't match. Approving marks an exception and still clears this for payment."
        confirmLabel="Approve anyway"
        onConfirm={() => approve(true)}
        onCancel={close}
      />
    ) : question === 'mark' ? (
      <ConfirmModal
        tone="accent"
        title={`Mark ${bill.number} paid?`}
        message="Use this when you already paid outside Plovrin (wire, cheque, or card)."
        confirmLabel="Mark as paid"
        onConfirm={() => run('mark', async () => onMarkBillPaid?.(bill.id))}
        onCancel={close}
      />
    ) : (
      question &&
      sendEmail && (
        <Suspense>
          <BillEmailDialog
            kind={question}
            {...{ bill, asVendor }}
            onSend={(message) => sendEmail(bill.id, message)}
            onClose={close}
          />
        </Suspense>
      )
    );

  return { takers, running: busyWith, dialog };
}
