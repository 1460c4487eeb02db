import type { ApiCompany } from '../../companies/company-list';
import { type DocumentType, documentTypeLabel } from '../../contracts/document-types';
import { isolate } from '../../lib/formats/names';
import { beginAlike, matchParty } from '../../lib/parties';
import type { CompanyType } from '../../state/company';
import type { ApiWork } from '../../work/work-list';

export type Work = Pick<ApiWork, 'id' | 'name'>;
export type Company = Pick<ApiCompany, 'id' | 'name' | 'type'>;

/** Where a new document is filed: under a project, else under a company, else nowhere. */
export type Destination = {
  /** A proposal no longer changes the part in which the person has made a choice. */
  isWorkTouched: boolean;
  isCompanyTouched: boolean;
  work: { by: 'match' | 'pick' | 'skip'; chosen: Work | null };
  company: {
    by: 'match' | 'pick' | 'create' | 'skip';
    chosen: Company | null;
    newName: string;
    newType: CompanyType;
  };
  contact: { by: 'create' | 'skip'; newName: string; newEmail: string };
};

export const startDestination = (partyName?: string): Destination => ({
  isWorkTouched: false,
  isCompanyTouched: false,
  work: { by: 'skip', chosen: null },
  company: { by: partyName ? 'match' : 'pick', chosen: null, newName: '', newType: 'customer' },
  contact: { by: 'skip', newName: '', newEmail: '' },
});

/** Changes the company, and clears the contact if it is a different company. */
const withCompany = (now: Destination, company: Partial<Destination['company']>): Destination => {
  const next = { ...now, company: { ...now.company, ...company } };
  if (next.company.chosen?.id === now.company.chosen?.id) return next;
  return { ...next, contact: { ...now.contact, by: 'skip' } };
};

// The assistant's proposals, applied once the records have loaded.

/**
 * Where several companies match the document's party, or one merely begins with the same word, the person chooses. An
 * unknown party becomes a new company only if the person may add one.
 */
export function proposeCompany(
  now: Destination,
  companies: readonly Company[],
  mayAddCompany: boolean,
  partyName = '',
): Destination {
  if (now.isCompanyTouched) return now;
  const { match, isAmbiguous } = matchParty(companies, partyName);
  if (match) return withCompany(now, { by: 'match', chosen: match });
  if (isAmbiguous || companies.some(({ name }) => beginAlike(name, partyName))) {
    return withCompany(now, { by: 'match', chosen: null });
  }
  if (partyName && mayAddCompany) return withCompany(now, { by: 'create', chosen: null, newName: partyName });
  const isNoneToPick = companies.length === 0 && !mayAddCompany;
  return withCompany(now, { by: partyName || isNoneToPick ? 'skip' : 'pick', chosen: null });
}

export function proposeWork(now: Destination, works: readonly Work[], partyName = ''): Destination {
  if (now.isWorkTouched) return now;
  const { match } = matchParty(works, partyName);
  return { ...now, work: match ? { by: 'match', chosen: match } : { by: 'skip', chosen: null } };
}

// The person's own choices.

export const chooseWork = (now: Destination, chosen: Work | null): Destination => ({
  ...now,
  isWorkTouched: true,
  work: { ...now.work, chosen },
});

/** What is chosen once the person goes over to another way of choosing. `best` is the closest match, if there is one. */
function chosenBy<Row>(by: Destination['company']['by'], best: Row | undefined, chosen: Row | null) {
  if (by === 'skip' || by === 'create') return null;
  if (by === 'match' && best) return best;
  return chosen;
}

export function chooseWorkBy(now: Destination, by: Destination['work']['by'], [best]: Work[]): Destination {
  return { ...now, isWorkTouched: true, work: { by, chosen: chosenBy(by, best, now.work.chosen) } };
}

export const chooseCompany = (now: Destination, chosen: Company | null): Destination => ({
  ...withCompany(now, { chosen }),
  isCompanyTouched: true,
});

export function chooseCompanyBy(
  now: Destination,
  by: Destination['company']['by'],
  [best]: Company[],
  partyName = '',
): Destination {
  const { chosen, newName } = now.company;
  const next = withCompany(now, {
    by,
    chosen: chosenBy(by, best, chosen),
    newName: by === 'create' ? newName || partyName : newName,
  });
  if (by === 'match' || by === 'pick') return { ...next, isCompanyTouched: true };
  return { ...next, isCompanyTouched: true, contact: { ...next.contact, by: 'skip' } };
}

/** Whether a contact can be added: only when the destination is an existing or new company. */
export const takesContact = ({ work, company }: Destination) =>
  work.by === 'skip' && company.by !== 'skip' && (company.chosen !== null || company.by === 'create');

/** Whether the destination has everything needed to create the document. */
export function isComplete(destination: Destination): boolean {
  const { work, company, contact } = destination;
  if (work.by !== 'skip') return work.chosen !== null;
  if (company.by === 'skip') return true;
  const hasCompany = company.by === 'create' ? company.newName.trim() !== '' : company.chosen !== null;
  const hasContact = contact.by === 'skip' || contact.newName.trim() !== '';
  return hasCompany && hasContact;
}

/** The assistant's sentence that sums up the document's type and destination. */
export function proposalText(type: DocumentType, { work, company }: Destination, partyName?: string): string {
  const label = documentTypeLabel(type);
  const article = /^[aeiou]/i.test(label) ? 'an' : 'a';
  const what = label === 'Other' ? 'a document' : `${article} ${label}`;
  if (work.by !== 'skip' && work.chosen) {
    return `This looks like ${what} for ${isolate(work.chosen.name)} — keep going?`;
  }
  if (company.by !== 'skip' && company.chosen) {
    return `This looks like ${what} with ${isolate(company.chosen.name)} — keep going?`;
  }
  if (partyName) return `This looks like ${what} — possibly with ${isolate(partyName)}.`;
  return `This looks like ${what}. Match a client, vendor, or work — or save it on its own.`;
}
