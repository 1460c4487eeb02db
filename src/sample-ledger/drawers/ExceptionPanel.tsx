import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { SelectField } from '../../kit/fields/SelectField';
import { formatMoneyExact } from '../../lib/formats/money';
import { invoiceArSummary } from '../checks';
import { type ArCaseFields, openArCase, proposeArCredit } from '../collections';
import { arOwner, arReference } from '../ledger';
import { ButtonRow, DrawerGroup, type LedgerDrawerProps, SimulatedDrawer } from './SimulatedDrawer';

/** The case that each button opens, by the button's label. */
const casesFor = (lineId: string, amount: number, reason: string): Record<string, Omit<ArCaseFields, 'owner'>> => ({
  Dispute: {
    kind: 'dispute',
    reviewDate: 'Sep 22',
    summary: reason,
    evidence: 'Customer email',
    lineIds: [lineId],
    amount,
  },
  Promise: {
    kind: 'promise',
    reviewDate: 'Sep 30',
    summary: 'Promise to pay',
    evidence: 'Email',
    lineIds: [],
    amount,
    promiseDate: 'Sep 30',
  },
  'Already paid': {
    kind: 'already_paid',
    reviewDate: 'Sep 20',
    summary: 'Customer claims payment',
    evidence: reason || 'Customer remittance claim',
    lineIds: [],
    amount,
  },
  Document: {
    kind: 'document',
    reviewDate: 'Sep 21',
    summary: 'Send delivery note',
    evidence: 'Approved POD on file',
    lineIds: [],
    amount: 0,
    hold: false,
  },
});

export function ExceptionPanel({ data, invoiceId, busy, error, onClose, onRun }: LedgerDrawerProps) {
  const summary = invoiceArSummary(data, invoiceId);
  const [lineId, setLineId] = useState(summary?.doc.lines[0]?.id ?? '');
  const [amount, setAmount] = useState<number | undefined>(200);
  const [reason, setReason] = useState('Short ship on tote');
  if (!summary) return null;

  const { doc, disputed, undisputed } = summary;
  const owner = arOwner(data, doc);
  const cases = data.ar?.cases.filter((each) => each.invoiceId === invoiceId) ?? [];
  return (
    <SimulatedDrawer
      title="Exception"
      subtitle="MVP pauses the whole invoice. Other holds stay active."
      error={error}
      onClose={onClose}
    >
      <DrawerGroup>
        <p className="figures font-medium">
          Disputed {formatMoneyExact(disputed)} · Undisputed {formatMoneyExact(undisputed)} · Owner {owner}
        </p>
        <div className="grid grid-cols-2 gap-3">
          <SelectField
            label="Line"
            value={lineId}
            onChange={setLineId}
            options={doc.lines.map(({ id, sku, qty }) => ({ value: id, label: `${sku} · qty ${qty}` }))}
          />
          <NumberField label="Amount" prefix="$" value={amount} onChange={setAmount} />
        </div>
        <TextField label="Reason" value={reason} onChange={({ target }) => setReason(target.value)} />
        <ButtonRow>
          {Object.entries(casesFor(lineId, amount ?? 0, reason)).map(([label, fields]) => (
            <SecondaryButton
              key={label}
              onClick={() => onRun(() => openArCase(data, invoiceId, { ...fields, owner }), { Amount: fields.amount })}
            >
              {label}
            </SecondaryButton>
          ))}
        </ButtonRow>
        <p className="rounded-md bg-sunken px-3 py-2.5 text-ink-2 text-xs">
          Document reply preview: “Attached the approved delivery note for {arReference(doc)}. This does not change the
          balance.”
        </p>
      </DrawerGroup>
      <DrawerGroup>
        <PrimaryButton
          busy={busy}
          onClick={() =>
            onRun(() => proposeArCredit(data, invoiceId, { lineId, amount: amount ?? 0, reason }), { Amount: amount })
          }
        >
          {busy ? 'Submitting…' : 'Prepare credit'}
        </PrimaryButton>
        <p className="text-ink-3 text-xs">Returns alone do not reduce AR. The credit applies once after approval.</p>
      </DrawerGroup>
      {cases.length > 0 && (
        <ul className="space-y-2 text-ink-2">
          {cases.map((each) => (
            <li key={each.id}>
              {each.kind} · {each.status} · {each.hold ? 'hold' : 'no hold'} · {each.summary}
            </li>
          ))}
        </ul>
      )}
    </SimulatedDrawer>
  );
}
