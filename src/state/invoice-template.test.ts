/*
 * Checks that cloning a template gives an independent and complete copy, and that payment terms
 * and reminder stops are read correctly. The cases start from one shared default template and
 * spread it into new objects, so none of them may change it in place.
 */
import { expect, it } from 'vitest';
import {
  cloneInvoiceTemplate,
  defaultInvoiceTemplate,
  knownReminderStops,
  type OlderInvoiceTemplate,
  paymentTermsLabel,
} from './invoice-template';

const template = defaultInvoiceTemplate('Fernhollow Studio', 'billing@fernhollow.example');

it('copies a template so that nothing is shared', () => {
  // No value is a default, which would hide that the copy has lost it.
  const original = {
    ...template,
    layoutStyle: 'bold' as const,
    logoUrl: 'logo.png',
    companyAddressLine1: '1 Main St',
    companyAddressLine2: 'Floor 2',
    companyCity: 'Oslo',
    companyState: 'OS',
    companyPostalCode: '0150',
    companyCountry: 'NO',
    companyEmail: 'post@fernhollow.example',
    companyPhone: '555',
    companyWebsite: 'fernhollow.example',
    showDiscountRow: true,
    discountRowLabel: 'Rebate',
    discountRowPercent: 5,
    defaultAttachments: [{ id: '7', name: 'terms.pdf', size: 900 }],
    sendFrom: { via: 'gmail' as const, gmailSenderName: 'Ana', gmailSenderEmail: 'ana@x.co', gmailSenderReady: true },
  };
  // A separate snapshot is needed: if the copy shared an object with `original`, both would change
  // together and comparing them would show nothing.
  const before = structuredClone(original);
  const copy = cloneInvoiceTemplate(original);
  expect(copy).toEqual(original);

  // Overwrites the first item of each list, and `sendFrom` itself, to reach the nested objects
  // that a plain spread would share.
  for (const list of [copy.lineItemColumns, copy.customReminders, copy.defaultAttachments, [copy.sendFrom]])
    Object.assign(list[0] ?? {}, { id: 'changed' });
  copy.paymentMethods.push('card');
  copy.stopRemindersOn.pop();
  expect(original).toEqual(before);
});

// The flags stand in the order SKU, description, discount, tax. 'when_used' comes back as
// 'always', because a column is only visible or hidden.
it.each([
  { older: {}, hidden: ['discount', 'tax'], flags: [true, true, 'never', 'never'] },
  { older: { showDiscount: 'when_used' }, hidden: ['tax'], flags: [true, true, 'always', 'never'] },
  {
    older: { showSku: false, showTax: 'always' },
    hidden: ['sku', 'discount'],
    flags: [false, true, 'never', 'always'],
  },
  {
    older: { showDescription: false },
    hidden: ['description', 'discount', 'tax'],
    flags: [true, false, 'never', 'never'],
  },
] as const)('makes the columns of a template from before there were any: $older', ({ older, hidden, flags }) => {
  // Takes out the columns and all four flags, so that only the flags in `older` can decide what is
  // visible.
  const { lineItemColumns, showSku, showDescription, showDiscount, showTax, ...rest } = template;
  const copy = cloneInvoiceTemplate({ ...rest, ...older });
  expect(copy.lineItemColumns.filter(({ visible }) => !visible).map(({ kind }) => kind)).toEqual(hidden);
  expect([copy.showSku, copy.showDescription, copy.showDiscount, copy.showTax]).toEqual(flags);
});

it('trusts the columns, not the old flags, once there are some', () => {
  const copy = cloneInvoiceTemplate({ ...template, showSku: false, showDiscount: 'always' });
  expect(copy.lineItemColumns).toEqual(template.lineItemColumns);
  expect(copy).toMatchObject({ showSku: true, showDiscount: 'never' });
});

it('fills what an older template lacks and keeps what is empty on purpose', () => {
  // The empty label must survive because only missing values are filled, while `attachPdf` is
  // switched on even when it was false.
  const { companyEmail, companyCountry, defaultAttachments, ...rest } = template;
  const older: OlderInvoiceTemplate = { ...rest, discountRowLabel: '', attachPdf: false };
  expect(cloneInvoiceTemplate(older)).toMatchObject({
    companyEmail: 'billing@fernhollow.example',
    companyCountry: 'US',
    defaultAttachments: [],
    discountRowLabel: '',
    attachPdf: true,
  });
});

// 'net_90' matches no option and therefore shows the fallback.
it.each([
  ['net_15', 'Net 15'],
  ['due_on_receipt', 'Due on receipt'],
  ['custom', '3 weeks after invoice date'],
  ['net_90', 'Net 30'],
])('names the terms %s', (paymentTerms, label) => {
  expect(paymentTermsLabel({ paymentTerms, customDueDays: 3, customDueUnit: 'weeks' })).toBe(label);
});

// The result follows the built-in order, not the order of the input.
it.each([
  [undefined, ['payment_confirmed']],
  [
    ['promise_to_pay', 'full_moon', 'disputed'],
    ['payment_confirmed', 'disputed', 'promise_to_pay'],
  ],
])('reads reminder stops %j', (stops, known) => {
  expect(knownReminderStops(stops)).toEqual(known);
});
