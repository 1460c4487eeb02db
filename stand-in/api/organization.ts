import { Hono } from 'hono';
import { type Env, invalid, read, refuse } from '../answers.ts';
import { kept } from '../kept.ts';
import type { Organization, Person } from '../people.ts';

const TEXTS = [
  'name',
  'website',
  'industry',
  'timezone',
  'phone',
  'email',
  'logo_url',
  'address',
  'address_line1',
  'address_line2',
  'city',
  'state',
  'postal_code',
  'country',
] as const;
type Profile = Partial<Record<(typeof TEXTS)[number], string | null>> & {
  onboarding_completed: boolean;
  extract_status?: string;
};

const profileOf = kept(
  (_: Organization): Profile => ({
    industry: 'Design',
    timezone: 'America/New_York',
    email: 'hello@studio.example',
    phone: '(207) 555-0100',
    address_line1: '12 Harbour Street',
    city: 'Portland',
    state: 'ME',
    postal_code: '04101',
    country: 'US',
    onboarding_completed: true,
  }),
);
const answer = (organization: Organization) => ({ ...profileOf(organization), name: organization.name });

function demandAdministrator({ members }: Organization, person: Person) {
  if (members.get(person) !== 'Administrator') refuse(403, 'Only an administrator can change the organization.');
}

export const organization = new Hono<Env>()
  .get('/organization', (c) => c.json(answer(c.var.organization)))
  .patch('/organization', async (c) => {
    const { organization, person } = c.var;
    demandAdministrator(organization, person);
    const body = await c.req.json<Partial<Profile>>();
    for (const field of TEXTS) {
      if (field in body && body[field] !== null && typeof body[field] !== 'string') {
        invalid(field, 'Input should be a valid string');
      }
    }
    const { name, ...profile } = body;
    if (name?.trim() === '') invalid('name', 'Value error, an organization needs a name');
    organization.name = name ?? organization.name;
    Object.assign(profileOf(organization), profile);
    return c.json(answer(organization));
  })
  .delete('/organization', (c) => {
    const { organization, person, people } = c.var;
    demandAdministrator(organization, person);
    people.organizations.delete(organization.id);
    return c.body(null, 204);
  })
  /** A website can be read when its address looks like one. */
  .post('/organization/extract', async (c) => {
    const { organization, person } = c.var;
    demandAdministrator(organization, person);
    const { website } = await read(c, { website: 'string' });
    const found = /^(https?:\/\/)?[\w-]+(\.[\w-]+)+/.test(website);
    const profile = profileOf(organization);
    if (found) Object.assign(profile, { website, industry: 'Consulting', phone: '(207) 555-0101' });
    profile.extract_status = found ? undefined : 'fetch_failed';
    return c.json(answer(organization));
  })
  .post('/organization/logo', async (c) => {
    demandAdministrator(c.var.organization, c.var.person);
    await read(c, { file_id: 'number' });
    profileOf(c.var.organization).logo_url = '/app-icon-192.png';
    return c.json(answer(c.var.organization));
  })
  .delete('/organization/logo', (c) => {
    demandAdministrator(c.var.organization, c.var.person);
    profileOf(c.var.organization).logo_url = null;
    return c.body(null, 204);
  });

/** Also for a person who has no organization left. */
export const organizations = new Hono<Env>().post('/organizations', async (c) => {
  const { name } = await read(c, { name: 'string' });
  if (!name.trim()) invalid('name', 'Value error, an organization needs a name');
  const { id } = c.var.people.found(name, c.var.person);
  return c.json({ id, name }, 201);
});
