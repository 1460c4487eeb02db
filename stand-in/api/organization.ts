import { Hono } from 'hono';
import type { OrganizationRecord } from '../../src/lib/requests/organization-api.ts';
import { kept } from '../data/kept.ts';
import type { Organization } from '../data/people.ts';
import { demand } from '../data/rights.ts';
import { type Env, invalid, read } from '../routing/answers.ts';
import { type Fields, readChanges } from '../routing/changes.ts';
import type { Call } from '../routing/records.ts';

const FIELDS: Fields<OrganizationRecord> = {
  ...{ name: 'string', website: 'string', industry: 'string', timezone: 'string', phone: 'string', email: 'string' },
  ...{ logo_url: 'string', address: 'string', address_line1: 'string', address_line2: 'string', city: 'string' },
  ...{ state: 'string', postal_code: 'string', country: 'string', onboarding_completed: 'boolean' },
};

const profileOf = kept(
  ({ established }: Organization): Omit<OrganizationRecord, 'name'> => ({
    ...(established && {
      industry: 'Design',
      timezone: 'America/New_York',
      email: 'hello@studio.example',
      phone: '(207) 555-0100',
      address_line1: '12 Harbour Street',
      city: 'Portland',
      state: 'ME',
      postal_code: '04101',
      country: 'US',
    }),
    onboarding_completed: true,
  }),
);
const answer = (organization: Organization) => ({ ...profileOf(organization), name: organization.name });

const demandAdministrator = (c: Call) => demand(c, 'manage_settings', 'change the organization');

export const organization = new Hono<Env>()
  .get('/organization', (c) => c.json(answer(c.var.organization)))
  .patch('/organization', async (c) => {
    demandAdministrator(c);
    const { organization } = c.var;
    const { name, ...profile } = await readChanges<OrganizationRecord>(c, FIELDS);
    organization.name = name ?? organization.name;
    Object.assign(profileOf(organization), profile);
    return c.json(answer(organization));
  })
  .delete('/organization', (c) => {
    demandAdministrator(c);
    const { organization, people } = c.var;
    people.organizations.delete(organization.id);
    return c.body(null, 204);
  })
  /** Pretends to read a website. Any address that looks valid succeeds. */
  .post('/organization/extract', async (c) => {
    demandAdministrator(c);
    const { organization } = c.var;
    const { website } = await read(c, { website: 'string' });
    const found = /^(https?:\/\/)?[\w-]+(\.[\w-]+)+/.test(website);
    const profile = profileOf(organization);
    if (found) Object.assign(profile, { website, industry: 'Consulting', phone: '(207) 555-0101' });
    profile.extract_status = found ? null : 'fetch_failed';
    return c.json(answer(organization));
  })
  .post('/organization/logo', async (c) => {
    demandAdministrator(c);
    await read(c, { file_id: 'number' });
    profileOf(c.var.organization).logo_url = '/app-icon-192.png';
    return c.json(answer(c.var.organization));
  })
  .delete('/organization/logo', (c) => {
    demandAdministrator(c);
    profileOf(c.var.organization).logo_url = null;
    return c.body(null, 204);
  });

/** Creates an organization. Open also to a person who belongs to none. */
export const organizations = new Hono<Env>().post('/organizations', async (c) => {
  const { name } = await read(c, { name: 'string' });
  if (!name.trim()) invalid('name', 'Value error, an organization needs a name');
  const { id } = c.var.people.found(name, c.var.person);
  return c.json({ id, name }, 201);
});
