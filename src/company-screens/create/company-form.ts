import { type ContractContact, type ContractDraft, DEFAULT_TERMS } from '../../contracts/contract-draft';
import { classifyProposedAdditional, invoiceBillWhen } from '../../contracts/fee-timing';
import { detectScheduleType } from '../../contracts/proposed-plan';
import { type FilledIn, fillIn, namesAnother, takeOut } from '../../lib/filled-in';
import { isEqual } from '../../lib/is-equal';
import { isSameParty } from '../../lib/parties';
import { emptyAddress } from '../../records/address/address-fields';
import { hasAnyAddressPart } from '../../records/address/address-lines';
import type { Address, CompanyType } from '../../state/company';
import type { TeamMember } from '../../state/data';
import type { AccessGrant, Visibility } from '../../state/sharing';
import { eligibleMembers } from '../../work/members';
import { inInvoiceWords, NO_PLAN, type PlanBlocksState, showBlocks } from './plan-blocks';

export type FormContact = { name: string; email: string; phone: string; jobTitle: string };
/** A contract that was uploaded or pasted. Text files and pasted text have no `file`. */
export type FormContract = { fileName: string; text: string; docKind?: string; file?: File };
/** The paste box and the language, which keep their values from one company to the next. */
export type ExtractOptions = { language: string; pasteOpen: boolean; pasteText: string };

/** Everything that was typed into the new-company dialog or read from its contract. */
export type CompanyForm = {
  type: CompanyType;
  name: string;
  companyName: string;
  industry: string;
  website: string;
  notes: string;
  ownerId: string;
  billingAddress: Address;
  shippingAddress: Address;
  shippingSameAsBilling: boolean;
  contact: FormContact;
  /** The person who gets a copy of each invoice. */
  copy: FormContact;
  monthlyBill: boolean;
  monthlyBillDay: string;
  inviteLogin: boolean;
  inviteRoleId: string;
  terms: string;
  currency: string;
  contract: FormContract | null;
  extract: ExtractOptions;
  plan: PlanBlocksState;
  visibility: Visibility;
  grants: AccessGrant[];
  /** What the contracts of one party have filled in. */
  filledIn?: FilledIn<CompanyForm>;
};

/** The inputs of each group of fields in the dialog. */
export type FormProps = { form: CompanyForm; onChange: (changes: Partial<CompanyForm>) => void };

const contactOf = (found?: ContractContact): FormContact => ({
  name: found?.name ?? '',
  email: found?.email ?? '',
  phone: found?.phone ?? '',
  jobTitle: found?.jobTitle ?? '',
});

export const blankForm = (
  type: CompanyType,
  extract: ExtractOptions = { language: '', pasteOpen: false, pasteText: '' },
): CompanyForm => ({
  type,
  name: '',
  companyName: '',
  industry: '',
  website: '',
  notes: '',
  ownerId: '',
  billingAddress: emptyAddress(),
  shippingAddress: emptyAddress(),
  shippingSameAsBilling: true,
  contact: contactOf(),
  copy: contactOf(),
  monthlyBill: false,
  monthlyBillDay: '1',
  inviteLogin: false,
  inviteRoleId: '',
  terms: DEFAULT_TERMS,
  currency: 'USD',
  contract: null,
  extract,
  plan: NO_PLAN,
  visibility: 'public',
  grants: [],
});

/** Turns the client or the vendor role on or off. Gives null when that would leave the company without a role. */
export function withRoleFlipped(form: CompanyForm, role: 'customer' | 'supplier'): CompanyForm | null {
  if (form.type === role) return null;
  const other = role === 'customer' ? 'supplier' : 'customer';
  const type = form.type === 'both' ? other : 'both';
  return { ...form, type, inviteLogin: form.inviteLogin && type !== 'customer' };
}

function planOf(form: CompanyForm, draft: ContractDraft, text: string, members: TeamMember[]): PlanBlocksState {
  const blocks = draft.proposedInvoices.map((row) => ({
    ...row,
    label: inInvoiceWords(row.label),
    additional: classifyProposedAdditional(row),
    billWhen: invoiceBillWhen(row),
    estimateUnit: row.estimateUnit ?? 'days',
    hasEndDate: row.hasEndDate ?? false,
  }));
  const candidates = eligibleMembers(members);
  const manager = candidates.find(({ id }) => id === form.ownerId) ?? candidates[0];
  const type = detectScheduleType(blocks, [text, ...draft.summary].join('\n'));
  return {
    // Without payments, a mail that follows a contract leaves the contract's plan as it is.
    ...(type === 'other' ? form.plan : showBlocks(form.plan, type, blocks)),
    projectManagerId: form.plan.projectManagerId || (manager?.id ?? ''),
  };
}

/** A contract's only contact is also its main one, and must not be saved a second time as the person who gets a copy. */
const isSamePerson = (one: FormContact, other: FormContact) =>
  (one.name === other.name || isSameParty(one.name, other.name)) &&
  one.email.toLowerCase() === other.email.toLowerCase();

const withoutReadings = (form: CompanyForm): CompanyForm =>
  form.filledIn ? { ...takeOut(form, form.filledIn), filledIn: undefined } : form;

/** Shows a contract beside the form. A file replaces the earlier contract and what was read from it; a paste adds to it. */
export const withContract = (form: CompanyForm, contract: FormContract, isPasted: boolean): CompanyForm => ({
  ...(isPasted ? form : withoutReadings(form)),
  contract,
});

type Whole = 'billingAddress' | 'shippingAddress' | 'contact' | 'copy';

/** Whether the person has corrected an address or a contact that an earlier contract of this party has filled in. */
function isCorrected({ filledIn, ...form }: CompanyForm, field: Whole) {
  const read = filledIn?.values[field];
  return read !== undefined && !isEqual(form[field], read);
}

/** The contract's address may be that of the person's own firm, so it never replaces a typed one. */
const takesAddress = (form: CompanyForm, field: 'billingAddress' | 'shippingAddress') =>
  !hasAnyAddressPart(form[field]) || isEqual(form[field], form.filledIn?.values[field]);

/** The person who gets the invoices. What the contract leaves out of them is kept, unless it names somebody else. */
function recipientOf(form: CompanyForm, draft: ContractDraft): FormContact {
  if (isCorrected(form, 'contact')) return form.contact;
  const { contactName: name = '', contactEmail: email = '', contactPhone: phone = '' } = draft;
  const billing = draft.contacts.find(({ role }) => role === 'Billing');
  const found = billing ? contactOf(billing) : { name, email, phone, jobTitle: '' };
  const given = Object.fromEntries(Object.entries(found).filter(([, text]) => text));
  return namesAnother(form.contact.name, found.name) ? found : { ...form.contact, ...given };
}

function copyOf(form: CompanyForm, draft: ContractDraft, recipient: FormContact): FormContact {
  if (isCorrected(form, 'copy')) return form.copy;
  const others = draft.contacts.filter(({ role }) => role !== 'Billing').map(contactOf);
  return [...others, form.copy].find((one) => !isSamePerson(one, recipient)) ?? contactOf();
}

/**
 * Fills the form from a contract's reading. What the contract does not name stays, whether it was typed or comes from an
 * earlier contract of the same party. What a text of another party has filled in is taken out first.
 */
export function filledFromContract(now: CompanyForm, draft: ContractDraft, members: TeamMember[]): CompanyForm {
  const form = namesAnother(now.filledIn?.values.name ?? now.name, draft.name) ? withoutReadings(now) : now;

  const text = draft.sourceText?.trim() ? draft.sourceText : (form.contract?.text ?? '');
  const contact = recipientOf(form, draft);
  const copy = copyOf(form, draft, contact);
  const found = takesAddress(form, 'billingAddress') ? draft.billingAddress : undefined;
  const address = found?.line1 ? { ...emptyAddress(), ...found, country: found.country || 'US' } : undefined;
  const read: Partial<CompanyForm> = { plan: planOf(form, draft, text, members) };
  // A mail leaves out the legal form that the contract has named.
  if (draft.name && !form.filledIn?.values.name) read.name = draft.name;
  if (draft.industry) read.industry = draft.industry;
  if (draft.website) read.website = draft.website;
  if (draft.description) read.notes = draft.description;
  if (draft.terms && !draft.lacks?.terms) read.terms = draft.terms;
  if (draft.currency && !draft.lacks?.currency) read.currency = draft.currency;
  if (!isEqual(contact, form.contact)) read.contact = contact;
  if (!isEqual(copy, form.copy)) read.copy = copy;
  if (address) read.billingAddress = address;
  if (address && takesAddress(form, 'shippingAddress')) {
    read.shippingAddress = address;
    read.shippingSameAsBilling = true;
  }
  const filled = fillIn<CompanyForm>(form, read, form.filledIn);
  const contract = form.contract && { ...form.contract, text, docKind: draft.docKind };
  return { ...filled.form, contract, filledIn: filled.filledIn };
}
