/** What a list or a detail asks the workspace to do with a record. `id` is the record's id in the workspace. */
export type RecordAction =
  | { type: 'send_po' | 'confirm_po' | 'delete_po' | 'approve_pr' | 'reject_pr' | 'delete_pr'; id: string }
  | { type: 'delete_invoice' | 'send_invoice' | 'remind_invoice' | 'mark_invoice_paid'; id: string }
  | { type: 'delete_bill'; id: string }
  | { type: 'approve_bill'; id: string; anyway?: boolean }
  | { type: 'receive_po'; id: string; mode: 'full' | 'partial' };
