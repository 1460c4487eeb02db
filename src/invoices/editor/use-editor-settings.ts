import type { Dispatch, SetStateAction } from 'react';
import { listContacts } from '../../companies/company-api';
import { getQuickBooksStatus } from '../../connections/quickbooks-api';
import { useLoad } from '../../kit/use-load';
import { isApiConfigured } from '../../lib/build-settings';
import type { TokenGetter } from '../../lib/requests/api';
import { isLiveId, liveNumber } from '../../state/ids';
import type { InvoiceLine } from '../../state/ledger';
import { getApprovalChain } from '../../team/approval-chain-api';
import { getInvoiceTemplate } from '../../templates/invoice-template-api';
import { listInvoiceTemplates } from '../../templates/invoice-template-list';
import { primaryStripeAccountId } from '../invoice-api';
import { getInvoiceWithFiles, listStripeAccountChoices } from './editor-api';
import { type FormChange, type InvoiceForm, takeContacts, takeInvoice, takeTemplate } from './invoice-form';
import { savedLines } from './lines/invoice-lines';

export type SetLines = Dispatch<SetStateAction<InvoiceLine[]>>;

type Subject = {
  /** Null in the sample workspace, where nothing is loaded. */
  getToken: TokenGetter | null;
  /** The server's invoice that is being edited. */
  invoiceId: number | null;
  /** False when the editor was opened on a server's invoice. */
  wasNew: boolean;
  form: InvoiceForm;
  change: Dispatch<FormChange>;
  setLines: SetLines;
};

const listOfferedTemplates = async (getToken: TokenGetter) =>
  (await listInvoiceTemplates(getToken)).filter(({ is_default, has_paper }) => is_default || has_paper);

/** Loads what the editor needs from the server, side by side, and fills the form as the answers arrive. */
export function useEditorSettings({ getToken, invoiceId, wasNew, form, change, setLines }: Subject) {
  const { companyId, templateId } = form;
  const isCreating = invoiceId === null;
  const hasServerCustomer = isApiConfigured && isLiveId(companyId);

  const saved = useLoad(
    getToken && invoiceId !== null ? () => getInvoiceWithFiles(invoiceId, getToken) : null,
    [invoiceId, getToken],
    {
      onLoaded: ({ invoice, files }) => {
        change(takeInvoice(invoice, files));
        setLines(savedLines(invoice).lines);
      },
    },
  );
  const templates = useLoad(getToken && isCreating ? () => listOfferedTemplates(getToken) : null, [getToken], {
    describe: () => 'The invoice templates could not be loaded',
    onLoaded: (list) => change({ templateId: (list.find(({ is_default }) => is_default) ?? list[0])?.id ?? null }),
  });
  const template = useLoad(
    getToken && isCreating && templateId !== null ? () => getInvoiceTemplate(templateId, getToken) : null,
    [templateId, getToken],
    { describe: () => 'This template could not be read', onLoaded: (record) => change(takeTemplate(record)) },
  );
  const choices = useLoad(getToken && wasNew ? () => listStripeAccountChoices(getToken) : null, [getToken], {
    describe: () => 'The accounts could not be loaded',
    onLoaded: (list) => change((now) => ({ accountId: now.accountId ?? primaryStripeAccountId(list) ?? null })),
  });
  const chain = useLoad(getToken && (() => getApprovalChain('invoice', getToken)), [getToken]);
  const quickBooks = useLoad(getToken && (() => getQuickBooksStatus(getToken)), [getToken]);
  // Until a saved invoice has loaded, the form's customer is not the invoice's.
  const knowsCustomer = hasServerCustomer && (wasNew || saved.value !== undefined);
  const contacts = useLoad(
    getToken && knowsCustomer ? () => listContacts(liveNumber(companyId), getToken) : null,
    [companyId, getToken],
    { onLoaded: (list) => change(takeContacts(list)) },
  );

  const invoice = saved.value?.invoice;
  const accounts = (invoice ? invoice.stripe_accounts : choices.value) ?? [];
  const areOptionsLoaded = !quickBooks.loading && !(wasNew ? choices.loading : saved.loading);
  const hasStripe = areOptionsLoaded && accounts.length > 0;
  const hasQuickBooks =
    areOptionsLoaded && Boolean(quickBooks.value?.connected && quickBooks.value.preferences?.payments);
  const awaitsTemplate = templates.loading || (templateId !== null && !template.value);
  const failed = [template, templates, choices].find(({ error }) => error);

  return {
    invoice,
    invoiceError: saved.error,
    reloadInvoice: saved.reload,
    templates: templates.value ?? [],
    template: template.value,
    contacts: contacts.value ?? [],
    isChainOn: chain.value?.enabled && chain.value.steps.length > 0,
    hasServerCustomer,
    accounts,
    areAccountsLoading: choices.loading,
    /** Whether submitting has to wait for the list of accounts, or for a choice among them. */
    lacksAccount: (isCreating && isApiConfigured && !choices.value) || (accounts.length > 1 && form.accountId === null),
    areOptionsLoaded,
    hasStripe,
    hasQuickBooks,
    links: { showStripeLink: form.wantsStripe && hasStripe, showQuickBooksLink: form.wantsQuickBooks && hasQuickBooks },
    /** Until the template or the invoice has loaded, a save would send defaults in place of their values. */
    isGated: isCreating ? hasServerCustomer && awaitsTemplate : !invoice,
    error: failed?.error,
    retry: failed?.reload,
  };
}
export type EditorSettings = ReturnType<typeof useEditorSettings>;
