import { clockFormat } from '../lib/formats/dates';
import type { InvoiceTemplate } from '../state/invoice-template';

/** A named invoice template. */
export type TemplateListEntry = {
  id: string;
  /** Absent for an entry of the sample, and for a provided template. */
  templateId?: number;
  name: string;
  kind: 'invoice';
  /** Only the sample shows who made a template and when it last changed: the API tells neither. */
  createdBy?: string;
  updatedAt?: string;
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

const longDate = clockFormat('en-US', { dateStyle: 'long' });
/** The `updatedAt` of an entry that changes now, such as "January 12, 2026". */
export const updatedToday = () => longDate(new Date());
