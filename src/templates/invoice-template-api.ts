import type { TokenGetter } from '../lib/requests/api';
import { apiChange } from '../lib/requests/writes';
import { getInvoiceTemplateSettings, type InvoiceTemplateRecord } from './invoice-template-list';

/** Changes only the fields that it is given. */
export const patchInvoiceTemplateSettings = (fields: Partial<InvoiceTemplateRecord>, getToken: TokenGetter) =>
  apiChange('PATCH', '/invoice-template', fields, getToken, { read: () => getInvoiceTemplateSettings(getToken) });
