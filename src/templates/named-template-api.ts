import { apiPost, type TokenGetter } from '../lib/requests/api';
import { apiChange, apiCreate, apiRemove } from '../lib/requests/writes';
import type { SendFromSetting } from '../state/invoice-template';
import { getInvoiceTemplate, postFileWithRetry } from './invoice-template-api';
import {
  getInvoiceTemplateSettings,
  type InvoiceTemplateRecord,
  listInvoiceTemplates,
  type NamedInvoiceTemplateRecord,
  sendFromFromApi,
} from './invoice-template-list';

type MatchedText =
  'layout_style' | 'payment_terms' | 'currency' | 'default_note' | 'email_subject' | 'email_message' | 'number_prefix';
type MatchedFlag = 'tax_enabled' | `show_${'discount_row' | 'logo' | 'company_address' | 'customer_po' | 'ship_to'}`;

/** What the server recognised in a sample invoice. */
export type TemplateSampleMatch = { [Field in MatchedText]?: string | null } & {
  [Field in MatchedFlag]?: boolean | null;
} & { [Field in 'tax_rate' | 'next_number' | 'discount_row_percent']?: number | null } & {
  /** The kinds of the built-in columns that the sample shows. */
  columns?: string[] | null;
  /** The headings of the sample's other columns. */
  extra_columns?: string[] | null;
};

const pathOf = (id: number) => `/invoice-templates/${id}`;
const reader = (id: number, getToken: TokenGetter) => () => getInvoiceTemplate(id, getToken);
const named = (name: string, getToken: TokenGetter) => ({
  read: () => listInvoiceTemplates(getToken),
  isLike: (row: { name: string | null }) => row.name === name,
  shows: { name },
});

export const createTemplateFromPdf = (name: string, file: File, getToken: TokenGetter, signal: AbortSignal) =>
  apiCreate<NamedInvoiceTemplateRecord>('/invoice-templates', [name, file.name, file.size], getToken, {
    ...named(name, getToken),
    send: () => postFileWithRetry('/invoice-templates', file, getToken, { fields: { name }, signal }),
  });
export const duplicateTemplate = (id: number, name: string, getToken: TokenGetter) =>
  apiCreate(`${pathOf(id)}/duplicate`, { name }, getToken, named(name, getToken));
export const deleteTemplate = (id: number, getToken: TokenGetter) => apiRemove(pathOf(id), getToken);

export const saveNamedTemplate = (id: number, fields: Partial<InvoiceTemplateRecord>, getToken: TokenGetter) =>
  apiChange('PATCH', pathOf(id), fields, getToken, { read: reader(id, getToken) });
export const setDefaultTemplate = (id: number, getToken: TokenGetter) =>
  apiChange('POST', `${pathOf(id)}/default`, {}, getToken, {
    read: reader(id, getToken),
    isDone: ({ is_default }) => is_default,
  });

export const updatePaperDraft = (id: number, html: string, getToken: TokenGetter) =>
  apiChange('PATCH', `${pathOf(id)}/draft`, { paper_draft_html: html }, getToken, { read: reader(id, getToken) });
/** Makes the layout draft the saved layout, or drops it. */
export const endPaperDraft = (id: number, how: 'save' | 'discard', getToken: TokenGetter) =>
  apiChange('POST', `${pathOf(id)}/${how}`, {}, getToken, {
    read: reader(id, getToken),
    isDone: ({ paper_draft_html, has_paper }) => !paper_draft_html && (how === 'discard' || has_paper),
  });

/** No read tells which file the logo is, and attaching it twice does no harm. */
export const setPaperLogo = (id: number, fileId: number, getToken: TokenGetter) =>
  apiPost(`${pathOf(id)}/logo`, { file_id: fileId }, getToken);
export const clearPaperLogo = (id: number, getToken: TokenGetter) =>
  apiRemove(`${pathOf(id)}/logo`, getToken, async () =>
    Boolean((await getInvoiceTemplate(id, getToken)).paper_logo_url),
  );

/** A null id names the default template. */
export async function setSendFrom(id: number | null, via: SendFromSetting['via'], getToken: TokenGetter) {
  const path = `${id === null ? '/invoice-template' : pathOf(id)}/send-from`;
  const read = () => (id === null ? getInvoiceTemplateSettings(getToken) : getInvoiceTemplate(id, getToken));
  // A read that says "gmail" may still be a colleague's mailbox, so it never stands in for a lost answer.
  const isDone = ({ send_via }: { send_via?: string | null }) => via === 'plovrin' && send_via === via;
  return sendFromFromApi(await apiChange('PUT', path, { send_via: via }, getToken, { read, isDone }));
}

export const matchSampleText = (text: string, getToken: TokenGetter) =>
  apiPost<TemplateSampleMatch>('/invoice-template/sample', { text }, getToken);
