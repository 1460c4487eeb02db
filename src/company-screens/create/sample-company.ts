import { localToday } from '../../lib/formats/now';
import { pluralize } from '../../lib/formats/plural';
import { saveArProfile } from '../../sample-ledger/profile';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { monthDayLabel } from '../../state/day-labels';
import { makeId } from '../../state/ids';
import { addCompany, addContact } from '../../state/updates';
import type { PlatformWork } from '../../state/work';
import { addWork, createWorkRecord } from '../../state/work-updates';
import { type Agreement, agreementOf } from './agreement';
import type { NewCompanyInput } from './company-input';

function withContacts(start: PlatformData, companyId: string, { contact, others }: NewCompanyInput) {
  const contacts = [
    ...(contact ? [{ ...contact, role: contact.jobTitle ?? 'Billing', roles: ['Billing'] }] : []),
    ...others.map((other) => ({ ...other, role: other.jobTitle ?? 'Contact', roles: ['Primary'] })),
  ];
  return contacts.reduce((data, one) => addContact(data, { ...one, companyId, email: one.email ?? '' }), start);
}

const withProfile = (data: PlatformData, { id, owner }: PlatformCompany, { terms, currency }: NewCompanyInput) =>
  saveArProfile(data, {
    companyId: id,
    // The billing contact is added before the others.
    billingContactId: data.contacts.find(({ companyId }) => companyId === id)?.id ?? '',
    terms,
    currency,
    poRequired: false,
    reminderDays: [7, 14],
    owner,
    prices: [],
    aliases: [],
  }).data;

function workOf({ payment, ...fields }: Agreement, company: PlatformCompany, input: NewCompanyInput): PlatformWork {
  const { id: companyId, name: companyName, owner, ownerUserId, visibility, access } = company;
  const { contract } = input;
  const work = createWorkRecord({
    ...fields,
    type: 'project',
    stage: 'agreement',
    companyId,
    companyName,
    owner,
    ownerUserId,
  });
  const document = contract && {
    id: makeId('doc'),
    workId: work.id,
    companyId,
    name: contract.fileName,
    type: contract.docKind === 'sow' ? 'SOW' : 'Contract',
    date: monthDayLabel(localToday()),
    sharedWith: ['internal'],
  };
  return { ...work, visibility, access, payment, documents: document ? [document] : [] };
}

/** Adds a company to the sample workspace, with its contacts, billing defaults and project. */
export function addSampleCompany(before: PlatformData, input: NewCompanyInput) {
  const { name, type, industry, website, description, owner, ownerUserId } = input;
  const { billingAddress, shippingAddress, visibility, access } = input;
  const { data: added, company } = addCompany(before, {
    name,
    type,
    industry,
    website,
    description,
    owner,
    ownerUserId,
    billingAddress,
    shippingAddress,
    visibility,
    access,
  });
  const data = withProfile(withContacts(added, company.id, input), company, input);
  const agreement = agreementOf(input);
  const work = agreement && workOf(agreement, company, input);
  const lines = agreement?.payment?.items.length;
  return {
    data: work ? addWork(data, work) : data,
    companyId: company.id,
    workId: work?.id,
    notice: lines
      ? `Created ${name} with ${pluralize(lines, 'billing line')} on the work — confirm the plan to create drafts`
      : `Created ${name}`,
  };
}
