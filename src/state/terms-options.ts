/**
 * Lists the payment terms as ids with labels; `as const` keeps each id a literal type.
 */
export const PAYMENT_TERMS_OPTIONS = [
  { id: 'due_on_receipt', label: 'Due on receipt' },
  { id: 'net_7', label: 'Net 7' },
  { id: 'net_15', label: 'Net 15' },
  { id: 'net_30', label: 'Net 30' },
  { id: 'net_45', label: 'Net 45' },
  { id: 'net_60', label: 'Net 60' },
  { id: 'custom', label: 'Custom' },
] as const;
