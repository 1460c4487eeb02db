import { createContact, listContacts } from '../../companies/company-api';
import { listFiles, uploadFile } from '../../files/file-api';
import { apiGet, apiPost, apiPostFile, type TokenGetter } from '../../lib/requests/api';
import { liveNumber } from '../../state/ids';
import { getInvoice } from '../invoice-api';
import type { InvoiceLineRecord, StripeAccountChoice } from '../invoice-record';
import { contactWithEmail, type InvoiceForm } from './invoice-form';

/** What the server read out of a document. Any text may be empty. */
export type InvoiceExtraction = Partial<
  Record<'document_kind' | 'customer_name' | 'contact_email' | 'terms' | 'currency' | 'customer_po', string> &
    Record<'invoice_date' | 'due_date' | 'notes', string> & {
      lines: Partial<Pick<InvoiceLineRecord, 'sku' | 'description' | 'qty' | 'unit_price'>>[];
    }
>;

/** An empty `language` keeps the document's own. */
export const extractInvoiceFromDocument = (source: File | string, language: string, getToken: TokenGetter) =>
  typeof source === 'string'
    ? apiPost<InvoiceExtraction>('/invoices/extract', { text: source, language: language || undefined }, getToken)
    : apiPostFile<InvoiceExtraction>('/invoices/extract-file', source, getToken, { language });

export const listStripeAccountChoices = (getToken: TokenGetter) =>
  apiGet<StripeAccountChoice[]>('/integrations/stripe/choices', getToken);

/** An invoice can be edited without its files, so `files` is undefined when they can't be listed. */
export async function getInvoiceWithFiles(id: number, getToken: TokenGetter) {
  const [invoice, files] = await Promise.all([
    getInvoice(id, getToken),
    listFiles('invoice', id, getToken).catch(() => undefined),
  ]);
  return { invoice, files };
}

export const attachToInvoice = (file: File, invoiceId: number, getToken: TokenGetter) =>
  uploadFile(file, { purpose: 'attachment', subjectType: 'invoice', subjectId: invoiceId }, getToken);

/** The id of the contact that an invoice goes to. An address that the customer does not have yet becomes a contact. */
export async function resolveBillingContact(form: InvoiceForm, getToken: TokenGetter): Promise<number | null> {
  const email = form.contactEmail.trim();
  if (!email) return form.contactId;
  const companyId = liveNumber(form.companyId);
  const contact =
    contactWithEmail(await listContacts(companyId, getToken), email) ??
    (await createContact(companyId, { name: email.split('@')[0] || email, email, roles: ['Billing'] }, getToken));
  return contact.id;
}
