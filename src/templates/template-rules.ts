import { looksLikeEmail } from '../lib/formats/email-list';
import { numberText, unreadableNumber } from '../lib/formats/typed-number';
import { envelopeLines } from '../records/address/address-lines';
import type { InvoiceTemplate } from '../state/invoice-template';

export const INVOICE_TEMPLATE_VARIABLES = [
  { key: 'customer_name', label: 'Customer name' },
  { key: 'invoice_number', label: 'Invoice number' },
  { key: 'invoice_total', label: 'Invoice total' },
  { key: 'due_date', label: 'Due date' },
  { key: 'company_name', label: 'Company name' },
] as const;

export const REMINDER_PRESET_LABELS = new Map<string, string>([
  ['gentle', 'Due date and 7 days overdue'],
  ['standard', '3 days before, due date, 7 days overdue'],
  ['persistent', '3 days before, due date, 3, 7, and 14 days overdue'],
]);

export const invoiceNumberPreview = (prefix: string, number: number) => `${prefix}${numberText(number)}`;

const isCount = (value: number) => Number.isInteger(value) && value >= 1;

/** What is wrong with a template, by field. A valid template gives an empty object. */
export function validateInvoiceTemplate(template: InvoiceTemplate, usedNumbers: readonly string[]) {
  const { numberPrefix, nextNumber, taxRate, customDueDays, discountRowPercent, customReminders } = template;
  const errors: Partial<Record<keyof InvoiceTemplate, string>> = {};
  if (numberPrefix.length > 10) errors.numberPrefix = 'Maximum 10 characters.';
  else if (!numberPrefix.trim()) errors.numberPrefix = 'Prefix is required.';

  const preview = invoiceNumberPreview(numberPrefix, nextNumber);
  if (!isCount(nextNumber)) errors.nextNumber = 'Enter a positive whole number.';
  else if (usedNumbers.some((used) => used.toLowerCase() === preview.toLowerCase())) {
    errors.nextNumber = `${preview} has already been used.`;
  }

  if (template.taxEnabled && !(taxRate >= 0 && taxRate <= 100)) errors.taxRate = 'Tax rate must be between 0 and 100.';
  if (template.paymentTerms === 'custom' && !isCount(customDueDays)) {
    errors.customDueDays = 'Enter a positive number of days or weeks.';
  }
  if (template.automaticReminders && template.reminderSchedule === 'custom' && customReminders.length === 0) {
    errors.customReminders = 'Add a reminder, or choose another schedule.';
  }
  const numbers: [keyof InvoiceTemplate, string, number | undefined][] = [
    ['nextNumber', 'Next invoice number', nextNumber],
    ['taxRate', 'Tax rate', taxRate],
    ['customDueDays', 'Custom due days', customDueDays],
    ['discountRowPercent', 'Discount percent', discountRowPercent],
    ['customReminders', 'Days of a reminder', customReminders.find(({ days }) => Number.isNaN(days))?.days],
  ];
  for (const [field, name, value] of numbers) {
    const unreadable = unreadableNumber({ [name]: value });
    if (unreadable) errors[field] = unreadable;
  }
  if (!looksLikeEmail(template.replyToEmail)) {
    errors.replyToEmail = 'A valid reply-to email is required.';
  }
  if (!template.emailSubject.trim()) errors.emailSubject = 'Subject is required.';
  if (!template.emailMessage.trim()) errors.emailMessage = 'Message is required.';
  return errors;
}

export const formatCompanyAddressLines = (template: InvoiceTemplate) =>
  envelopeLines({
    line1: template.companyAddressLine1,
    line2: template.companyAddressLine2,
    city: template.companyCity,
    state: template.companyState,
    postalCode: template.companyPostalCode,
    country: template.companyCountry,
  });

/** Fills placeholders such as {{due_date}}. One with blanks inside its braces, or without a value, stays as written. */
export const renderTemplate = (text: string, values: Record<string, string | undefined>) =>
  text.replace(/\{\{(\w+)\}\}/g, (written, name) => (Object.hasOwn(values, name) ? values[name] : null) ?? written);
