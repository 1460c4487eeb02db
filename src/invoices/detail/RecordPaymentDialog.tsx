import { useState } from 'react';
import { SecondaryButton, SubmitButton } from '../../kit/Button';
import { Checkbox, FormError, TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { useSaving } from '../../kit/use-saving';
import { unreadableNumber } from '../../lib/formats/typed-number';
import { formatInvoiceMoney } from '../../state/currencies';
import type { InvoiceRecordStatus } from '../invoice-record';
import { getBalance, recordPayment } from './detail-api';
import { type Detail, nextMilestoneLabel } from './invoice-actions';

/** What stays in the dialog between openings. A typed amount is offered again until the balance changes. */
type Kept = { reference: string; confirmed: boolean; left?: { amount?: number; balance: number } };

type InvoicePaymentsProps = {
  detail: Detail;
  isDialogOpen: boolean;
  onClose: () => void;
  /** Shows the open balance, and the status that a payment has led to. */
  onBalance: (balance: number, status?: InvoiceRecordStatus) => void;
};

/** Records money that has come in, and tells when paying the invoice off unlocks the next milestone. */
export function InvoicePayments({ detail, isDialogOpen, onClose, onBalance }: InvoicePaymentsProps) {
  const { invoice, balance, getToken } = detail;
  const [kept, setKept] = useState<Kept>({ reference: '', confirmed: true });
  const [nextMilestone, setNextMilestone] = useState<string | null>(null);

  async function readBalance() {
    const balanceNow = await getBalance(invoice, getToken);
    if (balanceNow !== balance) {
      onBalance(balanceNow);
      detail.reload();
      detail.onChanged();
      // The dialog closes by itself when it shows that the invoice is paid.
      if (balanceNow <= 0) detail.onToast('This invoice is paid.');
    }
    return balanceNow;
  }

  async function recordInvoicePayment(amount: number) {
    const receipt = { amount, reference: kept.reference.trim(), confirmed: kept.confirmed };
    const outcome = await recordPayment(invoice, receipt, getToken);
    const isPaid = outcome.invoice_status === 'paid';
    setKept({ reference: '', confirmed: kept.confirmed });
    onClose();
    onBalance(outcome.balance, outcome.invoice_status);
    detail.reload();
    detail.onChanged();
    detail.onToast(isPaid ? 'Payment recorded. Invoice is paid.' : 'Payment recorded');
    if (isPaid) setNextMilestone(await nextMilestoneLabel(invoice, getToken));
  }

  if (isDialogOpen) {
    return (
      <RecordPaymentDialog
        {...{ balance, kept, readBalance }}
        currency={invoice.currency}
        onKept={setKept}
        onSave={recordInvoicePayment}
        onCancel={onClose}
      />
    );
  }
  return (
    nextMilestone !== null && (
      <ConfirmModal
        tone="accent"
        title="Next milestone unlocked"
        message={`“${nextMilestone}” is a draft. Ask for approval when you are ready to bill it.`}
        confirmLabel="OK"
        cancelLabel="Close"
        onConfirm={() => setNextMilestone(null)}
        onCancel={() => setNextMilestone(null)}
      />
    )
  );
}

type RecordPaymentDialogProps = {
  balance: number;
  currency: string | null;
  kept: Kept;
  onKept: (kept: Kept) => void;
  readBalance: () => Promise<number>;
  onSave: (amount: number) => Promise<void>;
  onCancel: () => void;
};

function RecordPaymentDialog(props: RecordPaymentDialogProps) {
  const { balance, currency, kept, onKept, readBalance, onSave, onCancel } = props;
  /** The typed amount. Until something is typed, the open balance is proposed. */
  const [typed, setTyped] = useState(kept.left?.balance === balance ? kept.left : undefined);
  const [seenBalance, setSeenBalance] = useState(balance);
  const amount = typed ? typed.amount : balance;
  const { busy, error, setError, save } = useSaving();

  /** A colleague may have recorded the same money, so a changed balance is shown before anything is sent. */
  async function send(amount: number) {
    const balanceNow = await readBalance();
    if (balanceNow === seenBalance) return onSave(amount);
    setSeenBalance(balanceNow);
    throw new Error(
      `The open balance is now ${formatInvoiceMoney(balanceNow, currency)}. Check the amount, then save again.`,
    );
  }
  function submit() {
    const unreadable = unreadableNumber({ Amount: amount });
    if (unreadable) setError(unreadable);
    else if (amount && amount > 0) void save(() => send(amount));
    else setError('Enter an amount');
  }
  function cancel() {
    onKept({ ...kept, left: typed?.amount ? typed : undefined });
    onCancel();
  }
  return (
    <Dialog
      title="Record payment"
      detail={`Open balance ${formatInvoiceMoney(balance, currency)}. A confirmed amount below it keeps the invoice Partial and reminders continue for what is left. An amount that covers it marks the invoice paid and stops reminders.`}
      busy={busy}
      onClose={cancel}
      isFirm
      onSubmit={submit}
      firstFocus={(dialog) => {
        const field = dialog.querySelector('input');
        field?.select();
        return field;
      }}
      footer={
        <>
          <SecondaryButton disabled={busy} onClick={cancel}>
            Cancel
          </SecondaryButton>
          <SubmitButton busy={busy}>{busy ? 'Saving…' : 'Save receipt'}</SubmitButton>
        </>
      }
    >
      <div className="grid gap-4">
        <NumberField
          label="Amount"
          aria-label="Receipt amount"
          kind="money"
          readOnly={busy}
          value={amount}
          onChange={(amount) => setTyped({ amount, balance })}
        />
        <TextField
          label="Reference (optional)"
          aria-label="Payment reference"
          placeholder="Check number, transfer id…"
          readOnly={busy}
          value={kept.reference}
          onChange={(event) => onKept({ ...kept, reference: event.target.value })}
        />
        <Checkbox
          label="Confirmed funds"
          disabled={busy}
          checked={kept.confirmed}
          onChange={(confirmed) => onKept({ ...kept, confirmed })}
        />
        <FormError>{error}</FormError>
      </div>
    </Dialog>
  );
}
