import { expect, it } from 'vitest';
import type { BillingEvent } from './billing-api';
import { billingConfirmationMessage, eventPill } from './billing-texts';

const event = (fields: Partial<BillingEvent>) => ({ label: '', bill_when: 'confirm', ...fields }) as BillingEvent;
const draft = event({ invoice_id: 1 });
const fee = event({ bill_when: 'calendar' });

it.each([
  [[fee], 'no drafts yet. The recurring fee bills on day 1, so its draft is created on that day.'],
  [[draft, { ...fee, label: 'Care', day_of_month: 5 }], '1 draft. Care bills on day 5, so'],
  [[draft, { ...fee, invoice_id: 2 }], '2 drafts. Ask for approval'],
  [[fee, fee], '2 recurring fees bill on their calendar days'],
])('a confirmed plan tells which drafts exist and which come later (%#)', (events, told) => {
  expect(billingConfirmationMessage(events)).toContain(told);
});

it.each<[Partial<BillingEvent>, string]>([
  [{ invoice_status: 'partially_paid', billing_off: true }, 'Sent'],
  [{ bill_when: 'calendar', billing_off: true }, 'Off'],
  [{ bill_when: 'calendar' }, 'Scheduled'],
  [{ bill_when: 'calendar', invoice_id: 1, invoice_status: 'voided' }, 'voided'],
  [{}, '—'],
])('an event with %o reads "%s"', (fields, label) => {
  expect(eventPill(event(fields))[0]).toBe(label);
});
