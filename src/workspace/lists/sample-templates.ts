import type { PlatformData } from '../../state/data';
import { cloneInvoiceTemplate, type InvoiceTemplate } from '../../state/invoice-template';
import { fullName } from '../../state/sharing';
import type { TemplateListEntry } from '../../templates/template-entry';

export function sampleTemplates(data: PlatformData): TemplateListEntry[] {
  const entry = (id: string, name: string, updatedAt: string, changes: Partial<InvoiceTemplate> = {}) => ({
    id,
    name,
    kind: 'invoice' as const,
    createdBy: fullName(data.user),
    updatedAt,
    defaults: { ...cloneInvoiceTemplate(data.invoiceTemplate), ...changes },
    live: false,
    hasDraft: false,
    hasPaper: false,
    paperHtml: null,
    paperDraftHtml: null,
    paperLogoUrl: '',
    settingsReady: true,
  });
  return [
    { ...entry('tpl-standard', 'Standard invoice', 'September 19, 2026'), live: true },
    {
      ...entry('tpl-deposit', 'Deposit invoice', 'April 9, 2026', { paymentTerms: 'net_15', layoutStyle: 'minimal' }),
      createdBy: data.teamMembers[1]?.name ?? '',
    },
    entry('tpl-services', 'Recurring services', 'March 5, 2026', { layoutStyle: 'modern', paymentTerms: 'net_45' }),
  ];
}
