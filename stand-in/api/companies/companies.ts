import type { ApiCompany } from '../../../src/companies/company-list.ts';
import type { Company } from '../../data/business.ts';
import { demand, may } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { invalid } from '../../routing/answers.ts';
import { type Fields, readChanges } from '../../routing/changes.ts';
import { type Call, records } from '../../routing/records.ts';

const { routes, find, listed, answer } = records<Company, ApiCompany>({
  path: '/companies',
  noun: 'company',
  all: ({ companies }) => companies,
  see: 'view_companies',
  manage: 'manage_companies',
  isFor: (c, { type, owners }) => type !== 'supplier' || may(c, 'view_bills') || owners.includes(c.var.person),
  isAskedFor: ({ type }, row) => !type || row.type === type || row.type === 'both',
  show: (_, { owners, guests, visibility, ...row }) => ({ ...row, owner_name: owners[0]?.name }),
});
export const findCompany = find;
export const listedCompanies = listed;

const ADDRESS = ['line1', 'line2', 'city', 'state', 'postal_code', 'country'];
const FIELDS: Fields<Company> = {
  name: 'string',
  type: 'string',
  industry: 'string',
  website: 'string',
  payment_terms: 'string',
  currency: 'string',
  active: 'boolean',
  track_1099: 'boolean',
  ...Object.fromEntries(
    ADDRESS.flatMap((part) => [[`billing_${part}`, 'string'] as const, [`shipping_${part}`, 'string'] as const]),
  ),
};

async function readCompany(c: Call) {
  const { owner_user_id, contact_email, ...changes } = await readChanges<
    Company & { owner_user_id: number; contact_email: string }
  >(c, { ...FIELDS, owner_user_id: 'id', contact_email: 'string' });
  if (changes.type !== undefined && !['customer', 'supplier', 'both'].includes(changes.type)) {
    invalid('type', "Input should be 'customer', 'supplier' or 'both'");
  }
  const owner = [...c.var.organization.members.keys()].find(({ id }) => id === owner_user_id);
  if (owner_user_id && !owner) invalid('owner_user_id', 'This person is not a member');
  return { changes: owner ? { ...changes, owners: [owner] } : changes, contact_email };
}

export const companies = routes
  .post('/companies', async (c) => {
    demand(c, 'manage_companies', 'add companies');
    const { changes, contact_email } = await readCompany(c);
    const { name = invalid('name', 'Field required'), type = invalid('type', 'Field required') } = changes;
    const business = businessOf(c.var.organization);
    const company: Company = {
      id: business.nextId(),
      owners: [c.var.person],
      guests: [],
      visibility: 'public',
      ...changes,
      name: name.trim(),
      type,
    };
    business.companies.push(company);
    if (contact_email) {
      business.contacts.push({
        id: business.nextId(),
        company_id: company.id,
        email: contact_email,
        roles: ['Billing'],
        name: contact_email.replace(/@.*/, ''),
      });
    }
    return c.json(answer(c, company), 201);
  })
  .patch('/companies/:id{\\d+}', async (c) => {
    const company = find(c);
    demand(c, 'manage_companies', 'change companies');
    Object.assign(company, (await readCompany(c)).changes);
    return c.json(answer(c, company));
  });
