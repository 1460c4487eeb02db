import { useState } from 'react';
import { SecondaryButton, SubmitButton } from '../../kit/Button';
import { Checkbox, FormError, TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { useSaving } from '../../kit/use-saving';
import { unreadableNumber } from '../../lib/formats/typed-number';
import { formatInvoiceMoney } from '../../state/currencies';
import { getInvoice } from '../invoice-api';
import type { InvoiceRecord, InvoiceRecordStatus } from '../invoice-record';
import { getBalance, recordPayment } from './detail-api';
import { InvoiceProcessingNotice } from './history-panels';
import { type Detail, nextMilestoneLabel } from './invoice-actions';
import { isOpen, isProcessing } from './invoice-facts';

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

  /** Resolves to undefined, and says why, when nothing is left to pay. The dialog then closes by itself. */
  async function readOpen(): Promise<Open | undefined> {
    const [now, balanceNow] = await Promise.all([getInvoice(invoice.id, getToken), getBalance(invoice, getToken)]);
    if (balanceNow !== balance || !isOpen(now) || isProcessing(now) !== isProcessing(invoice)) {
      detail.show(now);
      onBalance(balanceNow);
      detail.onChanged();
    }
    if (isOpen(now)) return { balance: balanceNow, isProcessing: isProcessing(now) };
    detail.onToast(`This invoice is ${now.status === 'voided' ? 'void' : 'paid'}.`);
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
        invoice={invoice}
        kept={kept}
        readOpen={readOpen}
        open={{ balance, isProcessing: isProcessing(invoice) }}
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

/** What the customer has yet to pay, and whether a payment of theirs is on its way. */
type Open = { balance: number; isProcessing: boolean };

type RecordPaymentDialogProps = {
  invoice: InvoiceRecord;
  open: Open;
  kept: Kept;
  onKept: (kept: Kept) => void;
  readOpen: () => Promise<Open | undefined>;
  onSave: (amount: number) => Promise<void>;
  onCancel: () => void;
};

function RecordPaymentDialog(props: RecordPaymentDialogProps) {
  const { invoice, open, kept, onKept, readOpen, onSave, onCancel } = props;
  const { currency } = invoice;
  const { balance } = open;
  const money = (amount: number) => formatInvoiceMoney(amount, currency);
  /** The typed amount. Until something is typed, the open balance is proposed. */
  const [typed, setTyped] = useState(kept.left?.balance === balance ? kept.left : undefined);
  const [seen, setSeen] = useState(open);
  const amount = typed ? typed.amount : balance;
  const { busy, error, setError, save } = useSaving();

  /** A colleague may have recorded the same money, or the customer may be paying it, so that is shown first. */
  async function send(amount: number) {
    const now = await readOpen();
    if (!now) return;
    setSeen(now);
    if (now.balance !== seen.balance) {
      throw new Error(`The open balance is now ${money(now.balance)}. Check the amount, then save again.`);
    }
    if (now.isProcessing && !seen.isProcessing) {
      throw new Error('A payment by the customer is on its way. Save again if you record another one.');
    }
    // The server may keep fractions that no screen shows. Whoever records the balance as shown pays all of it.
    return onSave(money(amount) === money(now.balance) ? now.balance : amount);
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
      detail={`Open balance ${money(balance)}. A confirmed amount below it keeps the invoice Partial and reminders continue for what is left. One that covers it marks the invoice paid and stops reminders.`}
      busy={busy}
      onClose={cancel}
      isFirm
      isUnsaved={amount !== balance || kept.reference !== ''}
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
        <InvoiceProcessingNotice invoice={invoice} />
        <NumberField
          label="Amount"
          aria-label="Receipt amount"
          kind="money"
          decimals={currency === 'JPY' ? 0 : undefined}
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
