import type { ApiContact } from '../../companies/company-list';
import { isApiConfigured } from '../../lib/build-settings';
import { findArProfile } from '../../sample-ledger/ledger';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { paymentTermsLabel } from '../../state/invoice-template';
import { type InvoiceTemplateRecord, invoiceTemplateFromApi } from '../../templates/invoice-template-list';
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

/** The terms and the currency that were chosen for a customer. */
function billingDefaultsOf(data: PlatformData, { id, paymentTerms, currency }: Partial<PlatformCompany>) {
  const profile = findArProfile(data, id ?? '');
  return {
    terms: profile?.terms || (paymentTerms && normalizeTermsLabel(paymentTerms)),
    currency: profile?.currency || currency,
  };
}

function billingContactAmong(contacts: ApiContact[] = []) {
  const reachable = contacts.filter(({ email }) => email);
  return reachable.find(({ roles }) => roles?.includes('Billing')) ?? reachable[0];
}

export const contactWithEmail = (contacts: ApiContact[], email: string) =>
  contacts.find((contact) => contact.email && contact.email.toLowerCase() === email.trim().toLowerCase());

/** The values of the fields in which nothing has been chosen. A customer's own terms and currency go first. */
export function defaultsOf({ data, customer, contacts, accounts, template: record }: Sources): Defaults {
  const template = record ? invoiceTemplateFromApi(record, data.invoiceTemplate) : data.invoiceTemplate;
  const own = billingDefaultsOf(data, customer ?? {});
  const contact = billingContactAmong(contacts);
  const byQuickBooks = template.paymentLinkProvider === 'quickbooks';
  return {
    terms: own.terms || paymentTermsLabel(template),
    currency: own.currency || template.currency,
    notes: template.defaultNote,
    // The sample's ledger has no discount on a whole invoice, so the total would be another one after saving.
    showDiscount: isApiConfigured && template.showDiscountRow,
    discountPercent: template.showDiscountRow ? template.discountRowPercent : 0,
    discountLabel: template.discountRowLabel || 'Discount',
    taxExempt: !template.taxEnabled,
    taxRate: template.taxRate,
    contactId: contact?.id ?? null,
    contactEmail: contact?.email ?? '',
    dateBasis: template.defaultInvoiceDate,
    templateFiles: template.defaultAttachments.map((attachment) => ({ ...attachment, fromTemplate: true })),
    accountId: primaryStripeAccountId(accounts) ?? null,
    wantsStripe: template.includePaymentLink && !byQuickBooks,
    wantsQuickBooks: template.includePaymentLink && byQuickBooks,
  };
}
