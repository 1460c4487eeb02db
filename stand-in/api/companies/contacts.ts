import { Hono } from 'hono';
import type { ContactAnswer } from '../../../src/companies/company-list.ts';
import type { Contact } from '../../data/business.ts';
import { demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, invalid, orNull, refuse } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';
import type { Call } from '../../routing/records.ts';
import { findCompany, listedCompanies } from './companies.ts';

const contactsOf = (c: Call) => businessOf(c.var.organization).contacts;

/** A field without content is sent as null. */
const show = ({ email, roles, ...contact }: Contact): ContactAnswer => ({
  ...contact,
  email: email || null,
  roles: orNull(roles),
});

async function readContact(c: Call) {
  const changes = await readChanges<Contact>(c, {
    name: 'string',
    email: 'string',
    phone: 'string',
    job_title: 'string',
    department: 'string',
    roles: 'list',
    preferred_method: 'string',
    notes: 'string',
  });
  if (changes.email && !/^\S+@\S+$/.test(changes.email)) invalid('email', 'value is not a valid email address');
  return changes;
}

/** Routes for contacts. Whoever may see a company may see its contacts. */
export const contacts = new Hono<Env>()
  .get('/contacts', (c) => {
    const visible = new Set(listedCompanies(c).map(({ id }) => id));
    return c.json(
      contactsOf(c)
        .filter(({ company_id }) => visible.has(company_id))
        .map(show),
    );
  })
  .get('/companies/:id{\\d+}/contacts', (c) => {
    const { id } = findCompany(c);
    return c.json(
      contactsOf(c)
        .filter(({ company_id }) => company_id === id)
        .map(show),
    );
  })
  .post('/companies/:id{\\d+}/contacts', async (c) => {
    const { id: company_id } = findCompany(c);
    demand(c, 'manage_companies', 'add contacts');
    const { name = invalid('name', 'Field required'), email = '', roles = [], ...others } = await readContact(c);
    const contact: Contact = { ...others, id: businessOf(c.var.organization).nextId(), company_id, name, email, roles };
    // Creating a company with an address adds a contact named after that address. The full contact replaces it.
    const contacts = contactsOf(c);
    const bare = contacts.findIndex(
      (one) => one.company_id === company_id && one.email === email && email.startsWith(`${one.name}@`),
    );
    if (bare < 0) contacts.push(contact);
    else contacts[bare] = contact;
    return c.json(show(contact), 201);
  })
  .patch('/contacts/:id{\\d+}', async (c) => {
    const contact = contactsOf(c).find(({ id }) => id === Number(c.req.param('id')));
    if (!contact) return refuse(404, 'This contact does not exist any more.');
    findCompany(c, contact.company_id);
    demand(c, 'manage_companies', 'change contacts');
    return c.json(show(Object.assign(contact, await readContact(c))));
  });
