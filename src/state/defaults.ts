/*
 * Supplies the values a workspace starts with: its capabilities, its notification channels and its
 * invoice defaults. The two constants are single shared objects, so code that changes them for one
 * workspace must copy them first, including each preference in the list. `startingInvoiceTemplate`
 * instead builds a new template on each call, and sets `automaticReminders` after the spread
 * because the later key wins.
 */
import type { NotificationPref, WorkspaceCapabilities } from './data';
import { defaultInvoiceTemplate, type InvoiceTemplate } from './invoice-template';

// The initial values of every workspace, sample or real.

export const DEFAULT_CAPABILITIES: WorkspaceCapabilities = {
  quotes: true,
  sales_orders: true,
  purchase_requests: false,
  purchase_orders: false,
  receiving: true,
  customer_invoices: true,
  supplier_bills: true,
  payments: true,
  approvals: true,
};

/**
 * No entry sets `slack` or `channels`, so each event offers the default pair, in-app and e-mail.
 */
export const DEFAULT_NOTIFICATION_PREFS: NotificationPref[] = [
  { key: 'assigned', label: 'Assigned work', inApp: true, email: true },
  { key: 'customer_reply', label: 'Customer reply', inApp: true, email: true },
  { key: 'supplier_reply', label: 'Supplier reply', inApp: true, email: true },
  { key: 'approval_requested', label: 'Approval requested', inApp: true, email: true },
  { key: 'approval_completed', label: 'Approval decided', inApp: true, email: true },
  { key: 'invoice_overdue', label: 'Invoice overdue', inApp: true, email: true },
  { key: 'payment_received', label: 'Invoice payment updates', inApp: true, email: true },
  { key: 'mentioned', label: 'Mentioned', inApp: true, email: true },
  { key: 'document_opened', label: 'Document opened', inApp: true, email: true },
  { key: 'document_signed', label: 'Document signed or declined', inApp: true, email: true },
  { key: 'invitation_accepted', label: 'Invitation accepted', inApp: true, email: true },
];

/**
 * The invoice defaults used until the organization's own have loaded. Unlike a new template, they have reminders on.
 */
export const startingInvoiceTemplate = (organizationName: string, email: string): InvoiceTemplate => ({
  ...defaultInvoiceTemplate(organizationName, email),
  automaticReminders: true,
});
