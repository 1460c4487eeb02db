import { defaultInvoiceTemplate, type InvoiceTemplate } from '../state/invoice-template';
import type { TemplateListEntry } from './template-entry';

const provided = (layoutStyle: InvoiceTemplate['layoutStyle'], name: string): TemplateListEntry => ({
  id: `provided-${layoutStyle}`,
  name,
  kind: 'invoice',
  createdBy: 'Plovrin',
  updatedAt: 'January 12, 2026',
  defaults: { ...defaultInvoiceTemplate('', ''), layoutStyle },
  live: false,
  hasDraft: false,
  hasPaper: false,
  paperHtml: null,
  paperDraftHtml: null,
  paperLogoUrl: '',
  settingsReady: true,
});

/** Starting points that can be tried in the editor, but not changed. */
export const PROVIDED_TEMPLATES = [
  provided('classic', 'Classic invoice'),
  provided('modern', 'Modern invoice'),
  provided('bold', 'Bold invoice'),
];
