import type { PlatformData } from '../../state/data';
import { cloneInvoiceTemplate, type InvoiceTemplate } from '../../state/invoice-template';
import { fullName } from '../../state/sharing';
import type { NamedInvoiceTemplateRecord } from '../../templates/invoice-template-list';

/** A named invoice template. */
export type TemplateListEntry = {
  id: string;
  /** Absent for an entry of the sample. */
  templateId?: number;
  name: string;
  kind: 'invoice';
  createdBy: string;
  updatedAt: string;
  defaults: InvoiceTemplate;
  /** Whether this is the default template for new invoices. */
  live: boolean;
  hasDraft: boolean;
  hasPaper: boolean;
  paperHtml: string | null;
  paperDraftHtml: string | null;
  paperLogoUrl: string;
  /** Whether the template's own settings have been read. */
  settingsReady: boolean;
};

const longDate = new Intl.DateTimeFormat('en-US', { dateStyle: 'long' });

/** Builds the template list from the server's rows, keeping the settings already loaded for each template. */
export function mergeTemplates(
  rows: Pick<NamedInvoiceTemplateRecord, 'id' | 'name' | 'is_default' | 'has_draft' | 'has_paper'>[],
  before: TemplateListEntry[],
  data: PlatformData,
): TemplateListEntry[] {
  return rows.map((row) => {
    const known = before.find(({ templateId }) => templateId === row.id);
    return {
      id: String(row.id),
      templateId: row.id,
      name: row.name,
      kind: 'invoice',
      createdBy: known?.createdBy || fullName(data.user),
      updatedAt: longDate.format(new Date()),
      // Until its own settings are loaded, a template follows the invoice defaults, which may arrive later.
      defaults: cloneInvoiceTemplate(known?.settingsReady ? known.defaults : data.invoiceTemplate),
      live: row.is_default,
      hasDraft: row.has_draft,
      hasPaper: row.has_paper,
      paperHtml: known?.paperHtml ?? null,
      paperDraftHtml: known?.paperDraftHtml ?? null,
      paperLogoUrl: known?.paperLogoUrl ?? '',
      settingsReady: known?.settingsReady ?? false,
    };
  });
}
