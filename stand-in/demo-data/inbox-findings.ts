/*
 * Supplies prepared reading results for the demo mails, in place of what a reader would extract
 * from them. The results are keyed by message id, so a key must equal the `message_id` of a mail
 * in mailbox.ts or in the later mails defined here. Some mails, such as 'harbor-receipt', have no
 * entry, and a lookup for them yields undefined. Company and invoice ids are taken from the
 * business that is passed in, while names, numbers and amounts are written out to agree with the
 * mails.
 */
import type { InboxSuggestion } from '../../src/intake/suggestions/inbox-api.ts';
import type { Business } from '../data/business.ts';
import { totalsOf } from '../data/invoice-totals.ts';
import { isPayable } from '../data/invoicing.ts';
import { moment } from './days.ts';
import type { Mail } from './mailbox.ts';

/**
 * A finding must have a kind, a summary and a proposal. The list of changes and the one-click mark
 * are optional, and most findings leave them out.
 */
export type Finding = Pick<InboxSuggestion, 'kind' | 'summary' | 'proposed'> &
  Partial<Pick<InboxSuggestion, 'changes' | 'one_click'>>;

/** The mails that arrive after the first check, from senders who may have been muted by then. */
export const laterMails = (): Mail[] => [
  {
    message_id: 'courier-rush-bill',
    about: 'other',
    received_at: moment(0),
    files: [],
    sender: 'Edda Rusk <edda@halverdcouriers.example>',
    subject: 'Your rush delivery',
    text: 'The rush delivery of this morning comes to $58.00, under the number HC-124.',
  },
  {
    message_id: 'courier-dispatcher',
    about: 'other',
    received_at: moment(0),
    files: [],
    sender: 'Tove Marlin <tove@halverdcouriers.example>',
    subject: 'Your new dispatcher',
    text: 'Hello,\n\nFrom next week on I plan your deliveries.\n\nTove Marlin',
  },
];

/** What a reader would find in the mails of the demo mailbox, by message id. */
export function findingsIn({ companies, invoices }: Business): Record<string, Finding[]> {
  // Matches the exact name and gives undefined when the business has no such company, in which
  // case the finding carries no id.
  const idOf = (name: string) => companies.find((company) => company.name === name)?.id;
  // Described by its details and not by an id, because it is proposed as a new company. The
  // address agrees with the contract in mailbox.ts.
  const quillon = {
    name: 'Quillon Coffee Roasters',
    type: 'customer',
    website: 'https://quilloncoffee.example',
    billing_line1: '48 Wharf Lane',
    billing_city: 'Portland',
    billing_state: 'ME',
    billing_postal_code: '04101',
  };
  // The same object is used in four findings across three mails, so changing it through one of
  // them would change the others.
  const courier = { name: 'Halverd Couriers', type: 'supplier', billing_line1: '3 Ferry Road', billing_city: 'Bath' };
  // Takes the first two payable invoices without payments, in the order of the business's list.
  // Filtering comes before slicing, so paid invoices do not use up a place. As nothing has been
  // paid, the total is also the open balance. The deposit's amount plays no part in the choice.
  const candidates = invoices
    .filter((invoice) => isPayable(invoice) && invoice.payments.length === 0)
    .slice(0, 2)
    .map((invoice) => ({
      id: invoice.id,
      number: invoice.number,
      balance: totalsOf(invoice).total,
      reasons: ['Still open', 'Nothing paid so far'],
      company_name: companies.find(({ id }) => id === invoice.company_id)?.name ?? '',
    }));
  // Amounts come both as numbers and as text: 685 for the menu cards, '126.50' for the courier.
  // The latter is the sum of the sheet's rows, 38.00 + 46.50 + 42.00. With no candidates,
  // `chosen_id` is undefined.
  return {
    'print-works-bill': [
      {
        kind: 'bill',
        summary: 'Bill from Sorrelby Print Works for menu cards',
        one_click: true,
        proposed: {
          number: 'SPW-2291',
          amount: 685,
          supplier_name: 'Sorrelby Print Works',
          supplier_id: idOf('Sorrelby Print Works'),
        },
      },
    ],
    'quillon-contract': [
      {
        kind: 'new_contact',
        summary: 'New client Quillon Coffee Roasters sent a contract',
        one_click: true,
        proposed: {
          document: 'contract',
          company: quillon,
          contact: { name: 'Maren Oakhollow', job_title: 'Owner', email: 'maren@quilloncoffee.example' },
        },
      },
    ],
    'courier-bill': [
      {
        kind: 'new_contact',
        summary: 'New vendor Halverd Couriers',
        proposed: { company: courier, contact: { name: 'Edda Rusk', email: 'edda@halverdcouriers.example' } },
      },
      {
        kind: 'bill',
        summary: 'Bill from Halverd Couriers for three deliveries',
        proposed: { number: 'HC-118', amount: '126.50', company: courier },
      },
    ],
    'courier-rush-bill': [
      {
        kind: 'bill',
        summary: 'Bill from Halverd Couriers for a rush delivery',
        proposed: { number: 'HC-124', amount: 58, company: courier },
      },
    ],
    'courier-dispatcher': [
      {
        kind: 'new_contact',
        summary: 'New contact Tove Marlin at Halverd Couriers',
        proposed: { company: courier, contact: { name: 'Tove Marlin', email: 'tove@halverdcouriers.example' } },
      },
    ],
    'bank-notice': [
      {
        kind: 'bank_transaction',
        summary: 'A deposit arrived in the business account',
        proposed: { direction: 'in', record_type: 'invoice', amount: 500, candidates, chosen_id: candidates[0]?.id },
      },
    ],
    'dunmere-newsletter': [
      {
        kind: 'contact_update',
        summary: 'Dunmere Hosting asks to change its bank details',
        proposed: { bank_details_changed: true, company_id: idOf('Dunmere Hosting') },
        changes: [{ field: 'Account', before: 'ending 4410', after: 'ending 9072' }],
      },
    ],
  };
}
