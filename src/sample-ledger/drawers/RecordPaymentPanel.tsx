import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Checkbox, TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { SelectField } from '../../kit/fields/SelectField';
import { formatMoneyExact } from '../../lib/formats/money';
import type { ArLedger } from '../../state/ledger';
import { closeAndSyncInvoice, retryInvoiceSync } from '../closing';
import { openArCase } from '../collections';
import { DEFAULT_AR_OWNER, findArDoc, type LedgerData, openBalance } from '../ledger';
import { allocatePayment, recordArPayment, reverseAllocation } from '../receipts';
import { MAIN_SAMPLE_CUSTOMER } from '../sample-ledger';
import { hydrateReceivables } from '../sample-workspace';
import { ButtonRow, DrawerGroup, type LedgerDrawerProps, SimulatedDrawer } from './SimulatedDrawer';

export function RecordPaymentPanel({ data: given, invoiceId, busy, error, onClose, onRun }: LedgerDrawerProps) {
  const data = hydrateReceivables(given);
  const doc = findArDoc(data, invoiceId);
  const [amount, setAmount] = useState<number | undefined>(doc ? openBalance(data.ar, doc) : 6000);
  const [reference, setReference] = useState('ACH-1001');
  const [confirmed, setConfirmed] = useState(true);

  const saveReceipt = () =>
    recordArPayment(data, {
      companyId: doc?.companyId ?? MAIN_SAMPLE_CUSTOMER,
      amount: amount ?? 0,
      currency: 'USD',
      date: 'Sep 19',
      method: 'ACH',
      reference,
      evidence: 'Simulated bank confirmation',
      confirmed,
    });
  return (
    <SimulatedDrawer
      title="Record payment"
      subtitle="Pending funds do not settle invoices."
      error={error}
      onClose={onClose}
    >
      <DrawerGroup>
        <div className="grid grid-cols-2 gap-3">
          <NumberField label="Receipt amount" prefix="$" value={amount} onChange={setAmount} />
          <TextField
            label="Payment reference"
            placeholder="Reference"
            value={reference}
            onChange={({ target }) => setReference(target.value)}
          />
        </div>
        <Checkbox label="Confirmed funds" checked={confirmed} onChange={setConfirmed} />
        <PrimaryButton busy={busy} onClick={() => onRun(saveReceipt, { 'Receipt amount': amount })}>
          {busy ? 'Saving…' : 'Save receipt'}
        </PrimaryButton>
      </DrawerGroup>
      <Allocations data={data} invoiceId={invoiceId} onRun={onRun} />
      {doc && (
        <ButtonRow>
          <SecondaryButton onClick={() => onRun(() => closeAndSyncInvoice(data, invoiceId))}>
            Close & sync
          </SecondaryButton>
          <SecondaryButton onClick={() => onRun(() => retryInvoiceSync(data, invoiceId))}>Retry sync</SecondaryButton>
        </ButtonRow>
      )}
    </SimulatedDrawer>
  );
}

/** The ids of the issued invoices with a balance, the drawer's own invoice first. */
function allocationTargets(ledger: ArLedger, invoiceId: string) {
  const ids = ledger.docs
    .filter((doc) => doc.docStatus === 'issued' && openBalance(ledger, doc) > 0)
    .map((doc) => doc.invoiceId);
  return ids.includes(invoiceId) ? [invoiceId, ...ids.filter((id) => id !== invoiceId)] : ids;
}

function Allocations({
  data,
  invoiceId,
  onRun,
}: { data: LedgerData } & Pick<LedgerDrawerProps, 'invoiceId' | 'onRun'>) {
  const { payments, allocations } = data.ar;
  const [paymentId, setPaymentId] = useState(payments[0]?.id ?? '');
  const [firstAmount, setFirstAmount] = useState<number | undefined>(4000);
  const [secondAmount, setSecondAmount] = useState<number | undefined>(2000);
  const [firstId = '', secondId = ''] = allocationTargets(data.ar, invoiceId);
  const first = { invoiceId: firstId, amount: firstAmount ?? 0 };
  const second = { invoiceId: secondId, amount: secondAmount ?? 0 };
  const parts = (secondId ? [first, second] : [first]).filter(({ amount }) => amount > 0);

  const firstField = { 'First allocation': firstAmount };
  const bothFields = { ...firstField, 'Second allocation': secondAmount };

  const routeShortPay = () =>
    openArCase(data, firstId, {
      kind: 'deduction',
      owner: DEFAULT_AR_OWNER,
      reviewDate: 'Sep 22',
      summary: 'Short payment or deduction needs review',
      evidence: paymentId || 'Unapplied receipt',
      lineIds: [],
      amount: Math.max(first.amount, 0),
    });
  return (
    <DrawerGroup>
      <h3 className="font-semibold">Allocate</h3>
      <SelectField
        label="Receipt"
        placeholder="Select receipt"
        emptyText="No receipts yet"
        value={paymentId}
        onChange={setPaymentId}
        options={payments.map(({ id, reference, amount, status }) => ({
          value: id,
          label: `${reference} · ${formatMoneyExact(amount)} · ${status}`,
        }))}
      />
      <div className="grid grid-cols-2 gap-3">
        <NumberField label="First allocation" prefix="$" value={firstAmount} onChange={setFirstAmount} />
        <NumberField label="Second allocation" prefix="$" value={secondAmount} onChange={setSecondAmount} />
      </div>
      <p className="text-ink-3 text-xs">
        {firstId} and {secondId}. Example: $6,000 as $4,000 + $2,000. Extra stays unapplied.
      </p>
      <ButtonRow>
        <PrimaryButton
          disabled={!paymentId}
          onClick={() => onRun(() => allocatePayment(data, paymentId, parts), bothFields)}
        >
          Allocate
        </PrimaryButton>
        <SecondaryButton onClick={() => onRun(() => allocatePayment(data, paymentId, [first]), firstField)}>
          Partial to first
        </SecondaryButton>
        <SecondaryButton onClick={() => onRun(routeShortPay, firstField)}>Route short pay</SecondaryButton>
      </ButtonRow>
      <ul className="divide-y divide-line empty:hidden">
        {allocations
          .filter(({ reversed }) => !reversed)
          .slice(0, 4)
          .map((allocation) => (
            <li key={allocation.id} className="figures flex min-h-11 items-center justify-between gap-3">
              {formatMoneyExact(allocation.amount)} → {allocation.invoiceId}
              <SecondaryButton
                size="sm"
                className="tap"
                onClick={() => onRun(() => reverseAllocation(data, allocation.id))}
              >
                Reverse
              </SecondaryButton>
            </li>
          ))}
      </ul>
    </DrawerGroup>
  );
}
