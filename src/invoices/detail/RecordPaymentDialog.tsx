import { useState } from 'react';
import { SecondaryButton, SubmitButton } from '../../kit/Button';
import { Checkbox, FormError, TextField } from '../../kit/fields/Field';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { useSaving } from '../../kit/use-saving';
import { formatMoneyExact } from '../../lib/formats/money';
import { type PaymentOutcome, recordPayment } from './detail-api';
import { type Detail, nextMilestoneLabel } from './invoice-actions';

/** What stays in the dialog between openings. A typed amount is offered again until the balance changes. */
type Kept = { reference: string; confirmed: boolean; left?: { amount: string; balance: number } };

type InvoicePaymentsProps = {
  detail: Detail;
  isDialogOpen: boolean;
  onClose: () => void;
  onRecorded: (outcome: PaymentOutcome) => void;
};

/** Records money that has come in, and tells when paying the invoice off unlocks the next milestone. */
export function InvoicePayments({ detail, isDialogOpen, onClose, onRecorded }: InvoicePaymentsProps) {
  const { invoice, balance, getToken } = detail;
  const [kept, setKept] = useState<Kept>({ reference: '', confirmed: true });
  const [nextMilestone, setNextMilestone] = useState<string | null>(null);

  async function recordInvoicePayment(amount: number) {
    const receipt = { amount, reference: kept.reference.trim(), confirmed: kept.confirmed };
    const outcome = await recordPayment(invoice, receipt, getToken);
    const isPaid = outcome.invoice_status === 'paid';
    setKept({ reference: '', confirmed: kept.confirmed });
    onClose();
    onRecorded(outcome);
    detail.reload();
    detail.onChanged();
    detail.onToast(isPaid ? 'Payment recorded. Invoice is paid.' : 'Payment recorded');
    if (isPaid) setNextMilestone(await nextMilestoneLabel(invoice, getToken));
  }

  if (isDialogOpen) {
    return (
      <RecordPaymentDialog {...{ balance, kept }} onKept={setKept} onSave={recordInvoicePayment} onCancel={onClose} />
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
  kept: Kept;
  onKept: (kept: Kept) => void;
  onSave: (amount: number) => Promise<void>;
  onCancel: () => void;
};

const PLAIN_NUMBER = /^\s*(\d+\.?\d*|\.\d+)\s*$/;

function RecordPaymentDialog({ balance, kept, onKept, onSave, onCancel }: RecordPaymentDialogProps) {
  // Only the opening reads the balance: a reload must not turn a typed part payment into the whole amount.
  const [amount, setAmount] = useState(kept.left?.balance === balance ? kept.left.amount : String(balance));
  const { busy, error, setError, save } = useSaving();
  function submit() {
    if (PLAIN_NUMBER.test(amount) && Number(amount) > 0) void save(() => onSave(Number(amount)));
    else setError('Enter an amount');
  }
  function cancel() {
    onKept({ ...kept, left: { amount, balance } });
    onCancel();
  }
  return (
    <Dialog
      title="Record payment"
      detail={`Open balance ${formatMoneyExact(balance)}. A confirmed amount below it keeps the invoice Partial and reminders continue for what is left. An amount that covers it marks the invoice paid and stops reminders.`}
      busy={busy}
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
        <TextField
          label="Amount"
          aria-label="Receipt amount"
          inputMode="decimal"
          autoComplete="off"
          className="figures"
          readOnly={busy}
          value={amount}
          onChange={(event) => setAmount(event.target.value)}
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
