import type { ApiContact } from '../../companies/company-list';
import { isApiConfigured } from '../../lib/build-settings';
import { findArProfile } from '../../sample-ledger/ledger';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { type InvoiceTemplate, paymentTermsLabel } from '../../state/invoice-template';
import type { InvoiceTemplateRecord } from '../../templates/invoice-template-list';
import { primaryStripeAccountId } from '../invoice-api';
import type { StripeAccountChoice } from '../invoice-record';
import { type Defaults, normalizeTermsLabel } from './invoice-form';

type Sources = {
  data: PlatformData;
  customer?: PlatformCompany;
  /** The customer's contacts. */
  contacts?: ApiContact[];
  accounts: readonly StripeAccountChoice[];
  /** The settings of the chosen template, once they have been read. */
  template?: InvoiceTemplateRecord;
};

/** The terms and the currency set for a customer. Net 30 and USD say nothing, because every customer starts with them. */
function billingDefaultsOf(data: PlatformData, { id, paymentTerms, currency }: Partial<PlatformCompany>) {
  const profile = findArProfile(data, id ?? '');
  const terms = normalizeTermsLabel(paymentTerms);
  return {
    terms: profile?.terms || (terms === 'Net 30' ? '' : terms),
    currency: profile?.currency || (currency === 'USD' ? '' : currency),
  };
}

function termsOf(template: InvoiceTemplateRecord) {
  const { payment_terms: paymentTerms, custom_due_days: customDueDays, custom_due_unit: customDueUnit } = template;
  // The bare word "Custom" would count as 30 days, whatever the template says.
  const isCustom = paymentTerms === 'custom' && customDueDays > 0;
  return isCustom
    ? paymentTermsLabel({ paymentTerms, customDueDays, customDueUnit })
    : normalizeTermsLabel(paymentTerms);
}

const ofRecord = (template: InvoiceTemplateRecord) => ({
  terms: template.payment_terms && termsOf(template),
  currency: template.currency,
  notes: template.default_note ?? '',
  showDiscount: template.show_discount_row,
  discountPercent: (template.show_discount_row && Number(template.discount_row_percent)) || 0,
  discountLabel: template.discount_row_label,
  taxExempt: !template.tax_enabled,
  taxRate: Number(template.tax_rate) || 0,
});

const ofSettings = (template: InvoiceTemplate) => ({
  terms: paymentTermsLabel(template),
  currency: template.currency,
  notes: template.defaultNote,
  // The sample's ledger has no discount on a whole invoice, so the total would be another one after saving.
  showDiscount: isApiConfigured && template.showDiscountRow,
  discountPercent: template.discountRowPercent,
  discountLabel: template.discountRowLabel,
  taxExempt: !template.taxEnabled,
  taxRate: template.taxRate,
});

function billingContactAmong(contacts: ApiContact[] = []) {
  const reachable = contacts.filter(({ email }) => email);
  return reachable.find(({ roles }) => roles?.includes('Billing')) ?? reachable[0];
}

export const contactWithEmail = (contacts: ApiContact[], email: string) =>
  contacts.find((contact) => contact.email && contact.email.toLowerCase() === email.trim().toLowerCase());

/** The values of the fields in which nothing has been chosen. A customer's own terms and currency go first. */
export function defaultsOf({ data, customer, contacts, accounts, template }: Sources): Defaults {
  const general = data.invoiceTemplate;
  const fromTemplate = template ? ofRecord(template) : ofSettings(general);
  const own = billingDefaultsOf(data, customer ?? {});
  const contact = billingContactAmong(contacts);
  const byQuickBooks = general.paymentLinkProvider === 'quickbooks';
  return {
    ...fromTemplate,
    terms: own.terms || fromTemplate.terms || paymentTermsLabel(general),
    currency: own.currency || fromTemplate.currency || general.currency,
    discountLabel: fromTemplate.discountLabel || 'Discount',
    contactId: contact?.id ?? null,
    contactEmail: contact?.email ?? '',
    dateBasis: general.defaultInvoiceDate,
    templateFiles: general.defaultAttachments.map((attachment) => ({ ...attachment, fromTemplate: true })),
    accountId: primaryStripeAccountId(accounts) ?? null,
    wantsStripe: general.includePaymentLink && !byQuickBooks,
    wantsQuickBooks: general.includePaymentLink && byQuickBooks,
  };
}
