/*
 * Checks the texts of a confirmed plan: the confirmation message, and the pill, note and facts of
 * single events. The events hold just the fields that a case needs, and the current day is passed
 * as a fixed date, so the results don't depend on when the tests run.
 */
import { expect, it } from 'vitest';
import type { BillingEvent, BillingSchedule } from './billing-api';
import { billingConfirmationMessage, eventFacts, eventNote, eventPill } from './billing-texts';

const event = (fields: Partial<BillingEvent>) => ({ label: '', bill_when: 'confirm', ...fields }) as BillingEvent;
/**
 * The message counts drafts by `invoice_id` alone, so no status is needed here.
 */
const draft = event({ invoice_id: 1 });
const fee = event({ bill_when: 'calendar' });
const WAITS = 'A draft waits until somebody approves or sends it.';

it.each([
  [[fee], true, `no drafts yet. The recurring fee bills on day 1, so its draft is created on that day. ${WAITS}`],
  [[fee], false, 'no drafts yet. The recurring fee bills on day 1, so its invoice is issued and emailed on that day.'],
  [
    [draft, { ...fee, label: 'Care', day_of_month: 5 }],
    true,
    `1 draft. Care bills on day 5, so its draft is created on that day. ${WAITS}`,
  ],
  [[draft, { ...fee, invoice_id: 2 }], false, `2 drafts. ${WAITS}`],
  [
    [fee, fee],
    false,
    'no drafts yet. 2 recurring fees bill on their calendar days, so those invoices are issued and emailed then.',
  ],
])('a confirmed plan tells which drafts exist and what comes later (%#)', (events, ask_for_approval, told) => {
  expect(billingConfirmationMessage({ events, ask_for_approval } as BillingSchedule)).toBe(
    `Billing plan confirmed — ${told}`,
  );
});

// The invoice's status wins over a fee that is off, so a partly paid one still reads "Sent". A fee
// is still on during its last day: an end of 2027-01-01 reads "Scheduled" on that day, and the day
// before reads "Off".
it.each<[Partial<BillingEvent>, string]>([
  [{ invoice_status: 'partially_paid', billing_off: true }, 'Sent'],
  [{ bill_when: 'calendar', billing_off: true }, 'Off'],
  [{ bill_when: 'calendar', recurrence_end: '2026-12-31' }, 'Off'],
  [{ bill_when: 'calendar', recurrence_end: '2027-01-01' }, 'Scheduled'],
  [{ bill_when: 'calendar', invoice_id: 1, invoice_status: 'voided' }, 'voided'],
  [{}, '—'],
])('an event with %o reads "%s"', (fields, label) => {
  expect(eventPill(event(fields), '2027-01-01')[0]).toBe(label);
});

it('promises no further invoice of a plan that is stopped', () => {
  // The fee itself is neither off nor ended, so the plan's status alone must bring this text.
  const stopped = { status: 'stopped' } as BillingSchedule;
  expect(eventNote(fee, stopped, '', '2027-01-01')).toBe('Turned off. No further invoices will be created.');
});

it('tells the months of a recurring fee apart', () => {
  // Without a percentage the facts begin with the trigger type.
  const january = event({ bill_when: 'calendar', trigger_type: 'Recurring', occurrence_date: '2027-01-01' });
  expect(eventFacts(january, false)).toBe('Recurring · 2027-01-01');
});
