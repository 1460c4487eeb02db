import { expect, it, vi } from 'vitest';
import { localIsoDate } from '../lib/formats/dates';
import { unreadableNumber } from '../lib/formats/typed-number';
import { formatMoney } from '../state/currencies';
import { defaultInvoiceTemplate, type InvoiceTemplate } from '../state/invoice-template';
import {
  computeDueDate,
  formatInvoiceDateDisplay,
  paymentTermsFromOffsetDays,
  paymentTermsOffsetFromLabel,
} from '../state/payment-terms';
import { invoiceTemplateToApi, postFileWithRetry } from './invoice-template-api';
import { formatCompanyAddressLines, renderTemplate, validateInvoiceTemplate } from './template-rules';

const template = (fields: Partial<InvoiceTemplate>) => ({ ...defaultInvoiceTemplate('Lumo', 'hi@lumo.co'), ...fields });

const unreadable = (name: string) => unreadableNumber({ [name]: Number.NaN }) ?? '';
const reminder = { id: 'cr-1', timing: 'after_due', days: 7, message: '' } as const;

it.each<[Partial<InvoiceTemplate>, string[]]>([
  [{ taxRate: 120 }, []],
  [{ taxRate: 120, taxEnabled: true }, ['Tax rate must be between 0 and 100.']],
  [{ numberPrefix: ' '.repeat(11) }, ['Maximum 10 characters.']],
  [{ nextNumber: 12.5 }, ['Enter a positive whole number.']],
  [{ nextNumber: Number.NaN }, [unreadable('Next invoice number')]],
  [{ taxRate: Number.NaN, discountRowPercent: Number.NaN }, [unreadable('Tax rate'), unreadable('Discount percent')]],
  [{ customReminders: [{ ...reminder, days: Number.NaN }] }, [unreadable('Days of a reminder')]],
  [{ reminderSchedule: 'custom', customReminders: [] }, []],
  [
    { automaticReminders: true, reminderSchedule: 'custom', customReminders: [] },
    ['Add a reminder, or choose another schedule.'],
  ],
  [{ nextNumber: 7 }, ['INV-7 has already been used.']],
  [{ paymentTerms: 'custom', customDueDays: 0 }, ['Enter a positive number of days or weeks.']],
  [{ replyToEmail: 'a@b', emailSubject: ' ' }, ['A valid reply-to email is required.', 'Subject is required.']],
])('validates %j', (fields, errors) => {
  expect(Object.values(validateInvoiceTemplate(template(fields), ['inv-7']))).toEqual(errors);
});

it.each([
  ['Net 45 days', 45],
  ['Payable upon receipt', 0],
  ['Net 0', 30],
  ['0 weeks', 0],
  ['2 weeks after invoice date', 14],
  ['10 business days', 30],
  ['Net-60', 60],
  ['Net forty-five (45)', 45],
  ['Net 2 weeks', 14],
  ['60 calendar days', 60],
  ['within forty-five (45) days', 45],
  ['within 45 (forty-five) days upon receipt', 45],
  ['payable on receipt', 0],
  ['Due on receipt, with interest after 30 days', 0],
  ['Net 30 on receipt of invoice', 30],
])('reads "%s" as %d days', (label, days) => expect(paymentTermsOffsetFromLabel(label)).toBe(days));

it.each([
  [30, 'net_30', '2026-03-02'],
  [10, 'custom', '2026-02-10'],
  [-5, 'due_on_receipt', '2026-01-31'],
])('turns %d days into the terms %s, due on %s', (days, id, due) => {
  const terms = paymentTermsFromOffsetDays(days);
  expect([terms.paymentTerms, localIsoDate(computeDueDate(new Date(2026, 0, 31, 23), terms))]).toEqual([id, due]);
});

it('writes the due date of the person who has just landed in another time zone', () => {
  for (const zone of ['Asia/Tokyo', 'America/New_York']) {
    vi.stubEnv('TZ', zone);
    expect(formatInvoiceDateDisplay(new Date(2026, 0, 8))).toBe('Jan 8, 2026');
  }
  vi.unstubAllEnvs();
});

it('writes amounts, addresses and placeholders', () => {
  expect([formatMoney(4619.6, 'jpy'), formatMoney(-5, ''), formatMoney(1200, 'CHF')]).toEqual([
    '¥4,620',
    '$-5.00',
    'CHF 1,200.00',
  ]);
  const address = {
    companyAddressLine2: 'Suite 2',
    companyState: 'OR',
    companyPostalCode: '97',
    companyCountry: 'usa',
  };
  expect(formatCompanyAddressLines(template(address))).toEqual(['Suite 2', 'OR 97']);
  expect(renderTemplate('{{a}} {{ a }} {{constructor}}', { a: '$&' })).toBe('$& {{ a }} {{constructor}}');
});

it('sends every setting that the server keeps, and no other', () => {
  const body = invoiceTemplateToApi(template({ defaultApproverId: '7', stopRemindersOn: ['disputed'] }));
  expect(Object.values(body).filter((value) => value !== undefined)).toHaveLength(50);
  expect(body).toMatchObject({ default_approver_id: 7, stop_reminders_on: ['payment_confirmed', 'disputed'] });
  expect(invoiceTemplateToApi(template({ defaultApproverId: '2.5' })).default_approver_id).toBeNull();
});

it('tells a cancelled upload from a failed one', async () => {
  const upload = postFileWithRetry('/invoice-templates', new File([], 'a.pdf'), async () => '', {
    signal: AbortSignal.abort(),
  });
  await expect(upload).rejects.toMatchObject({ name: 'AbortError' });
});
