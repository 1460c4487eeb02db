import { Hono } from 'hono';
import type { VendorBillSchedule, VendorInviteResult, VendorPresence } from '../../../src/companies/vendor-api.ts';
import type { VendorCompliance } from '../../../src/companies/vendor-compliance.ts';
import { type Business, type Company, contactOf, sumOf } from '../../data/business.ts';
import { askedRole, demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { filesOf } from '../../files/store.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { mail } from '../team/invitations.ts';
import { findCompany, listedCompanies } from './companies.ts';

export const NEC_THRESHOLD = 600;
const SLOTS = [
  { id: 'w9', label: 'W-9', required: true, has_template: true },
  { id: 'insurance_certificate', label: 'Certificate of insurance', required: true, has_template: false },
  { id: 'business_license', label: 'Business license', required: false, has_template: false },
  { id: 'vendor_agreement', label: 'Vendor agreement', required: false, has_template: false },
];

/** What a vendor was paid in a year. A bill counts in the year of its payment, whenever it was due. */
export function paidIn({ bills }: Business, vendorId: number, year: number) {
  const paid = bills.filter(({ supplier_id, paid_on }) => supplier_id === vendorId && paid_on?.startsWith(`${year}`));
  return sumOf(paid.flatMap(({ lines }) => lines));
}

/** A vendor's document checklist. Only contractors have to provide documents. */
function complianceOf(c: Call, { id, track_1099 }: Company): VendorCompliance {
  const business = businessOf(c.var.organization);
  const files = filesOf(business, 'company', id);
  const year = new Date().getFullYear();
  const nec_paid_ytd = paidIn(business, id, year);
  const slots = SLOTS.map((slot) => {
    const file_id = files.find(({ document_kind }) => document_kind === slot.id)?.id ?? null;
    return { ...slot, file_id, status: file_id ? 'on_file' : 'missing' };
  });
  const missing = track_1099 ? slots.filter(({ file_id }) => !file_id) : [];
  return {
    slots,
    required_missing: missing.filter(({ required }) => required).map((slot) => slot.id),
    recommended_missing: missing.filter(({ required }) => !required).length,
    nec_eligible: nec_paid_ytd >= NEC_THRESHOLD,
    nec_paid_ytd,
    nec_year: year,
    nec_threshold: NEC_THRESHOLD,
  };
}

/** Whoever can open a company can read its vendor side, such as a member at a client that also supplies. */
function findVendor(c: Call) {
  const company = findCompany(c);
  return company.type === 'customer' ? refuse(404, 'This company is not a vendor.') : company;
}

export const vendors = new Hono<Env>()
  .get('/companies/vendor-compliance-summary', (c) => {
    const contractors = listedCompanies(c).filter(({ track_1099 }) => track_1099);
    return c.json(
      contractors.map((company) => {
        const { slots, nec_eligible } = complianceOf(c, company);
        const checklist_filled = slots.filter(({ status }) => status === 'on_file').length;
        return {
          company_id: company.id,
          checklist_filled,
          checklist_total: slots.length,
          checklist_status: `${checklist_filled} of ${slots.length}`,
          nec_status: nec_eligible ? 'Needed' : 'Not needed',
        };
      }),
    );
  })
  .get('/companies/:id{\\d+}/compliance', (c) => c.json(complianceOf(c, findVendor(c))))
  .get('/companies/:id{\\d+}/vendor-presence', (c) => {
    const email = contactOf(businessOf(c.var.organization), findVendor(c).id)?.email ?? '';
    const { members } = c.var.organization;
    const member = [...members.keys()].find((person) => person.email === email);
    return c.json({
      email,
      on_team: member !== undefined,
      signed_in: member?.seenAt !== undefined,
      on_platform: c.var.people.knows(email),
      role: member && members.get(member),
    } satisfies VendorPresence);
  })
  .post('/companies/:id{\\d+}/vendor-invite', async (c) => {
    const vendor = findVendor(c);
    demand(c, 'manage_companies', 'invite vendors');
    const { role_id } = await read(c, {}, { role_id: 'number' });
    const role = role_id === undefined ? 'Vendor' : askedRole(c.var.organization, role_id).name;
    if (role !== 'Vendor') demand(c, 'manage_users_roles', 'invite teammates');
    const { people, organization } = c.var;
    const contact = contactOf(businessOf(organization), vendor.id);
    if (!contact?.email) return refuse(422, 'Add a contact with an e-mail address first.');
    const isNew = !people.knows(contact.email);
    const person = isNew ? people.add(contact.email, contact.name, true) : people.find(contact.email);
    if (organization.members.has(person)) {
      return c.json({ already_member: true, email_sent: false } satisfies VendorInviteResult);
    }
    organization.members.set(person, role);
    const { email_sent, setup_link } = mail(c, person, isNew);
    return c.json({ already_member: false, email_sent, setup_link } satisfies VendorInviteResult);
  })
  .get('/companies/:id{\\d+}/bill-schedule', (c) => {
    const never: VendorBillSchedule = { active: false, day_of_month: 1, last_sent_on: null };
    const vendor = findVendor(c);
    return c.json(businessOf(c.var.organization).billSchedules.get(vendor.id) ?? never);
  })
  .put('/companies/:id{\\d+}/bill-schedule', async (c) => {
    const vendor = findVendor(c);
    demand(c, 'manage_companies', 'change monthly bills');
    const { active, day_of_month } = await read(c, { active: 'boolean', day_of_month: 'number' });
    if (!(day_of_month >= 1 && day_of_month <= 28)) invalid('day_of_month', 'Input should be from 1 to 28');
    const { billSchedules } = businessOf(c.var.organization);
    const last_sent_on = billSchedules.get(vendor.id)?.last_sent_on ?? null;
    const schedule: VendorBillSchedule = { active, day_of_month, last_sent_on };
    billSchedules.set(vendor.id, schedule);
    return c.json(schedule);
  });
