import type { InvoiceTemplateRecord, NamedInvoiceTemplateRecord } from '../../src/templates/invoice-template-list.ts';
import type { Business } from './business.ts';
import { kept } from './kept.ts';
import type { Person } from './people.ts';

export type NamedTemplate = Pick<
  NamedInvoiceTemplateRecord,
  'id' | 'name' | 'is_default' | 'paper_html' | 'paper_draft_html' | 'paper_logo_url'
> & {
  /** The default template stores no settings here: it uses the business's `template`. */
  settings?: InvoiceTemplateRecord;
};

/** The settings of a named template. Without one, or after it was deleted, those of the default template. */
export const settingsOf = ({ template, templates }: Business, id?: number | null) =>
  templates.find((named) => named.id === id)?.settings ?? template;

/** The person from whose Gmail a template's e-mails go out. Without one they go out from the site's own address. */
export const mailboxOf = kept((_: InvoiceTemplateRecord): { owner?: Person } => ({}));
