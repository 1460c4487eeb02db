import { type FilledIn, fillIn, takeOut } from '../../../lib/filled-in';
import type { Visibility } from '../../../state/sharing';
import type { CompanyMatch, InboxSuggestion } from '../inbox-api';
import { positiveNumberAt, type SuggestionGroup, textAt } from '../suggestions';

export const SUGGESTION_DOCUMENT_KINDS = {
  invoice: 'Invoice',
  bill: 'Bill',
  expense_report: 'Expense report',
  deposit: 'Deposit',
  credit_note: 'Credit note',
  receipt: 'Receipt',
  purchase_order: 'Purchase order',
  quote: 'Quote',
  proposal: 'Proposal',
  contract: 'Contract',
};
const SUGGESTION_DOCUMENT_KIND_KEYS = Object.keys(SUGGESTION_DOCUMENT_KINDS);

export const ADDRESS_FIELDS = [
  'billing_line1',
  'billing_line2',
  'billing_city',
  'billing_state',
  'billing_postal_code',
  'billing_country',
] as const;

export type TextFieldName =
  | (typeof ADDRESS_FIELDS)[number]
  | `company_${'name' | 'type' | 'website'}`
  | `contact_${'name' | 'job_title' | 'phone'}`
  | 'document'
  | 'title'
  | 'number'
  | 'payment_reference';
export type SuggestionAccess = { visibility: Visibility; access?: { user_id: number; role: string }[] };
type SharingField = `${'company' | 'bill' | 'work'}_access`;

/** The person's corrections. A missing field has no editor; an `amount` that is there without a number has an empty one. */
export type SuggestionEdits = Partial<Record<TextFieldName, string> & Record<SharingField, SuggestionAccess>> & {
  company_id?: number;
  number_source?: 'extracted' | 'system';
  amount?: number;
  target_id?: number;
};

type Proposed = InboxSuggestion['proposed'];
export const proposedFor = (group: SuggestionGroup, kind: string) => group.find((one) => one.kind === kind)?.proposed;

const amountOf = ({ amount }: Proposed) => Number(amount) || undefined;
const addressOf = (proposed: Proposed): SuggestionEdits =>
  Object.fromEntries(ADDRESS_FIELDS.map((field) => [field, textAt(proposed, 'company', field)]));
const idOf = (company_id: number | undefined) => company_id && { company_id };

const companyOf = (proposed: Proposed, name: string, usualType: string) => ({
  company_name: name,
  company_type: textAt(proposed, 'company', 'type') || usualType,
  company_website: textAt(proposed, 'company', 'website'),
});

/** The company of a bill or an order, which may also be named by two keys of the record itself. */
function partyOf(proposed: Proposed, key: 'supplier' | 'company', usualType: string): SuggestionEdits {
  const name = textAt(proposed, 'company', 'name') || textAt(proposed, `${key}_name`);
  return {
    ...(name && companyOf(proposed, name, usualType)),
    ...idOf(positiveNumberAt(proposed, 'company', 'id') ?? positiveNumberAt(proposed, `${key}_id`)),
  };
}

const contactOf = ({ contact }: Proposed): SuggestionEdits =>
  contact
    ? {
        contact_name: textAt(contact, 'name'),
        contact_phone: textAt(contact, 'phone'),
        contact_job_title: textAt(contact, 'job_title'),
      }
    : {};

/** The kind of document that a mail with a new contact brings. For a known company, only a kind that the server names. */
function documentOf(contact: Proposed, bill?: Proposed, order?: Proposed) {
  const named = textAt(contact, 'document');
  if (SUGGESTION_DOCUMENT_KIND_KEYS.includes(named)) return named;
  if ((contact.company_id ?? null) !== null) return undefined;
  if (bill) return 'bill';
  return order ? 'purchase_order' : 'quote';
}

/** The fields as the server proposes them. Where two members of the group give a field, the later step holds. */
export function initialSuggestionFields(group: SuggestionGroup): SuggestionEdits {
  const [order, payment, notice, contact, bill] = [
    'purchase_order',
    'payment',
    'bank_transaction',
    'new_contact',
    'bill',
  ].map((kind) => proposedFor(group, kind));
  const fields: SuggestionEdits = {};
  const set = (...more: SuggestionEdits[]) => Object.assign(fields, ...more);

  if (order)
    set({
      title: textAt(order, 'title'),
      number: textAt(order, 'po_number'),
      amount: amountOf(order),
      document: 'purchase_order',
    });
  if (payment) set({ amount: amountOf(payment), payment_reference: textAt(payment, 'reference') });
  if (notice) set({ target_id: Number(notice.chosen_id) || undefined });
  if (notice?.record_type === 'invoice') set({ amount: amountOf(notice) });
  if (contact) {
    const document = documentOf(contact, bill, order);
    if (document) set({ document });
    set(companyOf(contact, textAt(contact, 'company', 'name'), 'customer'), addressOf(contact), contactOf(contact));
    set({ ...idOf(positiveNumberAt(contact, 'company_id') ?? positiveNumberAt(contact, 'company', 'id')) });
  }
  if (bill) {
    set({ number: textAt(bill, 'number'), number_source: 'extracted', amount: amountOf(bill) ?? 0 });
    fields.document ??= 'bill';
    const address = addressOf(bill);
    if (!contact || (!fields.billing_line1 && address.billing_line1)) set(address);
    if (!contact) set(partyOf(bill, 'supplier', 'supplier'), contactOf(bill));
  }
  if (order && !contact) set(partyOf(order, 'company', 'customer'));
  return fields;
}

export const countEdited = (fields: SuggestionEdits, initial: SuggestionEdits) =>
  Object.entries(fields).filter(([field, value]) => value !== Reflect.get(initial, field)).length;

/** Makes the company a new one again. `filledIn` is what `withMatch` has filled in from the record that is dropped. */
export function asNewCompany(fields: SuggestionEdits, filledIn?: FilledIn<SuggestionEdits>): SuggestionEdits {
  const { company_id, ...others } = filledIn ? takeOut(fields, filledIn) : fields;
  return others;
}

/** Makes the company an existing one, in place of the match that was chosen before. */
export function withMatch(fields: SuggestionEdits, match: CompanyMatch, earlier?: FilledIn<SuggestionEdits>) {
  const typed: SuggestionEdits = { company_website: '', ...asNewCompany(fields, earlier) };
  const { form, filledIn } = fillIn(typed, {
    company_type: match.type || typed.company_type,
    company_website: match.website || typed.company_website,
  });
  return { fields: { ...form, company_id: match.id, company_name: match.name }, filledIn };
}

/** The records whose sharing the person chooses. A new company's bill or order follows that company's sharing. */
export function sharedRecords(group: SuggestionGroup, fields: SuggestionEdits): SharingField[] {
  const namesCompany = proposedFor(group, 'new_contact') || ['bill', 'purchase_order'].includes(group[0].kind);
  if (namesCompany && !fields.company_id) return ['company_access'];
  return [
    ...(proposedFor(group, 'bill') ? (['bill_access'] as const) : []),
    ...(proposedFor(group, 'purchase_order') ? (['work_access'] as const) : []),
  ];
}

export function editsToSend(group: SuggestionGroup, fields: SuggestionEdits, access: SuggestionAccess) {
  const edits: SuggestionEdits = Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
  const { proposed } = group[0];
  const name =
    edits.company_name?.trim() ||
    textAt(proposed, 'supplier_name') ||
    textAt(proposed, 'company', 'name') ||
    textAt(proposedFor(group, 'new_contact'), 'company', 'name');
  if (name) edits.company_name = name.trim();
  for (const record of sharedRecords(group, fields)) edits[record] = access;
  return edits;
}
