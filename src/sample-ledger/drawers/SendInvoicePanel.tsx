import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { TextArea, TextField } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { parseEmailList } from '../../lib/formats/email-list';
import { formatMoneyExact } from '../../lib/formats/money';
import { invoiceArSummary } from '../checks';
import { arReference, findArProfile } from '../ledger';
import {
  type ArSendRequest,
  DELIVERY_OUTCOMES,
  markDeliveryOutcome,
  retryFailedSend,
  sendInvoiceSimulated,
} from '../sending';
import { ButtonRow, DrawerGroup, type LedgerDrawerProps, SimulatedDrawer } from './SimulatedDrawer';

const PLACEHOLDER_RECIPIENT = 'billing@customer.example';

export function SendInvoicePanel({ data, invoiceId, busy, error, onClose, onRun }: LedgerDrawerProps) {
  const summary = invoiceArSummary(data, invoiceId);
  const contactId = summary && findArProfile(data, summary.doc.companyId)?.billingContactId;
  const [to, setTo] = useState(data.contacts.find(({ id }) => id === contactId)?.email || PLACEHOLDER_RECIPIENT);
  const [message, setMessage] = useState(
    'Please pay the attached invoice. Payment instructions: ACH to the account on file.',
  );
  if (!summary) return null;

  const { doc, blockers } = summary;
  const reference = arReference(doc);
  const send = (request: Pick<ArSendRequest, 'subject'> & Partial<ArSendRequest>) =>
    onRun(() => sendInvoiceSimulated(data, invoiceId, { recipients: [to], message, when: 'now', ...request }));
  return (
    <SimulatedDrawer
      title="Send invoice"
      subtitle="Review the exact document that will be recorded."
      error={error}
      onClose={onClose}
    >
      <DrawerGroup>
        <p className="figures font-medium">
          {reference} · v{doc.version} {doc.approvedVersion === doc.version ? 'approved' : 'not approved'}
        </p>
        {[...new Set(blockers)].map((blocker) => (
          <Note key={blocker} tone="warning">
            {blocker}
          </Note>
        ))}
        <TextField label="Recipients" inputMode="email" value={to} onChange={({ target }) => setTo(target.value)} />
        <TextArea label="Message" rows={3} value={message} onChange={({ target }) => setMessage(target.value)} />
        <div className="figures space-y-1 rounded-md bg-sunken px-3 py-2.5">
          {doc.lines.map((line) => (
            <p key={line.id}>
              {line.customerSku || line.sku} · {line.description} · {line.qty} {line.unit} ·{' '}
              {formatMoneyExact(line.unitPrice)}
            </p>
          ))}
          <p className="text-ink-2 text-xs">
            PO {doc.customerPo || '—'} · Due {doc.dueDate}
          </p>
        </div>
        <ButtonRow>
          <PrimaryButton
            busy={busy}
            onClick={() => send({ subject: `Invoice ${reference}`, recipients: parseEmailList(to) })}
          >
            {busy ? 'Sending…' : 'Send now'}
          </PrimaryButton>
          <SecondaryButton
            onClick={() => send({ subject: 'Scheduled invoice', when: 'schedule', scheduleFor: 'Tomorrow 9:00' })}
          >
            Schedule
          </SecondaryButton>
          <SecondaryButton onClick={() => send({ subject: `Resend ${reference}`, resend: true })}>
            Resend
          </SecondaryButton>
          <SecondaryButton onClick={() => onRun(() => retryFailedSend(data, invoiceId))}>Retry failed</SecondaryButton>
        </ButtonRow>
      </DrawerGroup>
      <DrawerGroup>
        <h3 className="font-semibold">Simulate an outcome</h3>
        <ButtonRow>
          {DELIVERY_OUTCOMES.map((outcome) => (
            <SecondaryButton key={outcome} onClick={() => onRun(() => markDeliveryOutcome(data, invoiceId, outcome))}>
              {outcome}
            </SecondaryButton>
          ))}
        </ButtonRow>
        <p className="text-ink-3 text-xs">Last outcome: {doc.delivery}. Provider acceptance is not delivery.</p>
      </DrawerGroup>
    </SimulatedDrawer>
  );
}
