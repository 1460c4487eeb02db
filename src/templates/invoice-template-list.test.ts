import { expect, it } from 'vitest';
import { defaultInvoiceTemplate, type InvoiceTemplate } from '../state/invoice-template';
import { invoiceTemplateToApi } from './invoice-template-api';
import { type InvoiceTemplateRecord, invoiceTemplateFromApi } from './invoice-template-list';

const current = { ...defaultInvoiceTemplate('Lumo', 'hello@lumo.co'), logoUrl: 'old.png', emailSubject: 'Old' };
const read = (record: Partial<InvoiceTemplateRecord>) =>
  invoiceTemplateFromApi(record as InvoiceTemplateRecord, current);

it('takes over what the server says and keeps the sender when it names none', () => {
  const template = read({
    sender_name: '',
    logo_url: '',
    reply_to_email: ' ',
    email_subject: '',
    send_me_a_copy: true,
    approval_threshold: null,
    default_approver_id: 12,
  });
  expect(template).toMatchObject({ senderName: 'Lumo', logoUrl: 'old.png', replyToEmail: 'hello@lumo.co' });
  expect(template).toMatchObject({
    emailSubject: '',
    sendMeACopy: true,
    approvalThreshold: null,
    defaultApproverId: '12',
  });
});

it('stays usable when the server leaves fields out', () => {
  expect(read({})).toEqual({ ...current, defaultApproverId: '' });
});

it('reads back what it has sent, also where that is not the usual', () => {
  const unusual: InvoiceTemplate = {
    ...current,
    defaultApproverId: '7',
    paymentLinkProvider: 'quickbooks',
    sendRemindersFrom: 'plovrin',
  };
  expect(read(invoiceTemplateToApi(unusual))).toEqual(unusual);
});

it('reads null as an empty text or list, or as nothing said', () => {
  const nothing = Object.fromEntries(Object.keys(invoiceTemplateToApi(current)).map((field) => [field, null]));
  const empty = { footerText: '', defaultNote: '', defaultAttachments: [], customReminders: [], paymentMethods: [] };
  expect(read(nothing)).toMatchObject({ ...empty, taxRate: 8.25, lineItemColumns: current.lineItemColumns });
});

it('reads older words of the server', () => {
  const template = read({
    line_item_columns: [
      { id: 'a', kind: 'sku', label: 'SKU', visible: false, locked: true },
      { id: 'b', kind: 'tax', label: 'VAT', visible: true },
    ],
    stop_reminders_on: ['disputed', 'a newer stop' as never],
    send_reminders_from: 'somebody' as never,
    payment_link_provider: 'other' as never,
  });
  expect(template).toMatchObject({
    lineItemColumns: [
      { id: 'a', kind: 'sku', label: 'Item ID', visible: false },
      { id: 'b', kind: 'tax', label: 'VAT', visible: true },
    ],
    showSku: false,
    showTax: 'always',
    stopRemindersOn: ['payment_confirmed', 'disputed'],
    sendRemindersFrom: 'invoice_sender',
    paymentLinkProvider: 'stripe',
  });
  expect(template.lineItemColumns[0]).not.toHaveProperty('locked');
});

it('sends from the mailbox that the server names', () => {
  expect(read({ send_via: 'gmail' }).sendFrom).toEqual({
    via: 'gmail',
    gmailSenderName: '',
    gmailSenderEmail: '',
    gmailSenderReady: false,
  });
  expect(read({ gmail_sender_name: 'Ana' }).sendFrom).toBe(current.sendFrom);
});
