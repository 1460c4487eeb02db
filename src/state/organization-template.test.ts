/*
 * Checks how an organization's details merge into an invoice template: an empty name or e-mail
 * falls back to the template, while an empty logo or address field clears the template's value.
 */
import { expect, it } from 'vitest';
import { defaultInvoiceTemplate } from './invoice-template';
import { applyOrganizationToTemplate } from './organization-template';

const template = {
  ...defaultInvoiceTemplate('Lumo', ''),
  companyEmail: 'old@lumo.co',
  companyCity: 'Oslo',
  showLogo: false,
};

it('keeps what the organization does not say, and drops what it has emptied', () => {
  const before = {
    ...template,
    logoUrl: 'old.png',
    companyAddressLine1: '1 Main St',
    companyAddressLine2: 'Floor 2',
    companyState: 'OS',
    companyPostalCode: '0150',
  };
  const address = { addressLine1: '', addressLine2: '', city: '', state: '', postalCode: '', country: '' };
  expect(applyOrganizationToTemplate({ name: 'Lumo AS', email: '', logoUrl: '', ...address }, before)).toEqual({
    ...template,
    senderName: 'Lumo AS',
    companyCity: '',
    companyCountry: '',
  });
  // Fields absent from the record are undefined, so the template's city stays, while a non-empty
  // logo and street each switch their own display flag on.
  expect(applyOrganizationToTemplate({ logoUrl: 'new.png', addressLine1: '1 Main St' }, template)).toMatchObject({
    companyCity: 'Oslo',
    showLogo: true,
    showCompanyAddress: true,
  });
});
