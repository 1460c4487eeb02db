/*
 * Lets an organization ask vendors for bills, and lets people start a bill link themselves. create
 * makes the request, registers a link for it and puts it at the top of the list, after which the
 * routes mail the link or hand it back. What a caller sees comes from listed, and resend and
 * cancel look their request up through it. The last route shows the active bill schedules.
 */
import { Hono } from 'hono';
import type { CreatedBillRequest } from '../../../src/bills/bill-request-api.ts';
import type { BillRequest } from '../../../src/bills/bill-request-list.ts';
import { addBillLink } from '../../data/bill-links.ts';
import { contactOf, nameOf } from '../../data/business.ts';
import { demand, may } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { isContactOf } from './bills.ts';

/**
 * The pattern admits only digits, so the `Number` call in find cannot give NaN.
 */
const PATH = '/bills/requests/:id{\\d+}';

/**
 * Requests hold ids only. The names are looked up for each answer and go into a copy, so the
 * stored request stays as it is.
 */
function answer(c: Call, row: BillRequest): BillRequest {
  const { companies, works } = businessOf(c.var.organization);
  return { ...row, company_name: nameOf(companies, row.company_id), work_name: nameOf(works, row.work_id) };
}

/**
 * Without the right to request bills, a person sees only the requests that went to their own
 * address.
 */
const listed = (c: Call) =>
  businessOf(c.var.organization).billRequests.filter(
    ({ email }) => may(c, 'request_bills') || email === c.var.person.email,
  );

function find(c: Call) {
  demand(c, 'request_bills', 'ask vendors for bills');
  const request = listed(c).find(({ id }) => id === Number(c.req.param('id')));
  return request ?? refuse(404, 'This request does not exist any more.');
}

function create(
  c: Call,
  fields: Pick<BillRequest, 'email' | 'purpose' | 'company_id' | 'work_id'>,
  isLogging: boolean,
) {
  const { organization, person: owner } = c.var;
  const business = businessOf(organization);
  // `link` starts empty because its token comes from addBillLink, which needs the request first.
  // The object in the list must be the same one the link holds: the bill link looks for it by
  // identity, and a copy would make the link seem cancelled.
  const request = { ...fields, id: business.nextId(), expired: false, link: '' };
  const token = addBillLink(business, organization.id, { request, owner, isLogging });
  request.link = new URL(`/bill/${token}`, c.req.url).href;
  business.billRequests.unshift(request);
  return { ...answer(c, request), link: request.link, token } satisfies CreatedBillRequest;
}

/**
 * create stores a full URL, and for that the second argument has no effect. It matters only for a
 * relative link.
 */
const mailLink = (c: Call, { email, link }: BillRequest) =>
  c.var.messages.send(email, `${c.var.organization.name} asks for your bill`, new URL(link ?? '', c.req.url).href);

function inviteVendor({ var: { people, organization } }: Call, email: string) {
  const person = people.knows(email) ? people.find(email) : people.add(email, email.split('@')[0] ?? email, true);
  const already_member = organization.members.has(person);
  // Existing members keep the role they have, so inviting an administrator does not turn them into
  // a vendor.
  if (!already_member) organization.members.set(person, 'Vendor');
  return { already_member, invited: !already_member };
}

/** Routes for the requests that ask vendors for a bill. */
export const billRequests = new Hono<Env>()
  .get('/bills/requests', (c) => c.json(listed(c).map((row) => answer(c, row))))
  .post('/bills/requests', async (c) => {
    demand(c, 'request_bills', 'ask vendors for bills');
    const optional = { work_id: 'number', company_id: 'number', invite: 'boolean' } as const;
    const { email, purpose, company_id, work_id, invite } = await read(
      c,
      { email: 'string', purpose: 'string' },
      optional,
    );
    if (!/^\S+@\S+$/.test(email)) invalid('email', 'value is not a valid email address');
    const request = create(c, { email, purpose, company_id, work_id }, false);
    mailLink(c, request);
    // Spreading false or undefined adds nothing, so the two invitation fields appear only when an
    // invitation was asked for.
    return c.json({ ...request, email_sent: true, ...(invite && inviteVendor(c, email)) }, 201);
  })
  .post('/bills/requests/own', async (c) => {
    demand(c, 'manage_bills', 'send bills');
    const { purpose = '', company_id } = await read(c, {}, { purpose: 'string', company_id: 'number' });
    const business = businessOf(c.var.organization);
    const { email } = c.var.person;
    // Without a company in the request, the caller's own contact entry supplies one, and it may be
    // missing too.
    const company = company_id ?? business.contacts.find((contact) => contact.email === email)?.company_id;
    // People who may request bills can name any company. Others must be its contact, which a
    // company found through their own entry already satisfies.
    if (company && !may(c, 'request_bills') && !isContactOf(c, company)) {
      refuse(403, 'You can only send bills of your own company.');
    }
    // `||` also passes over a contact whose address is empty, and the caller's address is used
    // instead.
    const to = (company && contactOf(business, company)?.email) || email;
    // `isLogging` depends on the company sent in the request, not on one found through the
    // caller's contact entry.
    return c.json(create(c, { email: to, purpose, company_id: company }, company_id !== undefined), 201);
  })
  .post(`${PATH}/resend`, (c) => {
    const request = find(c);
    // An expired request makes its link answer 410, so the flag is cleared before the link goes
    // out again.
    request.expired = false;
    mailLink(c, request);
    return c.json({ ...answer(c, request), email_sent: true });
  })
  .post(`${PATH}/cancel`, (c) => {
    const { billRequests } = businessOf(c.var.organization);
    // find refuses an unknown id before `splice` runs, so the index is valid. Taking the request
    // off the list is also what closes its link, as nothing is changed on the link itself.
    billRequests.splice(billRequests.indexOf(find(c)), 1);
    return c.body(null, 204);
  })
  .get('/bills/reminders', (c) => {
    demand(c, 'manage_bills', 'see bills');
    const { billSchedules, companies } = businessOf(c.var.organization);
    // Somebody without the right to request bills gets an empty list here, not a refusal.
    const active = may(c, 'request_bills') ? [...billSchedules].filter(([, schedule]) => schedule.active) : [];
    return c.json(
      active.map(([company_id, { day_of_month, last_sent_on }]) => ({
        company_id,
        company_name: nameOf(companies, company_id),
        day_of_month,
        last_sent_on,
      })),
    );
  });
