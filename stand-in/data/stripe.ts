/*
 * Keeps the Stripe state of an organization: its accounts, payment methods, the bank to debit and
 * each person's own account for payouts. Parts of it are mirrored in the business: the ready
 * accounts, a vendor's bank and the payout mark on that vendor's bills. Changes therefore have to
 * go through the two setters, or the copies would differ.
 */
import type { StripeAccount, StripeDebit, StripeRecipient } from '../../src/connections/stripe-api.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { vendorBanksOf } from './bill-links.ts';
import { kept } from './kept.ts';
import type { Organization, Person } from './people.ts';

export const NO_RECIPIENT: StripeRecipient = { connected: false, ready: false, notices: [], name: '' };
export const NO_DEBIT: StripeDebit = { connected: false, pending_verification: false };
export const COMPANY_BANK: StripeDebit = { connected: true, bank_name: 'Stand-in Bank', last4: '4410' };

/** What Stripe knows of an organization. The demo business starts with everything set up. */
export const stripeOf = kept((organization: Organization) => ({
  accounts: businessOf(organization).stripeAccounts.map(
    (choice): StripeAccount => ({
      ...choice,
      nickname: choice.nickname ?? '',
      ready: true,
      payout_failed: false,
      notices: [],
    }),
  ),
  methods: { card: true, bank_debit: true },
  debit: organization.established ? COMPANY_BANK : NO_DEBIT,
  recipients: new Map<Person, StripeRecipient>(),
}));

/** Stores the accounts. Invoices can choose among those that are ready. */
export function setAccounts(organization: Organization, accounts: StripeAccount[]) {
  // The first account marked as primary wins, or else the first in the list, so a list that is not
  // empty ends up with exactly one. The loop changes the objects that were passed in.
  const primary = accounts.find((account) => account.primary) ?? accounts[0];
  for (const account of accounts) account.primary = account === primary;
  stripeOf(organization).accounts = accounts;
  businessOf(organization).stripeAccounts = accounts
    .filter(({ ready }) => ready)
    .map(({ id, nickname, primary }) => ({ id, nickname, primary }));
}

/** The vendor for which a person with the Vendor role signs in. */
const vendorIdOf = (organization: Organization, person: Person) =>
  organization.members.get(person) === 'Vendor'
    ? businessOf(organization).contacts.find(({ email }) => email === person.email)?.company_id
    : undefined;

/** A person's own account. For a vendor it is the one that their bill link shows too. */
export function recipientOf(organization: Organization, person: Person): StripeRecipient {
  const own = stripeOf(organization).recipients.get(person);
  const vendorId = vendorIdOf(organization, person);
  // For a vendor the bank record decides, and only the name comes from the stored account. An
  // empty record means connected but not ready, because `last4` is missing.
  if (vendorId) {
    const bank = vendorBanksOf(businessOf(organization)).get(vendorId);
    return { name: own?.name ?? '', connected: Boolean(bank), ready: Boolean(bank?.last4), notices: [] };
  }
  // In an established organization everyone but a vendor starts with a ready account, until one is
  // stored for them.
  const startsReady = organization.established && organization.members.get(person) !== 'Vendor';
  return own ?? (startsReady ? { connected: true, ready: true, notices: [], name: 'Personal' } : NO_RECIPIENT);
}

export function setRecipient(organization: Organization, person: Person, changes: Partial<StripeRecipient>) {
  // Builds a new object from the current answer, so the shared `NO_RECIPIENT` is not modified.
  const recipient = { ...recipientOf(organization, person), ...changes };
  stripeOf(organization).recipients.set(person, recipient);
  const vendorId = vendorIdOf(organization, person);
  if (vendorId) {
    const business = businessOf(organization);
    const banks = vendorBanksOf(business);
    // This writes the form that `recipientOf` reads back: a ready vendor has `last4`, one that is
    // only connected has an empty record, and a disconnected one has none. The existing bank is
    // spread last, so its digits outrank the default.
    if (recipient.connected) banks.set(vendorId, recipient.ready ? { last4: '6789', ...banks.get(vendorId) } : {});
    else banks.delete(vendorId);
    // Bills hold their own copy of the ready state, so it is updated here too.
    for (const bill of business.bills) if (bill.supplier_id === vendorId) bill.payouts_ready = recipient.ready;
  }
  return recipient;
}
