import { createContact, listContacts, patchContact } from '../../companies/company-api';
import { listFiles, uploadFile } from '../../files/file-api';
import { apiGet, apiPost, apiPostFile, type TokenGetter } from '../../lib/requests/api';
import { liveNumber } from '../../state/ids';
import { getInvoice } from '../invoice-api';
import type { InvoiceLineRecord, StripeAccountChoice } from '../invoice-record';
import type { Editor } from './editor';
import { contactWithEmail } from './form-defaults';

/** What the server read out of a document. Any text may be empty. */
export type InvoiceExtraction = Partial<
  Record<'document_kind' | 'customer_name' | 'contact_email' | 'terms' | 'currency' | 'customer_po', string | null> &
    Record<'invoice_date' | 'due_date' | 'notes', string | null> & {
      lines: Partial<Pick<InvoiceLineRecord, 'sku' | 'description' | 'qty' | 'unit_price'>>[] | null;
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
export async function resolveBillingContact({ form, change }: Editor, getToken: TokenGetter): Promise<number | null> {
  const { companyId, newContact } = form;
  const email = form.contactEmail.trim();
  if (!email) return form.contactId;
  const known = contactWithEmail(await listContacts(liveNumber(companyId), getToken), email);
  if (known) return known.id;
  const contact = { name: email.split('@')[0] || email, email, roles: ['Billing'] };
  if (newContact?.companyId === companyId) {
    // The save was refused and the address corrected: a second contact would leave the first one in its place.
    await patchContact(newContact.id, contact, getToken);
    return newContact.id;
  }
  const { id } = await createContact(liveNumber(companyId), contact, getToken);
  change({ newContact: { id, companyId } });
  return id;
}
