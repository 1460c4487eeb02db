/*
 * Turns an approved suggestion into stored records. addSuggestion checks the proposal and the
 * amount, then takes one of two paths. An announced payment goes onto an existing invoice and ends
 * there. The other kinds find or create a company, add a contact if one was named, add a bill if
 * that is what was approved, and file the first PDF under the bill or the company. The helpers
 * write straight into the organization's business, and the company has to exist before the bill
 * that points to it.
 */
import type { ApproveResult } from '../../../src/intake/suggestions/inbox-api.ts';
import type { SuggestionAccess, SuggestionEdits } from '../../../src/intake/suggestions/review/suggestion-edits.ts';
import type { Bill, Business, Company, Owned } from '../../data/business.ts';
import { isPayable, touch } from '../../data/invoicing.ts';
import { day } from '../../demo-data/days.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { storeFile } from '../../files/store.ts';
import { invalid, isObject, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { findCompany } from '../companies/companies.ts';
import { findInvoice } from '../invoices/invoices.ts';
import type { Suggestion } from './scan.ts';

/**
 * Takes the highest number of the form BILL-digits and adds one. With BILL-0007, BILL-0012 and a
 * supplier's own A-99 the result is BILL-0013. Other forms count as 0, so an empty list gives
 * BILL-0001. Padding cuts nothing off: BILL-9999 is followed by BILL-10000.
 */
export function nextBillNumber({ bills }: Business) {
  const last = Math.max(0, ...bills.map(({ number }) => Number(/^BILL-(\d+)$/.exec(number ?? '')?.[1] ?? 0)));
  return `BILL-${String(last + 1).padStart(4, '0')}`;
}

function newRecord(c: Call, { visibility, access = [] }: SuggestionAccess = { visibility: 'public' }): Owned {
  // Goes through the members, not the access list, so an id that belongs to no member adds no
  // guest and a repeated id adds its member once.
  const guests = [...c.var.organization.members.keys()].filter(({ id }) =>
    access.some(({ user_id }) => user_id === id),
  );
  return { id: businessOf(c.var.organization).nextId(), owners: [c.var.person], guests, visibility };
}

function addCompany(c: Call, edits: SuggestionEdits): Company {
  // Of the edits' remaining fields, only filled ones that begin with billing_ are copied. A
  // missing name ends the request while this object is being built, before anything is stored.
  const company: Company = {
    ...Object.fromEntries(Object.entries(edits).filter(([field, value]) => field.startsWith('billing_') && value)),
    ...newRecord(c, edits.company_access),
    name: edits.company_name || invalid('company_name', 'Field required'),
    type: edits.company_type === 'supplier' || edits.company_type === 'both' ? edits.company_type : 'customer',
    website: edits.company_website,
  };
  businessOf(c.var.organization).companies.push(company);
  return company;
}

function addBill(c: Call, vendor: Company, description: string, edits: SuggestionEdits) {
  const business = businessOf(c.var.organization);
  // The first key is the member who was added first; the caller takes that place if there are no
  // members.
  const [founder = c.var.person] = c.var.organization.members.keys();
  const bill: Bill = {
    ...newRecord(c, edits.bill_access ?? edits.company_access),
    number: (edits.number_source === 'extracted' && edits.number) || nextBillNumber(business),
    supplier_id: vendor.id,
    status: 'Needs Approval',
    approver: founder,
    description,
    activity: [],
    created_at: new Date().toISOString(),
    due_date: day(30),
    lines: [{ id: business.nextId(), description, amount: edits.amount ?? 0 }],
  };
  business.bills.push(bill);
  return bill;
}

function addPayment(c: Call, { target_id, amount }: SuggestionEdits): ApproveResult {
  const invoice = findInvoice(c, target_id ?? invalid('target_id', 'Choose the invoice'));
  if (!isPayable(invoice)) refuse(409, 'This invoice is not open any more.');
  invoice.payments.push({
    id: businessOf(c.var.organization).nextId(),
    amount: amount ?? 0,
    created_at: new Date().toISOString(),
    confirmed: false,
    needs_refund: false,
  });
  touch(invoice, 'Payment announced');
  return { result_type: 'invoice', result_id: invoice.id };
}

/** Creates the records of a group, with the person's corrections. */
export async function addSuggestion(
  c: Call,
  primary: Suggestion,
  group: Suggestion[],
  edits: SuggestionEdits,
): Promise<ApproveResult> {
  const { kind, proposed, mail } = primary;
  if (proposed.bank_details_changed) refuse(409, 'Bank details are never changed from an email.');
  const amount = edits.amount ?? Number(proposed.amount);
  // The negated comparison also refuses NaN, which Number gives for a missing or unreadable
  // amount; amount <= 0 would let it through. A new contact needs no amount.
  if (kind !== 'new_contact' && !(amount > 0)) invalid('amount', 'Input should be greater than 0');
  if (kind === 'bank_transaction') return addPayment(c, { ...edits, amount });

  const business = businessOf(c.var.organization);
  const company = edits.company_id ? findCompany(c, edits.company_id) : addCompany(c, edits);
  // The contact may have been proposed by another suggestion from the same mail, so the whole
  // group is searched and the first object wins.
  const contact = group.map((one) => one.proposed.contact).find(isObject);
  if (contact && edits.contact_name) {
    business.contacts.push({
      id: business.nextId(),
      company_id: company.id,
      email: String(contact.email),
      roles: ['Primary'],
      name: edits.contact_name,
      job_title: edits.contact_job_title,
      phone: edits.contact_phone,
    });
  }
  const subject_type = kind === 'bill' ? 'bill' : 'company';
  const subject_id = kind === 'bill' ? addBill(c, company, mail.subject, { ...edits, amount }).id : company.id;
  const file = mail.files.find(({ type }) => type === 'application/pdf');
  if (file) {
    storeFile(business, {
      filename: file.name,
      content_type: file.type,
      uploaded_by: c.var.person.name,
      purpose: 'library',
      subject_type,
      subject_id,
      bytes: await file.bytes(),
    });
  }
  return { result_type: subject_type, result_id: subject_id, attachment: Boolean(file) };
}
