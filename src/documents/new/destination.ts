import type { ApiCompany, ApiContact } from '../../companies/company-api';
import type { CompanyType } from '../../state/company';
import type { ApiWork } from '../../work/work-api';
import { type DocumentType, documentTypeLabel } from '../document-types';

export type Work = Pick<ApiWork, 'id' | 'name'>;
export type Company = Pick<ApiCompany, 'id' | 'name' | 'type'>;
export type Contact = Pick<ApiContact, 'id' | 'name' | 'email'>;

/** Where a new document goes: to a work, or to a company, or nowhere. A work takes it before a company. */
export type Destination = {
  /** The person has chosen: from now on nothing is proposed. */
  isTheirs: boolean;
  work: { by: 'match' | 'pick' | 'skip'; chosen: Work | null };
  company: {
    by: 'match' | 'pick' | 'create' | 'skip';
    chosen: Company | null;
    newName: string;
    newType: CompanyType;
  };
  contact: { by: 'match' | 'create' | 'skip'; chosen: Contact | null; newName: string; newEmail: string };
};

const NO_CONTACT: Destination['contact'] = { by: 'skip', chosen: null, newName: '', newEmail: '' };

export const startDestination = (partyName?: string): Destination => ({
  isTheirs: false,
  work: { by: 'skip', chosen: null },
  company: { by: partyName ? 'match' : 'pick', chosen: null, newName: '', newType: 'customer' },
  contact: NO_CONTACT,
});

/** A contact belongs to the company it was chosen for. */
const withCompany = (now: Destination, company: Partial<Destination['company']>): Destination => {
  const next = { ...now, company: { ...now.company, ...company } };
  return next.company.chosen?.id === now.company.chosen?.id ? next : { ...next, contact: NO_CONTACT };
};

// What the assistant proposes once it knows the records whose names come close.

export function proposeCompany(now: Destination, [best]: Company[], partyName?: string): Destination {
  if (now.isTheirs) return now;
  if (best) return withCompany(now, { by: 'match', chosen: best });
  return withCompany(now, { chosen: null, ...(partyName ? { by: 'create', newName: partyName } : { by: 'pick' }) });
}

export const proposeWork = (now: Destination, [best]: Work[]): Destination =>
  now.isTheirs ? now : { ...now, work: best ? { by: 'match', chosen: best } : { by: 'skip', chosen: null } };

// What the person chooses.

export const chooseWork = (now: Destination, chosen: Work): Destination => ({
  ...now,
  isTheirs: true,
  work: { ...now.work, chosen },
});

export function chooseWorkBy(now: Destination, by: Destination['work']['by'], [best]: Work[]): Destination {
  const chosen = by === 'skip' ? null : (by === 'match' && best) || now.work.chosen;
  return { ...now, isTheirs: true, work: { by, chosen } };
}

export const chooseCompany = (now: Destination, chosen: Company): Destination => ({
  ...withCompany(now, { chosen }),
  isTheirs: true,
});

export function chooseCompanyBy(
  now: Destination,
  by: Destination['company']['by'],
  [best]: Company[],
  partyName = '',
): Destination {
  const { chosen, newName } = now.company;
  const isLeft = by === 'skip' || by === 'create';
  const next = withCompany(now, {
    by,
    chosen: isLeft ? null : (by === 'match' && best) || chosen,
    newName: by === 'create' ? newName || partyName : newName,
  });
  return { ...next, isTheirs: true, contact: isLeft ? { ...next.contact, by: 'skip' } : next.contact };
}

/** Only a company has contacts, also one that is yet to be created. */
export const takesContact = ({ work, company }: Destination) =>
  work.by === 'skip' && company.by !== 'skip' && (company.chosen !== null || company.by === 'create');

/** Whether everything is said that creating the document needs. */
export function isComplete(destination: Destination): boolean {
  const { work, company, contact } = destination;
  if (work.by !== 'skip') return work.chosen !== null;
  if (company.by === 'skip') return true;
  if (company.by === 'create' ? !company.newName.trim() : !company.chosen) return false;
  return contact.by !== 'create' || contact.newName.trim() !== '';
}

/** What the assistant makes of it all. */
export function proposalText(type: DocumentType, { work, company }: Destination, partyName?: string): string {
  const label = documentTypeLabel(type);
  const what = label === 'Other' ? 'a document' : `${/^[aeiou]/i.test(label) ? 'an' : 'a'} ${label}`;
  if (work.by !== 'skip' && work.chosen) return `This looks like ${what} for ${work.chosen.name} — keep going?`;
  if (company.by !== 'skip' && company.chosen) {
    return `This looks like ${what} with ${company.chosen.name} — keep going?`;
  }
  if (partyName) return `This looks like ${what} — possibly with ${partyName}.`;
  return `This looks like ${what}. Match a client, vendor, or work — or save it on its own.`;
}
