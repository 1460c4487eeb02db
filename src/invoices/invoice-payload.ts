import { roundToCents } from '../lib/formats/cents';
import type { InvoiceLine } from '../state/ledger';

export type InvoiceLinePayload = {
  sku: string;
  description: string;
  qty: number;
  unit_price: number;
  /** Without an amount, the server works it out. */
  amount?: number;
  discount_pct: number;
  tax_pct: number;
};

/** The body that creates an invoice. */
export type InvoicePayload = {
  company_id: number;
  contact_id?: number | null;
  terms: string;
  currency: string;
  customer_po: string;
  due_date: string | null;
  notes: string;
  bill_discount_pct: number;
  lines: InvoiceLinePayload[];
  show_stripe_link: boolean;
  show_quickbooks_link: boolean;
  template_id?: number | null;
  work_id?: number | null;
  linked_file_ids?: number[];
};

/** What can be changed on a saved invoice. */
export type InvoiceChanges = Partial<Omit<InvoicePayload, 'company_id' | 'template_id' | 'work_id'>> & {
  stripe_account_row_id?: number | null;
};

type FormLine = Pick<InvoiceLine, 'sku' | 'description' | 'qty' | 'unitPrice' | 'amount'> &
  Partial<Pick<InvoiceLine, 'discountPct' | 'taxPct'>>;

export const isFilled = ({ description, sku, unitPrice, amount = 0 }: FormLine) =>
  description.trim() !== '' || sku.trim() !== '' || unitPrice !== 0 || amount !== 0;

/** Turns the form's lines into those of a request, leaving out the empty ones. Unreadable numbers stay NaN. */
export const invoiceLinesToApi = (lines: readonly FormLine[], taxExempt: boolean, defaultTaxRate: number) =>
  lines
    .filter(isFilled)
    .map(
      ({ sku, description, qty, unitPrice, amount, discountPct = 0, taxPct = defaultTaxRate }): InvoiceLinePayload => {
        const net = amount ?? qty * unitPrice * (1 - discountPct / 100);
        return {
          sku,
          description,
          qty,
          unit_price: unitPrice,
          amount: roundToCents(net),
          discount_pct: discountPct,
          tax_pct: taxExempt ? 0 : taxPct,
        };
      },
    );

type InvoiceFields = {
  companyId: number;
  contactId?: number | null;
  terms: string;
  currency: string;
  customerPo: string;
  dueDate: string | null;
  notes: string;
  billDiscountPct: number;
  lines: InvoiceLinePayload[];
  showStripeLink: boolean;
  showQuickBooksLink: boolean;
  templateId?: number | null;
  workId?: number | null;
  linkedFileIds?: number[];
};

/** Fields that were not given stay undefined, which leaves them out of the JSON body. */
export const invoicePayloadToApi = (fields: InvoiceFields): InvoicePayload => ({
  company_id: fields.companyId,
  contact_id: fields.contactId,
  terms: fields.terms,
  currency: fields.currency,
  customer_po: fields.customerPo,
  due_date: fields.dueDate,
  notes: fields.notes,
  bill_discount_pct: fields.billDiscountPct,
  lines: fields.lines,
  show_stripe_link: fields.showStripeLink,
  show_quickbooks_link: fields.showQuickBooksLink,
  template_id: fields.templateId,
  work_id: fields.workId,
  linked_file_ids: fields.linkedFileIds,
});
