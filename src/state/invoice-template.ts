export type LineItemColumn = {
  id: string;
  kind: 'sku' | 'description' | 'qty' | 'price' | 'discount' | 'tax' | 'amount';
  label: string;
  visible: boolean;
};

export type CustomReminder = {
  id: string;
  timing: 'before_due' | 'on_due' | 'after_due';
  days: number;
  message: string;
};

/** From which mailbox invoices go out. */
export type SendFromSetting = {
  via: 'plovrin' | 'gmail';
  gmailSenderName: string;
  gmailSenderEmail: string;
  gmailSenderReady: boolean;
};

/** The organization's invoice defaults: look, numbering, terms, e-mail, reminders. */
export type InvoiceTemplate = {
  layoutStyle: 'classic' | 'modern' | 'minimal' | 'bold';
  numberPrefix: string;
  nextNumber: number;
  defaultInvoiceDate: 'date_created' | 'date_sent';
  paymentTerms: string;
  customDueDays: number;
  customDueUnit: 'days' | 'weeks';
  currency: string;
  taxEnabled: boolean;
  taxRate: number;
  showDiscountRow: boolean;
  discountRowLabel: string;
  discountRowPercent: number;
  paymentMethods: string[];
  paymentInstructions: string;
  includePaymentLink: boolean;
  paymentLinkProvider: 'stripe' | 'quickbooks';
  paymentInstructionLabel: string;
  paymentReference: string;
  showLogo: boolean;
  showCompanyAddress: boolean;
  showCustomerPo: boolean;
  logoUrl: string;
  logoPosition: 'right' | 'left';
  companyAddressLine1: string;
  companyAddressLine2: string;
  companyCity: string;
  companyState: string;
  companyPostalCode: string;
  companyCountry: string;
  companyEmail: string;
  companyPhone: string;
  companyWebsite: string;
  showSku: boolean;
  showDescription: boolean;
  showDiscount: 'always' | 'when_used' | 'never';
  showTax: 'always' | 'when_used' | 'never';
  lineItemColumns: LineItemColumn[];
  defaultNote: string;
  footerText: string;
  footerStyle: 'company' | 'simple';
  attachPdf: boolean;
  attachSupportingDocs: boolean;
  defaultAttachments: { id: string; name: string; size: number }[];
  senderName: string;
  replyToEmail: string;
  emailSubject: string;
  emailMessage: string;
  sendAsPdf: boolean;
  emailIncludePaymentLink: boolean;
  sendMeACopy: boolean;
  automaticReminders: boolean;
  reminderSchedule: 'gentle' | 'standard' | 'persistent' | 'custom';
  stopRemindersOn: string[];
  sendRemindersFrom: 'invoice_sender' | 'plovrin';
  customReminders: CustomReminder[];
  newInvoiceStatus: 'draft' | 'ready_for_review';
  requireApproval: boolean;
  requireCustomerPo: boolean;
  autoIncludeSupportingDocs: boolean;
  afterCreate: string;
  /** A member's id, or empty. */
  defaultApproverId: string;
  approvalThreshold: number | null;
  sendFrom?: SendFromSetting;
};
