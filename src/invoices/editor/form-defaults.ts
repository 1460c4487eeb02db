import type { ApiContact } from '../../companies/company-list';
import { isApiConfigured } from '../../lib/build-settings';
import { findArProfile } from '../../sample-ledger/ledger';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { type InvoiceTemplate, paymentTermsLabel } from '../../state/invoice-template';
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

type Billing = Pick<Defaults, 'terms' | 'currency'>;

/** What most clients have on file from the start. Taken for a choice, it would overrule every template. */
const START: Billing = { terms: 'Net 30', currency: 'USD' };

const onFileFor = (customer?: PlatformCompany): Partial<Billing> => ({
  terms: customer?.paymentTerms && normalizeTermsLabel(customer.paymentTerms),
  currency: customer?.currency,
});
const billingOf = (template: InvoiceTemplate): Billing => ({
  terms: paymentTermsLabel(template),
  currency: template.currency,
});
const templateOf = ({ data, template }: Pick<Sources, 'data' | 'template'>) =>
  template ? invoiceTemplateFromApi(template, data.invoiceTemplate) : data.invoiceTemplate;

/** The value on file, if it was chosen for this customer. A new client is filled in with the usual template's. */
function chosenFor(field: keyof Billing, { data, customer }: Sources) {
  const value = onFileFor(customer)[field];
  const isStart = value === START[field] || value === billingOf(data.invoiceTemplate)[field];
  return isStart ? undefined : value;
}

/** Where the customer's value and the template's differ, names the one that the invoice has not taken. */
export function billingHint(
  field: keyof Billing,
  form: Billing,
  sources: Pick<Sources, 'data' | 'customer' | 'template'>,
) {
  const onFile = onFileFor(sources.customer)[field];
  const ofTemplate = billingOf(templateOf(sources))[field];
  if (!onFile || onFile === ofTemplate) return;
  if (form[field] === ofTemplate) return `On file for this client: ${onFile}`;
  if (form[field] === onFile) return `The template says ${ofTemplate}`;
}

function billingContactAmong(contacts: ApiContact[] = []) {
  const reachable = contacts.filter(({ email }) => email);
  return reachable.find(({ roles }) => roles?.includes('Billing')) ?? reachable[0];
}

export const contactWithEmail = (contacts: ApiContact[], email: string) =>
  contacts.find((contact) => contact.email && contact.email.toLowerCase() === email.trim().toLowerCase());

/** The values of the fields in which nothing has been chosen. Terms and currency that were chosen for a customer go first. */
export function defaultsOf(sources: Sources): Defaults {
  const { data, customer, contacts, accounts } = sources;
  const template = templateOf(sources);
  const profile = findArProfile(data, customer?.id ?? '');
  const contact = billingContactAmong(contacts);
  const byQuickBooks = template.paymentLinkProvider === 'quickbooks';
  return {
    terms: profile?.terms || chosenFor('terms', sources) || paymentTermsLabel(template),
    currency: profile?.currency || chosenFor('currency', sources) || template.currency,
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
