import type { InvoiceLine } from '../state/ledger';

/** A line that an intake flow proposes for a new invoice. */
export type SeedLine = Partial<
  Pick<InvoiceLine, 'sku' | 'description' | 'qty' | 'unitPrice' | 'discountPct' | 'taxPct'>
>;

/** What a new invoice starts from. */
export type InvoiceSeed = {
  companyId?: string;
  workId?: string;
  /** The billing opportunity of the simulated ledger that becomes the draft. */
  opportunityId?: string;
  notes?: string;
  terms?: string;
  poNumber?: string;
  seedLines?: SeedLine[];
};

/** Which drawer of the receivables is open, and for what. */
export type ArPanelRequest =
  ({ mode: 'create' } & InvoiceSeed) | { mode: 'edit' | 'send' | 'remind' | 'pay' | 'exception'; invoiceId: string };
