import { numberText } from '../../lib/formats/typed-number';
import { type InvoiceTemplate, paymentTermsLabel } from '../../state/invoice-template';
import { invoiceNumberPreview } from '../template-rules';
import { BUILT_IN_KINDS } from './columns';

export const shownOrHidden = (name: string, isShown: boolean) => `${name} ${isShown ? 'shown' : 'hidden'}`;

const customLabels = ({ lineItemColumns }: InvoiceTemplate) =>
  lineItemColumns.filter(({ kind }) => kind === 'custom').map(({ label }) => label);

const hasOtherTerms = (before: InvoiceTemplate, after: InvoiceTemplate) =>
  paymentTermsLabel(before) !== paymentTermsLabel(after);

/** Whether a change concerns what a client can have on file too, and then keeps. */
export const changesBilling = (before: InvoiceTemplate, after: InvoiceTemplate) =>
  hasOtherTerms(before, after) || before.currency !== after.currency;

/** The changes that must be confirmed before a save, one line each. Other changes give no line. */
export function describeInvoiceTemplateChanges(before: InvoiceTemplate, after: InvoiceTemplate): string[] {
  const differs = (...fields: (keyof InvoiceTemplate)[]) => fields.some((field) => before[field] !== after[field]);
  const fromTo = (name: string, text: (template: InvoiceTemplate) => string) =>
    `${name}: ${text(before)} → ${text(after)}`;
  const custom = customLabels(after);
  return [
    differs('layoutStyle') && fromTo('Style', ({ layoutStyle }) => layoutStyle),
    hasOtherTerms(before, after) && fromTo('Payment terms', paymentTermsLabel),
    differs('currency') && fromTo('Currency', ({ currency }) => currency),
    differs('taxEnabled', 'taxRate') && (after.taxEnabled ? `Tax: ${numberText(after.taxRate)}%` : 'Tax turned off'),
    differs('numberPrefix', 'nextNumber') &&
      fromTo('Next invoice number', ({ numberPrefix, nextNumber }) => invoiceNumberPreview(numberPrefix, nextNumber)),
    differs('showDiscountRow', 'discountRowPercent') &&
      (after.showDiscountRow ? `Discount row: ${numberText(after.discountRowPercent)}%` : 'Discount row hidden'),
    differs('showLogo') && shownOrHidden('Logo', after.showLogo),
    differs('showCompanyAddress') && shownOrHidden('Company address', after.showCompanyAddress),
    differs('showCustomerPo') && shownOrHidden('Customer PO', after.showCustomerPo),
    JSON.stringify(customLabels(before)) !== JSON.stringify(custom) &&
      (custom.length > 0 ? `Custom columns: ${custom.join(', ')}` : 'Custom columns removed'),
    ...BUILT_IN_KINDS.map((kind) => {
      const shows = ({ lineItemColumns }: InvoiceTemplate) =>
        lineItemColumns.some((column) => column.kind === kind && column.visible);
      return shows(before) !== shows(after) && shownOrHidden(`${kind.toUpperCase()} column`, shows(after));
    }),
    differs('defaultNote') && 'Note updated',
    differs('emailSubject') && `Email subject: ${after.emailSubject}`,
    differs('emailMessage') && 'Email message updated',
  ].filter((line) => line !== false);
}

/** The attachments of `template` that `other` lacks. */
export const attachmentsBeyond = (template: InvoiceTemplate, other: InvoiceTemplate) =>
  template.defaultAttachments.filter(({ id }) => !other.defaultAttachments.some((one) => one.id === id));

const describeLayoutChanges = (before: InvoiceTemplate, after: InvoiceTemplate) => [
  ...attachmentsBeyond(after, before).map(({ name }) => `Attachment added: ${name}.`),
  ...attachmentsBeyond(before, after).map(({ name }) => `Attachment removed: ${name}.`),
];

export const changeLines = (before: InvoiceTemplate, after: InvoiceTemplate) => [
  ...describeInvoiceTemplateChanges(before, after),
  ...describeLayoutChanges(before, after),
];
