import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { TextArea, TextField } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { formatMoneyExact } from '../../lib/formats/money';
import { invoiceArSummary } from '../checks';
import { pauseCollections, refreshPaymentFeed, resumeCollections, sendArReminder } from '../collections';
import { findArProfile } from '../ledger';
import { ButtonRow, DrawerGroup, type LedgerDrawerProps, SimulatedDrawer } from './SimulatedDrawer';

export function ReminderPanel({ data, invoiceId, busy, error, onClose, onRun }: LedgerDrawerProps) {
  const summary = invoiceArSummary(data, invoiceId);
  const balance = formatMoneyExact(summary?.balance ?? 0);
  const [message, setMessage] = useState(`Balance remaining ${balance}.`);
  const [reason, setReason] = useState('Customer asked for a week');
  const [review, setReview] = useState('Sep 26');
  if (!summary) return null;

  const { doc, reminderBlock } = summary;
  const days = findArProfile(data, doc.companyId)?.reminderDays.join('/') || '—';
  return (
    <SimulatedDrawer title="Reminder" subtitle="Checks holds before anything is sent." error={error} onClose={onClose}>
      <DrawerGroup>
        <p className="figures font-medium">
          Balance {balance} · {doc.collection} · policy {days} days
        </p>
        {reminderBlock ? <Note tone="warning">Blocked: {reminderBlock}</Note> : <Note tone="success">Eligible.</Note>}
        <TextArea label="Message" rows={3} value={message} onChange={({ target }) => setMessage(target.value)} />
        <PrimaryButton busy={busy} onClick={() => onRun(() => sendArReminder(data, invoiceId, message))}>
          {busy ? 'Checking…' : 'Simulate send'}
        </PrimaryButton>
      </DrawerGroup>
      <DrawerGroup>
        <div className="grid grid-cols-[2fr_1fr] gap-3">
          <TextField label="Pause reason" value={reason} onChange={({ target }) => setReason(target.value)} />
          <TextField label="Review date" value={review} onChange={({ target }) => setReview(target.value)} />
        </div>
        <ButtonRow>
          <SecondaryButton onClick={() => onRun(() => pauseCollections(data, invoiceId, reason, review))}>
            Pause
          </SecondaryButton>
          <SecondaryButton onClick={() => onRun(() => resumeCollections(data, invoiceId))}>Resume</SecondaryButton>
          <SecondaryButton onClick={() => onRun(() => refreshPaymentFeed(data, invoiceId))}>
            Refresh feed
          </SecondaryButton>
        </ButtonRow>
      </DrawerGroup>
    </SimulatedDrawer>
  );
}
