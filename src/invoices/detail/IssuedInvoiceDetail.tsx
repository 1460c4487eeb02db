import type { ReactNode } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Note } from '../../kit/Note';
import { InvoiceAccountPicker } from './InvoiceAccountPicker';
import { InvoiceDisputePromisePanel } from './InvoiceDisputePromisePanel';
import { ActionGrid, DeleteInvoiceButton, InvoicePage, type ViewProps } from './InvoicePage';
import { type Detail, setReminderSchedule } from './invoice-actions';
import { isOpen, needsCustomerAction, nextReminder } from './invoice-facts';
import { MailSection, ReminderList, SentEmails } from './mail-lists';

/** An invoice that is issued, paid or void. */
export function IssuedInvoiceDetail(page: ViewProps & { ownerRow: ReactNode }) {
  const { detail } = page;
  const { invoice, canManage } = detail;
  const canCollect = canManage && isOpen(invoice);
  const reminders = detail.reminders.filter(({ status }) => isOpen(invoice) || status === 'sent');
  return (
    <InvoicePage
      {...page}
      title={invoice.number || 'Invoice'}
      tone={invoice.status === 'voided' ? 'neutral' : 'success'}
      actions={
        <>
          {canManage && invoice.status === 'voided' && <DeleteInvoiceButton detail={detail} />}
          {canCollect && <CollectionActions detail={detail} />}
          <InvoiceAccountPicker compact detail={detail} onSaved={detail.onChanged} />
        </>
      }
      activityFooter={<SentEmails detail={detail} />}
      reminders={{
        count: reminders.length || undefined,
        body: (
          <MailSection title="Reminders">
            {canCollect && <ScheduleControls detail={detail} />}
            <ReminderList invoice={invoice} reminders={reminders} emptyText="No reminders on this invoice." />
          </MailSection>
        ),
      }}
    />
  );
}

function CollectionActions({ detail }: { detail: Detail }) {
  const { invoice, sends, open } = detail;
  const disabled = detail.saving.busy;
  const wasSent = sends.some(({ status }) => status === 'accepted');
  const SendButton = needsCustomerAction(invoice) ? SecondaryButton : PrimaryButton;
  return (
    <div className="grid grid-cols-1 gap-2">
      {needsCustomerAction(invoice) && (
        <>
          <Note tone="warning">
            The customer started paying but still needs to finish bank verification. Nothing is emailed until you send a
            reminder.
          </Note>
          <PrimaryButton disabled={disabled} onClick={() => open({ is: 'mail', kind: 'finish-paying' })}>
            Remind to finish payment
          </PrimaryButton>
        </>
      )}
      <ActionGrid>
        <SendButton disabled={disabled} onClick={() => open({ is: 'mail', kind: 'invoice' })}>
          {wasSent ? 'Resend invoice' : 'Send'}
        </SendButton>
        {wasSent && (
          <SecondaryButton disabled={disabled} onClick={() => open({ is: 'mail', kind: 'reminder' })}>
            Send reminder
          </SecondaryButton>
        )}
      </ActionGrid>
      <ActionGrid>
        <SecondaryButton disabled={disabled} onClick={() => open({ is: 'payment' })}>
          Record payment
        </SecondaryButton>
        <SecondaryButton disabled={disabled} onClick={() => open({ is: 'void' })}>
          Void
        </SecondaryButton>
      </ActionGrid>
      <InvoiceDisputePromisePanel detail={detail} />
    </div>
  );
}

function ScheduleControls({ detail }: { detail: Detail }) {
  const { busy } = detail.saving;
  const isStopped = Boolean(detail.invoice.reminders_stopped);
  const schedule = nextReminder(detail.reminders) ? 'Reminders are scheduled.' : 'No reminder is scheduled.';
  return (
    <div className="flex flex-wrap items-center gap-2">
      <SecondaryButton
        size="sm"
        className="max-md:tap"
        disabled={busy || isStopped}
        onClick={() => setReminderSchedule(detail, true)}
      >
        Stop schedule
      </SecondaryButton>
      <SecondaryButton
        size="sm"
        className="max-md:tap"
        disabled={busy || !isStopped}
        onClick={() => setReminderSchedule(detail, false)}
      >
        Resume
      </SecondaryButton>
      <p className="basis-full text-ink-2 text-xs">{isStopped ? 'Reminders are stopped.' : schedule}</p>
    </div>
  );
}
