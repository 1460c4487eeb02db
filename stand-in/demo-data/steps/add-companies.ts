/*
 * Creates a company and its contacts from each row of COMPANIES, and hands the companies back
 * under their row keys for later steps.
 */
import type { Business, Company } from '../../data/business.ts';
import { COMPANIES } from '../companies.ts';
import { mapRows, owned, type Team } from '../team.ts';

export const addCompanies = (business: Business, team: Team) =>
  mapRows(COMPANIES, (row, key) => {
    const [line1, city, state, postal_code] = row.address;
    const company: Company = {
      ...owned(business, team, row.owner, row.onlyFor),
      name: row.name,
      type: row.type,
      industry: row.industry,
      website: `https://${row.at}`,
      payment_terms: `Net ${row.net}`,
      currency: 'USD',
      active: !row.inactive,
      track_1099: Boolean(row.contractor),
      billing_line1: line1,
      billing_city: city,
      billing_state: state,
      billing_postal_code: postal_code,
      billing_country: 'US',
    };
    business.companies.push(company);
    for (const [name, job_title, ...roles] of row.people) {
      // The member with the vendor role is this company's contact, and so sees its bills.
      const isMember = key === 'moreau' && team.vendor !== team.founder;
      // The phone number counts the contacts added so far: the first ends in 0110, the next in
      // 0111. Up to 90 contacts stay within the 555-01xx numbers set aside for fiction. The
      // made-up e-mail address is the lower-case first name at the company's domain.
      business.contacts.push({
        id: business.nextId(),
        company_id: company.id,
        name,
        email: isMember ? team.vendor.email : `${name.split(' ')[0]?.toLowerCase()}@${row.at}`,
        phone: `(207) 555-0${110 + business.contacts.length}`,
        job_title,
        roles,
      });
    }
    return company;
  });
