import type { ApiContact } from '../../companies/company-list';
import { isApiConfigured } from '../../lib/build-settings';
import { findArProfile } from '../../sample-ledger/ledger';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import type { PlatformInvoice } from '../../state/invoice';
import { type InvoiceTemplate, paymentTermsLabel } from '../../state/invoice-template';
import { type InvoiceTemplateRecord, invoiceTemplateFromApi } from '../../templates/invoice-template-list';
import { primaryStripeAccountId } from '../invoice-api';
import type { StripeAccountChoice } from '../invoice-record';
import { isBilled } from '../receivables-summary';
import { type Defaults, normalizeTermsLabel } from './invoice-form';

type Sources = {
  data: PlatformData;
  customer?: PlatformCompany;
  /** The customer's contacts. */
  contacts?: ApiContact[];
  accounts: readonly StripeAccountChoice[];
  /** The settings of the invoice's template, once they have been read. */
  template?: InvoiceTemplateRecord;
  /** Whether that template was chosen for this invoice, in place of the default one. */
  isTemplateChosen?: boolean;
  /** The invoices of all customers, once they have loaded. */
  invoices?: PlatformInvoice[];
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

/** Whether dollars, which most clients have from the start, have become this customer's own currency. */
function isBilledInDollars({ customer, invoices = [] }: Sources) {
  if (customer?.currency !== 'USD') return false;
  const billed = invoices.filter((invoice) => invoice.companyId === customer.id && isBilled(invoice));
  return billed.some(({ currency = 'USD' }) => currency === 'USD');
}

/** The currency that goes before the template's. */
function ownCurrency(sources: Sources) {
  const chosen = chosenFor('currency', sources);
  if (chosen || sources.isTemplateChosen) return chosen;
  return isBilledInDollars(sources) ? 'USD' : undefined;
}

type HintSources = Pick<Sources, 'data' | 'customer' | 'template'>;

const valuesOf = (field: keyof Billing, sources: HintSources) => ({
  onFile: onFileFor(sources.customer)[field],
  ofTemplate: billingOf(templateOf(sources))[field],
});

/** Names the customer's own value where the invoice has taken another one from its template. */
export function onFileHint(field: keyof Billing, form: Billing, sources: HintSources) {
  const { onFile, ofTemplate } = valuesOf(field, sources);
  if (onFile && onFile !== ofTemplate && form[field] === ofTemplate) return `On file for this client: ${onFile}`;
}

/** Names the template's value where the invoice has taken another one that is the customer's own. */
export function templateHint(field: keyof Billing, form: Billing, sources: HintSources) {
  const { onFile, ofTemplate } = valuesOf(field, sources);
  if (onFile && onFile !== ofTemplate && form[field] === onFile) return `The template says ${ofTemplate}`;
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
    currency: profile?.currency || ownCurrency(sources) || template.currency,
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
