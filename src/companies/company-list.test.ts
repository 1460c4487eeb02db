/*
 * Checks how API rows become the companies and contacts that the app shows, including the values
 * used for gaps. One full company serves as the sample for the plain reading and for the round
 * trip of its address; the other cases build smaller rows.
 */
import { expect, it } from 'vitest';
import { addressToApi } from '../records/address/address-fields';
import { type ApiCompany, toPlatformCompany, toPlatformContact } from './company-list';

/**
 * Has empty address parts and no shipping fields at all, so both kinds of gap are covered.
 */
const orvik: ApiCompany = {
  id: 4,
  name: 'Orvik',
  type: 'both',
  industry: 'Retail',
  website: 'orvik.co',
  owner_name: 'Ana',
  owner_user_id: 7,
  visibility: 'private',
  access: [{ user_id: 8, name: 'Ben', role: 'Access' }],
  payment_terms: 'Net 45',
  currency: 'EUR',
  billing_line1: '1 Main St',
  billing_line2: '',
  billing_city: 'Oslo',
  billing_state: '',
  billing_postal_code: '0150',
  billing_country: 'Norway',
  can_delete: true,
  active: false,
  track_1099: true,
};

it('reads a company', () => {
  expect(toPlatformCompany(orvik)).toMatchObject({
    id: 'live-4',
    type: 'both',
    industry: 'Retail',
    owner: 'Ana',
    ownerUserId: '7',
    access: [{ userId: '8', name: 'Ben', role: 'Access' }],
    insights: ['Website: orvik.co'],
    paymentTerms: 'Net 45',
    currency: 'EUR',
    billingAddress: { line1: '1 Main St', line2: undefined, city: 'Oslo', postalCode: '0150', country: 'Norway' },
    shippingAddress: undefined,
    canDelete: true,
    active: false,
    isContractor: true,
  });
});

it('fills in what a company does not say', () => {
  const bare = toPlatformCompany({
    id: 4,
    name: 'Orvik',
    type: 'vendor',
    owner_user_id: null,
    shipping_country: 'Norway',
  });
  // "vendor" is not among the types that `companyTypeOf` keeps, so it becomes "customer". A
  // missing `active` counts as active.
  expect(bare).toMatchObject({ type: 'customer', industry: '—', owner: '—', access: [], insights: [], active: true });
  expect(bare).toMatchObject({ paymentTerms: undefined, currency: undefined, ownerUserId: undefined });
  // A country alone is enough to make an address; the other parts become empty text.
  expect(bare.shippingAddress).toEqual({ line1: '', city: '', state: '', postalCode: '', country: 'Norway' });
});

it('sends an address back as it came, and none not at all', () => {
  const { billingAddress } = toPlatformCompany(orvik);
  const sent = addressToApi('billing', billingAddress);
  expect(Object.keys(sent)).toHaveLength(6);
  // The second line was read as undefined but must go back as the empty text it came as, or this
  // match fails.
  expect(orvik).toMatchObject(sent);
  expect(addressToApi('billing', undefined)).toEqual({});
});

// The title comes first, then the first role, then the word "Contact".
it.each([
  ['Buyer', ['Billing'], 'Buyer'],
  ['', ['Billing', 'Primary'], 'Billing'],
  [null, [], 'Contact'],
])('a contact with the title %j and the roles %j is shown as %s', (job_title, roles, role) => {
  const contact = toPlatformContact({
    id: 3,
    company_id: 4,
    name: 'Ira',
    email: 'ira@y.co',
    job_title,
    roles,
    notes: '',
  });
  expect(contact).toMatchObject({ id: 'live-c-3', companyId: 'live-4', role, notes: undefined });
});
