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
  const logo = { ...template, logoUrl: 'old.png' };
  expect(applyOrganizationToTemplate({ name: 'Lumo AS', email: '', logoUrl: '', city: '' }, logo)).toEqual({
    ...logo,
    senderName: 'Lumo AS',
    logoUrl: '',
    companyCity: '',
  });
  expect(applyOrganizationToTemplate({ logoUrl: 'new.png', addressLine1: '1 Main St' }, template)).toMatchObject({
    companyCity: 'Oslo',
    showLogo: true,
    showCompanyAddress: true,
  });
});
