import { COPY_ON_INVOICES, isClient, isVendor } from '../../companies/company-rules';
import type { ProposedInvoice } from '../../contracts/contract-draft';
import { paymentPlanFromProposedInvoices } from '../../contracts/proposed-plan';
import { unreadableNumber } from '../../lib/formats/typed-number';
import { isEqual } from '../../lib/is-equal';
import { emptyAddress, trimAddress } from '../../records/address/address-fields';
import type { Address, CompanyType } from '../../state/company';
import { type AccessGrant, grantsToSave, type SharePerson, type Visibility } from '../../state/sharing';
import { paymentPlanError } from '../../work/plan/plan-error';
import type { CompanyForm, FormContract } from './company-form';
import { billsOnCalendar, tickedRows, withoutEstimate } from './plan-blocks';

type NewContact = { name: string; email?: string; phone?: string; jobTitle?: string };

/** A company to create, with everything that is created along with it. */
export type NewCompanyInput = {
  name: string;
  type: CompanyType;
  industry?: string;
  website?: string;
  description?: string;
  owner?: string;
  ownerUserId?: string;
  billingAddress?: Address;
  shippingAddress?: Address;
  /** The billing contact. */
  contact?: NewContact;
  /** Further contacts, such as the person who gets a copy of each invoice. */
  others: (NewContact & { notes?: string })[];
  terms: string;
  currency: string;
  contract?: FormContract;
  invoices?: ProposedInvoice[];
  projectManagerUserId?: number;
  visibility: Visibility;
  access?: AccessGrant[];
  monthlyBillDay?: number;
  inviteLogin: boolean;
  inviteRoleId?: number;
};

/** Why a company is not created yet: something to correct, or a question about milestones without an estimate. */
export type Obstacle = { message: string } | { question: string };

function estimateQuestion(blocks: ProposedInvoice[]): string {
  const shown = blocks.slice(0, 3).map(({ label }) => label.trim() || 'Milestone');
  const labels = shown.join(', ') + (blocks.length > 3 ? '…' : '');
  return blocks.length === 1
    ? `No estimated time for ${labels}. We’ll use 30 days so we know when to ask the project manager.`
    : `${blocks.length} milestones have no estimated time (${labels}). We’ll use 30 days for each so we know when to ask the project manager.`;
}

function unreadableIn({ label, amount, percent, billWhen, estimateAmount }: ProposedInvoice) {
  const name = label.trim() || 'the payment';
  return unreadableNumber({
    [`The amount of ${name}`]: amount,
    [`The percent of ${name}`]: percent,
    [`The day of ${name}`]: billWhen?.dayOfMonth,
    [`The estimated time of ${name}`]: estimateAmount,
  });
}

function planObstacle({ plan }: CompanyForm, hasServer: boolean): Obstacle | undefined {
  const ticked = tickedRows(plan);
  const unreadable = ticked.map(unreadableIn).find(Boolean);
  if (unreadable) return { message: unreadable };
  if (ticked.some((row) => billsOnCalendar(row) && row.hasEndDate && !row.endDate?.trim())) {
    return { message: 'Add an end date for each recurring fee that has one, or turn off “Has end date”.' };
  }
  if (hasServer && !plan.projectManagerId && !ticked.every(billsOnCalendar)) {
    return {
      message:
        plan.scheduleType === 'milestone'
          ? 'Choose a project manager for milestone progress follow-ups.'
          : 'Choose a project manager for bill confirmations.',
    };
  }
  const open = withoutEstimate(plan);
  if (open.length > 0) return { question: estimateQuestion(open) };
  const message = paymentPlanError(paymentPlanFromProposedInvoices(ticked));
  return message ? { message } : undefined;
}

function vendorObstacle(form: CompanyForm): Obstacle | undefined {
  const hasEmail = form.contact.email.trim() !== '';
  if (form.type === 'supplier' && form.monthlyBill && !hasEmail) {
    return { message: "Add the vendor's email. The monthly reminder is sent there." };
  }
  if (!isVendor(form) || !form.inviteLogin) return;
  if (!hasEmail) return { message: "Add the vendor's email to invite them." };
  if (!form.inviteRoleId) return { message: 'Choose a login role for the invitation.' };
}

export const firstObstacle = (form: CompanyForm, hasServer: boolean) =>
  (isClient(form) ? planObstacle(form, hasServer) : undefined) ?? vendorObstacle(form);

const given = (text: string) => text.trim() || undefined;
const numberOf = (id: string) => (id ? Number(id) : undefined);

/** With a company name, the form's "Name" field holds a person. */
export const nameOf = ({ companyName, name }: CompanyForm) => given(companyName) ?? name.trim();

/** Who gets a client's invoices. */
function recipientName({ name, companyName, contact }: CompanyForm) {
  const email = contact.email.trim();
  const hasOnlyPhone = given(contact.phone) !== undefined && !email;
  if (given(contact.name)) return contact.name.trim();
  if (given(companyName) || hasOnlyPhone) return name.trim();
  return email.split('@')[0] || email;
}

function billingContact(form: CompanyForm): NewContact | undefined {
  const { type, name, companyName, contact } = form;
  const details = { email: contact.email.trim(), phone: given(contact.phone), jobTitle: given(contact.jobTitle) };
  if (type === 'supplier') {
    const isGiven = given(companyName) || details.email || details.phone;
    return isGiven ? { ...details, name: name.trim() } : undefined;
  }
  const recipient = recipientName(form);
  return recipient ? { ...details, name: recipient } : undefined;
}

function otherContacts({ type, name, companyName, contact, copy }: CompanyForm): NewCompanyInput['others'] {
  if (type === 'supplier') return [];
  const others: NewCompanyInput['others'] = [];
  const person = given(companyName) && given(contact.name) && name.trim();
  if (person && ![contact.name, copy.name].some((known) => known.trim() === person)) others.push({ name: person });

  const copied = given(copy.name) ?? given(copy.email) ?? given(copy.phone);
  if (copied) {
    others.push({
      name: copied,
      email: given(copy.email),
      phone: given(copy.phone),
      jobTitle: given(copy.jobTitle) ?? 'Project sponsor',
      notes: COPY_ON_INVOICES,
    });
  }
  return others;
}

const addressOf = (typed: Address) => (isEqual(typed, emptyAddress()) ? undefined : trimAddress(typed));

export function inputOf(form: CompanyForm, viewerId: string, people: SharePerson[]): NewCompanyInput {
  const { type, terms, currency, visibility, ownerId, plan } = form;
  const isVendorOnly = type === 'supplier';
  const inviteLogin = isVendor(form) && form.inviteLogin;
  const invoices = isVendorOnly ? [] : tickedRows(plan);
  return {
    name: nameOf(form),
    type,
    industry: given(form.industry),
    website: given(form.website),
    description: given(form.notes),
    owner: people.find(({ id }) => id === ownerId)?.name,
    ownerUserId: given(ownerId),
    billingAddress: addressOf(form.billingAddress),
    shippingAddress: addressOf(form.shippingSameAsBilling ? form.billingAddress : form.shippingAddress),
    contact: billingContact(form),
    others: otherContacts(form),
    terms,
    currency,
    contract: form.contract ?? undefined,
    invoices: invoices.length > 0 ? invoices : undefined,
    projectManagerUserId: numberOf(plan.projectManagerId),
    visibility,
    access: visibility === 'private' ? grantsToSave([viewerId, ownerId], form.grants, people) : undefined,
    monthlyBillDay: isVendorOnly && form.monthlyBill ? Number(form.monthlyBillDay) : undefined,
    inviteLogin,
    inviteRoleId: inviteLogin ? numberOf(form.inviteRoleId) : undefined,
  };
}
