import type { InvoiceEditorSeed } from './editor/invoice-form';

/** Which drawer of the receivables is open, and for what. */
export type ArPanelRequest =
  | ({ mode: 'create' } & InvoiceEditorSeed)
  | { mode: 'edit' | 'send' | 'remind' | 'pay' | 'exception'; invoiceId: string };
