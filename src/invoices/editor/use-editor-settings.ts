import { listContacts } from '../../companies/company-api';
import type { ApiContact } from '../../companies/company-list';
import { getQuickBooksStatus } from '../../connections/quickbooks-api';
import { useLoad } from '../../kit/use-load';
import { isApiConfigured } from '../../lib/build-settings';
import type { TokenGetter } from '../../lib/requests/api';
import { emptyIfForbidden, isForbidden } from '../../lib/requests/api-error';
import { hasStatus } from '../../lib/requests/write-once';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { isLiveId, liveNumber } from '../../state/ids';
import type { PlatformInvoice } from '../../state/invoice';
import { getApprovalChain } from '../../team/approval-chain-list';
import { getInvoiceTemplate } from '../../templates/invoice-template-api';
import { listInvoiceTemplates, type NamedInvoiceTemplateRecord } from '../../templates/invoice-template-list';
import type { Editor } from './editor';
import { getInvoiceWithFiles, listStripeAccountChoices } from './editor-api';
import { defaultsOf, onFileHint, templateHint } from './form-defaults';
import { type Choices, formOf, type InvoiceForm } from './invoice-form';

type Subject = {
  data: PlatformData;
  customers: PlatformCompany[];
  /** Undefined until they have loaded. */
  invoices: PlatformInvoice[] | undefined;
  /** Null in the sample workspace, where nothing is loaded. */
  getToken: TokenGetter | null;
  /** The server's invoice that is being edited. */
  invoiceId: number | null;
  /** False when the editor was opened on a server's invoice. */
  wasNew: boolean;
  choices: Choices;
  openInvoice: Editor['openInvoice'];
};

async function listOfferedTemplates(getToken: TokenGetter) {
  const templates = await listInvoiceTemplates(getToken).catch<NamedInvoiceTemplateRecord[]>(emptyIfForbidden);
  return templates.filter(({ is_default, has_paper }) => is_default || has_paper);
}

/** A saved invoice can outlive its template, or be edited without the right to read it. It then follows the defaults. */
const readTemplate = (id: number, isSaved: boolean, getToken: TokenGetter) =>
  getInvoiceTemplate(id, getToken).catch((failure) => {
    if (isSaved && (hasStatus(failure, 404) || isForbidden(failure))) return undefined;
    throw failure;
  });

/** Loads what the editor needs from the server, side by side, and puts the form together from it. */
export function useEditorSettings(subject: Subject) {
  const { data, customers, invoices, getToken, invoiceId, wasNew, choices, openInvoice } = subject;
  const { companyId } = choices;
  const isCreating = invoiceId === null;
  const hasServerCustomer = isApiConfigured && isLiveId(companyId);

  const saved = useLoad(
    getToken && invoiceId !== null ? () => getInvoiceWithFiles(invoiceId, getToken) : null,
    [invoiceId, getToken],
    { onLoaded: ({ invoice, files }) => openInvoice(invoice, files) },
  );
  const templates = useLoad(getToken && isCreating ? () => listOfferedTemplates(getToken) : null, [getToken], {
    describe: () => 'The invoice templates could not be loaded',
  });
  const invoice = saved.value?.invoice;
  const first = templates.value?.find(({ is_default }) => is_default) ?? templates.value?.[0];
  const templateId = (isCreating ? (choices.templateId ?? first?.id) : invoice?.template_id) ?? null;
  const template = useLoad(
    getToken && templateId !== null ? () => readTemplate(templateId, !isCreating, getToken) : null,
    [templateId, getToken],
    { describe: () => 'This template could not be read' },
  );
  const accountChoices = useLoad(getToken && wasNew ? () => listStripeAccountChoices(getToken) : null, [getToken], {
    describe: () => 'The accounts could not be loaded',
  });
  const chain = useLoad(getToken && (() => getApprovalChain('invoice', getToken)), [getToken]);
  const quickBooks = useLoad(getToken && (() => getQuickBooksStatus(getToken)), [getToken]);
  // Until a saved invoice has loaded, the form's customer is not the invoice's.
  const knowsCustomer = hasServerCustomer && (wasNew || saved.value !== undefined);
  const contacts = useLoad(
    getToken && knowsCustomer
      ? () => listContacts(liveNumber(companyId), getToken).catch<ApiContact[]>(emptyIfForbidden)
      : null,
    [companyId, getToken],
    { describe: () => "The customer's contacts could not be loaded" },
  );

  const knownAccounts = invoice ? invoice.stripe_accounts : accountChoices.value;
  const accounts = knownAccounts ?? [];
  const customer = customers.find(({ id }) => id === companyId);
  const sources = {
    data,
    customer,
    contacts: contacts.value,
    accounts,
    template: template.value,
    isTemplateChosen: choices.templateId !== undefined && choices.templateId !== first?.id,
    invoices,
  };
  const defaults = defaultsOf(sources);
  const form = formOf(choices, defaults);
  const areOptionsLoaded = !quickBooks.loading && !(wasNew ? accountChoices.loading : saved.loading);
  const hasStripe = areOptionsLoaded && accounts.length > 0;
  const hasQuickBooks =
    areOptionsLoaded && Boolean(quickBooks.value?.connected && quickBooks.value.preferences?.payments);
  // A link stays as it was chosen while nobody can tell whether its provider is connected.
  const keepsStripe = areOptionsLoaded && !knownAccounts;
  const keepsQuickBooks = quickBooks.error !== null;
  const currencyOnFileHint = onFileHint('currency', form, sources);
  // Earlier invoices can still make the currency on file the one of this invoice.
  const isCurrencyOpen = !invoices && currencyOnFileHint !== undefined;
  const lacksTemplate = !templates.value || (templateId !== null && !template.value);
  const lacksDefaults = lacksTemplate || !contacts.value || isCurrencyOpen;
  const failed = [template, templates, accountChoices, contacts].find(({ error }) => error);

  return {
    form,
    /** The terms of an invoice for which none have been chosen. */
    usualTerms: defaults.terms,
    termsHint: onFileHint('terms', form, sources) ?? templateHint('terms', form, sources),
    currencyHint: currencyOnFileHint ?? templateHint('currency', form, sources),
    currencyOnFileHint,
    invoice,
    /** A saved invoice whose files could not be listed may have some all the same. */
    areFilesUnknown: invoice !== undefined && !saved.value?.files,
    invoiceError: saved.error,
    reloadInvoice: saved.reload,
    templates: templates.value ?? [],
    template: template.value,
    templateId,
    contacts: contacts.value ?? [],
    areContactsKnown: contacts.value !== undefined,
    isChainOn: chain.value?.enabled && chain.value.steps.length > 0,
    hasServerCustomer,
    accounts,
    areAccountsLoading: accountChoices.loading,
    /** Whether submitting has to wait for the list of accounts, or for a choice among them. */
    lacksAccount:
      (isCreating && isApiConfigured && !accountChoices.value) || (accounts.length > 1 && form.accountId === null),
    areOptionsLoaded,
    areLinksKept: keepsStripe || keepsQuickBooks,
    hasStripe,
    hasQuickBooks,
    linksOf: ({ wantsStripe, wantsQuickBooks }: InvoiceForm) => ({
      showStripeLink: wantsStripe && (hasStripe || keepsStripe),
      showQuickBooksLink: wantsQuickBooks && (hasQuickBooks || keepsQuickBooks),
    }),
    /** Until the template, the contacts or the invoice have loaded, a save would miss their values. */
    isGated: isCreating ? hasServerCustomer && lacksDefaults : !invoice || template.loading,
    error: failed?.error,
    retry: failed?.reload,
  };
}
export type EditorSettings = Omit<ReturnType<typeof useEditorSettings>, 'form'>;
