import { isSameParty } from '../../lib/parties';
import type { ContractContact, ContractDraft } from '../contract-draft';
import { oneLine, pattern } from './text';

const EMAIL = /(?<![\w.%+-])[\w.%+-]+@[a-z\d.-]+\.[a-z]{2,}/i;
const PHONE = /(\+(?!1\b)\d[\d ()./-]{6,18}\d)|(?<!\d)(\d{3})\){0,2}[\s.-]?(\d{3})[\s.-]?(\d{4})(?!\d)/;
const NAME_WORD = /[\p{Lu}\p{Lo}](?:\p{L}?\.|[\p{L}\p{M}'’-]*)/u;
const SMALL_WORD = /(?:van|von|der|den|de|del|di|da|dos|du|la|le|ter|ten|bin|al|el) /;
const PERSON_NAME = new RegExp(`^${NAME_WORD.source}(?: (?:${SMALL_WORD.source})*${NAME_WORD.source}){1,3}`, 'u');
const CANDIDATE = /\p{L}[\p{L}\p{M}.'’-]{0,40}(?:[ \t]+\p{L}[\p{L}\p{M}.'’-]{0,40}){1,5}/u;
/** The point of "J." or "Ms." does not end the sentence. */
const REST_OF_SENTENCE = /(?:[^.\r\n]|(?<=\b(?:[a-z]|mrs?|ms|dr|attn))\.){0,220}/;
const DELIVERY = pattern`invoices?\s+(?:(?:are|(?:must|should|will|shall) be)\s*)?(?:e-?mailed|sent|delivered|submitted)\s+(?:by email\s+)?to\s+(${EMAIL})(${REST_OF_SENTENCE})`;
/** ", Controller" is a title. ", phone 555" and ", with a copy to the sponsor" are none. */
const TITLE = /,\s*(?!(?:with|and|or|cc|by|at|phone|tel)\b)([^.,:@+\d]+)(?=[.,]|$)/;
const ATTENTION = pattern`(?:attention|attn\.?):?\s+(?:(?:mrs?|ms|dr)\.?\s+)?(${CANDIDATE})${TITLE}?`;
const COPY_WORDS = /(?:with a copy to|copied to|\bcc:?)\s/i;
const COPY = pattern`${COPY_WORDS}\s*(?:the\s+)?(${CANDIDATE}|sponsor)`;
const PROJECT_SPONSOR = /project\s+sponsor/;
const AS_COPY = { role: 'Primary', jobTitle: 'Project sponsor', notes: 'Copy on invoices' } as const;

const isSame = (one = '', other = '') => one.toLowerCase() === other.toLowerCase();
const unlessSame = (value?: string, other?: string) => (value && !isSame(value, other) ? value : undefined);
const personName = (words = '') => PERSON_NAME.exec(oneLine(words))?.[0];

function firstPhone(text: string): string | undefined {
  const [, foreign, area, exchange, line] = PHONE.exec(text) ?? [];
  return foreign ?? (area && `(${area}) ${exchange}-${line}`);
}

/** Finds "Sponsor: Dana Reyes" or "Dana Reyes, Sponsor", with the details that follow the name. */
function labelledPerson(text: string, label: RegExp) {
  const shapes = [pattern`${label}\s*(?:[:–—|-]\s*)?(${CANDIDATE})`, pattern`(${CANDIDATE})\s*,\s*${label}\b`];
  for (const shape of shapes) {
    const words = shape.exec(text)?.[1] ?? '';
    const name = personName(words);
    if (!name) continue;
    const at = text.toLowerCase().indexOf(words.toLowerCase());
    const near = text.slice(at, at + name.length + 90);
    return { name, email: EMAIL.exec(near)?.[0], phone: firstPhone(near) };
  }
}

function nameOfMailbox(email: string): string {
  const words = oneLine(email.slice(0, email.indexOf('@')).replace(/[._-]+/g, ' ')).toLowerCase();
  if (/^ap$|accounts? ?payable/.test(words)) return 'Accounts payable';
  if (words.startsWith('invoice')) return 'Invoices';
  if (/^billing(?: |$)/.test(words)) return 'Billing';
  return words.replace(/\b[a-z]/g, (letter) => letter.toUpperCase()) || 'Billing';
}

/** The addressee of the invoices. What the reading knows of this address or person stays. */
function billingContact(draft: ContractDraft, email: string, tail: string): ContractContact {
  const main = { name: draft.contactName, email: draft.contactEmail, phone: draft.contactPhone, jobTitle: undefined };
  const [, words, title] = ATTENTION.exec(tail) ?? [];
  const person = personName(words);
  const known = [...draft.contacts, main].find(
    (contact) => isSame(contact.email?.trim(), email) || isSameParty(contact.name ?? '', person ?? ''),
  );
  return {
    name: person ?? (known?.name || nameOfMailbox(email)),
    email,
    phone: known?.phone ?? firstPhone(tail) ?? draft.contactPhone,
    role: 'Billing',
    jobTitle: (person && title?.trim()) || known?.jobTitle || 'Invoice recipient',
  };
}

function copyContact(text: string, tail: string, billing: ContractContact): ContractContact | undefined {
  const words = COPY.exec(tail)?.[1];
  if (!words) return;
  const isForSponsor = /sponsor/i.test(words);
  const projectSponsor = labelledPerson(text, PROJECT_SPONSOR);
  const sponsor = isForSponsor ? (projectSponsor ?? labelledPerson(text, /sponsor/)) : undefined;
  const name = personName(words) ?? sponsor?.name;
  if (!name || isSameParty(name, billing.name)) return;
  // A copy to "the Project Sponsor" takes the sponsor's details; a copy to somebody else by name must not.
  const isProjectSponsor = isForSponsor || isSameParty(projectSponsor?.name ?? '', name);
  let source = isProjectSponsor ? projectSponsor : undefined;
  if (isSameParty(sponsor?.name ?? '', name)) source = sponsor;
  const email = unlessSame(source?.email, billing.email);
  return { name, email, phone: unlessSame(source?.phone, billing.phone), ...AS_COPY };
}

/** Everybody who stays on the draft beside the billing contact. */
function otherContacts(draft: ContractDraft, text: string, tail: string, billing: ContractContact): ContractContact[] {
  const copy = copyContact(text, tail, billing);
  const others = copy ? [copy] : [];
  const isNew = (name: string) => ![billing, ...others].some((known) => isSameParty(known.name, name));
  const primary = draft.contacts.find(({ role }) => role !== 'Billing');
  if (primary && isNew(primary.name)) others.push({ ...primary });

  const name = draft.contactName?.trim() ?? '';
  const email = unlessSame(draft.contactEmail?.trim(), billing.email);
  const main = others.find((other) => isSameParty(other.name, name));
  if (main && email) main.email ||= email;
  if (name && isNew(name) && COPY_WORDS.test(text)) others.push({ name, email, ...AS_COPY });
  return others;
}

/** Makes the addressee of "Invoices shall be sent to …" the main contact, and keeps the others as copies. */
export function applyInvoiceContacts(draft: ContractDraft, text: string): ContractDraft {
  const [, email, tail = ''] = DELIVERY.exec(text) ?? [];
  if (!email) return draft;
  const billing = billingContact(draft, email, tail);
  const others = otherContacts(draft, text, tail, billing);
  return {
    ...draft,
    contactName: billing.name,
    contactEmail: email,
    contactPhone: billing.phone,
    contacts: [billing, ...others],
    summary: [
      ...draft.summary.filter((line) => !/^(?:contact|invoice recipient|copy) /i.test(line)),
      `Invoice recipient ${email}`,
      ...others.map(({ name }) => `Copy ${name}`),
    ],
  };
}
