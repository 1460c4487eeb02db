import { Hono } from 'hono';
import type { OrganizationRecord } from '../../src/lib/requests/organization-api.ts';
import { kept } from '../data/kept.ts';
import type { Organization } from '../data/people.ts';
import { demand } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { type Env, invalid, read, refuse } from '../routing/answers.ts';
import { type Fields, readChanges } from '../routing/changes.ts';
import type { Call } from '../routing/records.ts';
import { verificationOf } from '../sign-in/verification.ts';

type Profile = OrganizationRecord & { require_mfa?: boolean };

const GRACE = 14 * 86_400_000;

const FIELDS: Fields<Profile> = {
  require_mfa: 'boolean',
  name: 'string',
  website: 'string',
  industry: 'string',
  timezone: 'string',
  phone: 'string',
  email: 'string',
  logo_url: 'string',
  address: 'string',
  address_line1: 'string',
  address_line2: 'string',
  city: 'string',
  state: 'string',
  postal_code: 'string',
  country: 'string',
  onboarding_completed: 'boolean',
};

const profileOf = kept(
  ({ established }: Organization): Omit<Profile, 'name'> => ({
    ...(established && {
      industry: 'Design',
      timezone: 'Eastern Time (GMT-5)',
      email: 'hello@studio.example',
      phone: '(207) 555-0100',
      address_line1: '12 Harbour Street',
      city: 'Portland',
      state: 'ME',
      postal_code: '04101',
      country: 'US',
    }),
    onboarding_completed: Boolean(established),
    require_mfa: false,
  }),
);
const answer = (organization: Organization) => ({ ...profileOf(organization), name: organization.name });

const demandAdministrator = (c: Call) => demand(c, 'manage_settings', 'change the organization');

function requireTwoStep({ members }: Organization, isRequired: boolean) {
  for (const member of members.keys()) {
    const verification = verificationOf(member);
    verification.requiredFrom = isRequired ? (verification.requiredFrom ?? Date.now() + GRACE) : undefined;
  }
}

export const organization = new Hono<Env>()
  .get('/organization', (c) => c.json(answer(c.var.organization)))
  .patch('/organization', async (c) => {
    demandAdministrator(c);
    const { organization } = c.var;
    const { name, ...profile } = await readChanges<Profile>(c, FIELDS);
    organization.name = name ?? organization.name;
    Object.assign(profileOf(organization), profile);
    if (profile.require_mfa !== undefined) requireTwoStep(organization, profile.require_mfa);
    return c.json(answer(organization));
  })
  .delete('/organization', (c) => {
    demandAdministrator(c);
    const { organization, people } = c.var;
    people.organizations.delete(organization.id);
    return c.body(null, 204);
  })
  /** Pretends to read a website, and stores nothing. An address that ends in .invalid can't be reached. */
  .post('/organization/extract', async (c) => {
    demandAdministrator(c);
    const { organization } = c.var;
    const { website } = await read(c, { website: 'string' });
    const domain = /^(?:https:\/\/)?(?:www\.)?([\w-]+(?:\.[\w-]+)+)(?:\/|$)/.exec(website.trim())?.[1];
    if (!domain) return refuse(400, 'This is not a public https address.');
    const found = !domain.endsWith('.invalid');
    return c.json({
      ...answer(organization),
      website: `https://${domain}`,
      ...(found && { email: `hello@${domain}`, industry: 'Consulting', phone: '(207) 555-0101' }),
      extract_status: found ? null : 'fetch_failed',
    });
  })
  .post('/organization/logo', async (c) => {
    demandAdministrator(c);
    const { file_id } = await read(c, { file_id: 'number' });
    const file = businessOf(c.var.organization).files.find(({ id, purpose }) => id === file_id && purpose === 'logo');
    if (!file) return refuse(404, 'This file does not exist any more.');
    const base64 = Buffer.from(file.bytes).toString('base64');
    profileOf(c.var.organization).logo_url = `data:${file.content_type};base64,${base64}`;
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
