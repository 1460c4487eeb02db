import type { PlatformData } from '../../state/data';
import { cloneInvoiceTemplate } from '../../state/invoice-template';
import { type NamedInvoiceTemplateRecord, templateNameOf } from '../../templates/invoice-template-list';
import type { TemplateListEntry } from '../../templates/template-entry';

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
      name: templateNameOf(row),
      kind: 'invoice',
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
