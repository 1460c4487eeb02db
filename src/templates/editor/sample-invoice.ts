/*
 * Computes the figures and texts of the sample invoice from a template draft. The totals work on
 * plain numbers, while the e-mail and paper values are formatted strings. The paper values build
 * on the e-mail values, so a change to the number, amount or due date reaches both previews.
 */
import { roundToCents } from '../../lib/formats/cents';
import { numberText } from '../../lib/formats/typed-number';
import { formatMoney } from '../../state/currencies';
import { type InvoiceTemplate, paymentTermsLabel } from '../../state/invoice-template';
import { computeDueDate, formatInvoiceDateDisplay } from '../../state/payment-terms';
import { invoiceNumberPreview } from '../template-rules';

// The made-up invoice that the previews show.

export const SAMPLE_INVOICE_DATE = new Date(2026, 8, 19);
export const SAMPLE_CUSTOMER = 'Orvik North America';
export const SAMPLE_BILL_TO = ['410 Alder Street', 'Portland, OR 97204'];
export const SAMPLE_SHIP_TO = ['Orvik Distribution', '88 Foundry Road', 'Reno, NV 89502'];
/**
 * The same figure is used for any currency; only its formatting follows the draft.
 */
export const SAMPLE_SUBTOTAL = 4620;

/** More days or weeks than this, or an unreadable number of them, would give a date that can't be formatted. */
const LONGEST_TERMS = 100_000;

/**
 * NaN falls back to 0 and larger numbers are capped, in a copy that leaves the draft as typed.
 */
export const sampleDueDate = (draft: InvoiceTemplate) =>
  computeDueDate(SAMPLE_INVOICE_DATE, { ...draft, customDueDays: Math.min(draft.customDueDays || 0, LONGEST_TERMS) });

export function sampleTotals({ showDiscountRow, discountRowPercent, taxEnabled, taxRate }: InvoiceTemplate) {
  // A negative percentage counts as 0. One above 100, such as 120, gives a discount of 5544, and
  // the next line holds the taxable amount at 0. NaN passes through to the total, so it isn't
  // mistaken for zero.
  const discount = showDiscountRow ? roundToCents((SAMPLE_SUBTOTAL * Math.max(0, discountRowPercent)) / 100) : 0;
  const taxable = Math.max(0, SAMPLE_SUBTOTAL - discount);
  const tax = taxEnabled ? roundToCents((taxable * taxRate) / 100) : 0;
  return { discount, tax, total: taxable + tax };
}

export const emailSampleValues = (draft: InvoiceTemplate, companyName: string) => ({
  customer_name: SAMPLE_CUSTOMER,
  invoice_number: invoiceNumberPreview(draft.numberPrefix, draft.nextNumber),
  invoice_total: formatMoney(SAMPLE_SUBTOTAL, draft.currency),
  due_date: formatInvoiceDateDisplay(sampleDueDate(draft)),
  company_name: draft.senderName || companyName,
});
export type TemplateEmailSampleValues = ReturnType<typeof emailSampleValues>;

/**
 * The keys are the placeholder names that a layout uses, so renaming one breaks the layouts that
 * contain it. Values are left unescaped here, because the placeholder table escapes them. With tax
 * or discount off, a fixed sample rate fills the region.
 */
export function paperPreviewValues(draft: InvoiceTemplate, logoUrl: string) {
  const { customer_name, invoice_number, invoice_total, due_date } = emailSampleValues(draft, '');
  return {
    customer_name,
    invoice_number,
    invoice_total,
    due_date,
    invoice_date: formatInvoiceDateDisplay(SAMPLE_INVOICE_DATE),
    invoice_subtotal: formatMoney(4000, draft.currency),
    line_rate: formatMoney(2310, draft.currency),
    line_rate_2: formatMoney(1155, draft.currency),
    company_logo: logoUrl,
    note: draft.defaultNote,
    payment_terms: paymentTermsLabel(draft),
    tax: draft.taxEnabled ? `${numberText(draft.taxRate)}%` : '8.50%',
    discount: draft.showDiscountRow ? `${numberText(draft.discountRowPercent)}%` : '10%',
  };
}
export type PaperPreviewValues = ReturnType<typeof paperPreviewValues>;
