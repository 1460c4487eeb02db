/** Which drawer of the receivables is open, and for what. */
export type ArPanelRequest =
  | { mode: 'create'; companyId?: string; workId?: string }
  | { mode: 'edit' | 'send' | 'remind' | 'pay'; invoiceId: string };
