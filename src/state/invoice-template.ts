/*
 * Builds, copies and completes an organization's invoice defaults, and turns their payment terms
 * into text. A new template comes from `defaultInvoiceTemplate`, while one that may lack newer
 * fields goes through `cloneInvoiceTemplate`. Both settle the column list first and then derive
 * the four older show flags from it with `syncLegacyColumnFlags`. The flags are read in the other
 * direction, by `columnsFromFlags`, only when a template has no columns. Nothing keeps the two in
 * step between those calls, so code that edits the columns must derive the flags again.
 */
import { numberText } from '../lib/formats/typed-number';
import { PAYMENT_TERMS_OPTIONS } from './terms-options';

/**
 * Columns are matched to the older flags by `kind`, not by `id` or `label`, so a renamed column
 * still counts.
 */
export type LineItemColumn = {
  id: string;
  kind: 'sku' | 'description' | 'qty' | 'price' | 'discount' | 'tax' | 'amount' | 'custom';
  label: string;
  visible: boolean;
  /** A locked custom column can't be deleted. */
  locked?: boolean;
};

export type CustomReminder = {
  id: string;
  timing: 'before_due' | 'on_due' | 'after_due';
  days: number;
  message: string;
};

export type ReminderStop = 'payment_confirmed' | 'disputed' | 'promise_to_pay';

/** The mailbox from which invoices are sent. */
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
  /**
   * With 'custom', the next two fields give the terms. Any other value is looked up by id in
   * `PAYMENT_TERMS_OPTIONS`, and since this is a plain string, an unknown id compiles and is
   * labelled "Net 30".
   */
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
  /** This field and the next three predate `lineItemColumns`, and are now derived from it. */
  showSku: boolean;
  showDescription: boolean;
  showDiscount: 'always' | 'when_used' | 'never';
  showTax: 'always' | 'when_used' | 'never';
  /**
   * An empty list counts as no list: cloning then rebuilds the seven built-in columns from the
   * flags.
   */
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
  stopRemindersOn: ReminderStop[];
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

/**
 * The order here is the order in which `knownReminderStops` returns its values. A new stop must be
 * added here as well as to the type, or it is dropped as unknown.
 */
const REMINDER_STOPS: ReminderStop[] = ['payment_confirmed', 'disputed', 'promise_to_pay'];

/**
 * A function rather than a constant, so that each template gets its own column objects and an edit
 * to one can't show up in another.
 */
const defaultColumns = (): LineItemColumn[] => [
  { id: 'col-sku', kind: 'sku', label: 'Item ID', visible: true },
  { id: 'col-description', kind: 'description', label: 'Description', visible: true },
  { id: 'col-qty', kind: 'qty', label: 'Qty', visible: true },
  { id: 'col-price', kind: 'price', label: 'Price', visible: true },
  { id: 'col-discount', kind: 'discount', label: 'Discount', visible: false },
  { id: 'col-tax', kind: 'tax', label: 'Tax', visible: false },
  { id: 'col-amount', kind: 'amount', label: 'Amount', visible: true },
];

type ColumnFlags = Pick<InvoiceTemplate, 'showSku' | 'showDescription' | 'showDiscount' | 'showTax'>;

/**
 * Derives the older flags from the columns. A kind that is missing from the list counts as hidden,
 * and one visible column of a kind is enough to switch its flag on. The result never contains
 * 'when_used', because a column has no such state.
 */
export function syncLegacyColumnFlags(columns: LineItemColumn[]): ColumnFlags {
  const shows = (kind: LineItemColumn['kind']) => columns.some((column) => column.kind === kind && column.visible);
  return {
    showSku: shows('sku'),
    showDescription: shows('description'),
    showDiscount: shows('discount') ? 'always' : 'never',
    showTax: shows('tax') ? 'always' : 'never',
  };
}

/** The built-in defaults. The company's address and phone stay empty: they come from the organization. */
export function defaultInvoiceTemplate(senderName: string, replyToEmail: string): InvoiceTemplate {
  // Made before the object, because both the flags and the list in the result have to come from
  // the same columns.
  const lineItemColumns = defaultColumns();
  return {
    layoutStyle: 'classic',
    numberPrefix: 'INV-',
    nextNumber: 1001,
    defaultInvoiceDate: 'date_created',
    paymentTerms: 'net_30',
    customDueDays: 20,
    customDueUnit: 'days',
    currency: 'USD',
    taxEnabled: false,
    taxRate: 8.25,
    showDiscountRow: false,
    discountRowLabel: 'Discount',
    discountRowPercent: 0,
    paymentMethods: ['bank_transfer', 'ach'],
    paymentInstructions: 'Please pay via ACH or bank transfer to the account on file.',
    includePaymentLink: true,
    paymentLinkProvider: 'stripe',
    paymentInstructionLabel: 'Payment instructions',
    paymentReference: 'invoice_number',
    showLogo: true,
    showCompanyAddress: true,
    showCustomerPo: true,
    logoUrl: '',
    logoPosition: 'right',
    companyAddressLine1: '',
    companyAddressLine2: '',
    companyCity: '',
    companyState: '',
    companyPostalCode: '',
    companyCountry: 'US',
    companyEmail: replyToEmail,
    companyPhone: '',
    companyWebsite: '',
    ...syncLegacyColumnFlags(lineItemColumns),
    lineItemColumns,
    defaultNote: 'Thank you for your business.',
    footerText: '',
    footerStyle: 'company',
    attachPdf: true,
    attachSupportingDocs: true,
    defaultAttachments: [],
    senderName,
    replyToEmail,
    emailSubject: 'Invoice {{invoice_number}} from {{company_name}}',
    emailMessage: [
      'Hi {{customer_name}},',
      '',
      'Please find invoice {{invoice_number}} for {{invoice_total}} attached. Payment is due on {{due_date}}.',
      '',
      'Thank you,',
      '{{company_name}}',
    ].join('\n'),
    sendAsPdf: true,
    emailIncludePaymentLink: true,
    sendMeACopy: false,
    automaticReminders: false,
    reminderSchedule: 'standard',
    stopRemindersOn: [...REMINDER_STOPS],
    sendRemindersFrom: 'invoice_sender',
    customReminders: [
      { id: 'cr-1', timing: 'before_due', days: 3, message: 'Friendly reminder that your invoice is due soon.' },
      { id: 'cr-2', timing: 'on_due', days: 0, message: 'Your invoice is due today.' },
    ],
    newInvoiceStatus: 'draft',
    requireApproval: false,
    requireCustomerPo: false,
    autoIncludeSupportingDocs: false,
    afterCreate: 'open_invoice',
    defaultApproverId: '',
    approvalThreshold: null,
  };
}

/**
 * These fields are optional in an older template. `cloneInvoiceTemplate` has to supply a value for
 * each of them, since its return type requires them all; a field added here needs a fallback
 * there.
 */
type AddedLater =
  | 'layoutStyle'
  | 'logoUrl'
  | 'companyAddressLine1'
  | 'companyAddressLine2'
  | 'companyCity'
  | 'companyState'
  | 'companyPostalCode'
  | 'companyCountry'
  | 'companyEmail'
  | 'companyPhone'
  | 'companyWebsite'
  | 'showDiscountRow'
  | 'discountRowLabel'
  | 'discountRowPercent'
  | 'lineItemColumns'
  | 'paymentMethods'
  | 'stopRemindersOn'
  | 'customReminders'
  | 'defaultAttachments'
  | keyof ColumnFlags;

/** A template that may have been made before some of its fields existed. */
export type OlderInvoiceTemplate = Omit<InvoiceTemplate, AddedLater> & Partial<Pick<InvoiceTemplate, AddedLater>>;

/**
 * Copies one level deep, which is enough because the items passed here hold only plain values. A
 * missing list becomes an empty one.
 */
const copyEach = <Item extends object>(items: Item[] = []): Item[] => items.map((item) => ({ ...item }));

/**
 * Rebuilds the columns for a template that has none. Missing flags follow the built-in defaults:
 * SKU and description are shown unless the flag is false, while discount and tax stay hidden
 * unless they were in use. With only `showDiscount: 'when_used'`, for example, tax is the one
 * hidden column.
 */
function columnsFromFlags({ showSku, showDescription, showDiscount, showTax }: Partial<ColumnFlags>) {
  const used = (when?: ColumnFlags['showTax']) => when === 'always' || when === 'when_used';
  const visible: Partial<Record<LineItemColumn['kind'], boolean>> = {
    sku: showSku !== false,
    description: showDescription !== false,
    discount: used(showDiscount),
    tax: used(showTax),
  };
  // Quantity, price and amount never had a flag, so they are absent from the map and fall back to
  // visible.
  return defaultColumns().map((column) => ({ ...column, visible: visible[column.kind] ?? true }));
}

/** Returns a deep copy for editing, and fills in the fields that an older template lacks. */
export function cloneInvoiceTemplate(template: OlderInvoiceTemplate): InvoiceTemplate {
  // Existing columns win over the flags, even where the two disagree: `showSku: false` beside a
  // visible SKU column comes out as true.
  const lineItemColumns = template.lineItemColumns?.length
    ? copyEach(template.lineItemColumns)
    : columnsFromFlags(template);
  // The spread comes first so that the lines after it can override it. `??` replaces only missing
  // values, so an empty label, a 0 or a false is kept, whereas the two attach flags are set to
  // true whatever the input says. The lists and `sendFrom` are copied again because the spread
  // alone would share them with the source. Missing payment methods, reminder stops and reminders
  // become empty lists, not the built-in ones.
  return {
    ...template,
    layoutStyle: template.layoutStyle ?? 'classic',
    logoUrl: template.logoUrl ?? '',
    companyAddressLine1: template.companyAddressLine1 ?? '',
    companyAddressLine2: template.companyAddressLine2 ?? '',
    companyCity: template.companyCity ?? '',
    companyState: template.companyState ?? '',
    companyPostalCode: template.companyPostalCode ?? '',
    companyCountry: template.companyCountry ?? 'US',
    companyEmail: template.companyEmail ?? template.replyToEmail,
    companyPhone: template.companyPhone ?? '',
    companyWebsite: template.companyWebsite ?? '',
    showDiscountRow: template.showDiscountRow ?? false,
    discountRowLabel: template.discountRowLabel ?? 'Discount',
    discountRowPercent: template.discountRowPercent ?? 0,
    ...syncLegacyColumnFlags(lineItemColumns),
    lineItemColumns,
    attachPdf: true,
    attachSupportingDocs: true,
    paymentMethods: [...(template.paymentMethods ?? [])],
    stopRemindersOn: [...(template.stopRemindersOn ?? [])],
    customReminders: copyEach(template.customReminders),
    defaultAttachments: copyEach(template.defaultAttachments),
    sendFrom: template.sendFrom && { ...template.sendFrom },
  };
}

/** Formats payment terms, such as "Net 30" or "20 days after invoice date". */
export function paymentTermsLabel(
  terms: Pick<InvoiceTemplate, 'paymentTerms' | 'customDueDays' | 'customDueUnit'>,
): string {
  // Handled before the lookup, because this label is made from the template's own number and unit:
  // 3 and 'weeks' give "3 weeks after invoice date".
  if (terms.paymentTerms === 'custom')
    return `${numberText(terms.customDueDays)} ${terms.customDueUnit} after invoice date`;
  return PAYMENT_TERMS_OPTIONS.find(({ id }) => id === terms.paymentTerms)?.label ?? 'Net 30';
}

/** The events that stop reminders, with unknown values dropped. A confirmed payment is always included. */
export const knownReminderStops = (stops?: readonly string[] | null): ReminderStop[] =>
  REMINDER_STOPS.filter((stop) => stop === 'payment_confirmed' || stops?.includes(stop));
