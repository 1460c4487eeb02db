import type { OrganizationProfile } from '../lib/requests/organization-api';
import type { PlatformData } from './data';
import type { InvoiceTemplate } from './invoice-template';

/** The invoice template with the organization's details as its sender. */
export const applyOrganizationToTemplate = (
  organization: OrganizationProfile,
  template: InvoiceTemplate,
): InvoiceTemplate => ({
  ...template,
  senderName: organization.name || template.senderName,
  companyWebsite: organization.website || template.companyWebsite,
  companyEmail: organization.email || template.companyEmail,
  companyPhone: organization.phone || template.companyPhone,
  // An empty string overrides the template too, so that a removed logo or street disappears from invoices.
  logoUrl: organization.logoUrl ?? template.logoUrl,
  companyAddressLine1: organization.addressLine1 ?? template.companyAddressLine1,
  companyAddressLine2: organization.addressLine2 ?? template.companyAddressLine2,
  companyCity: organization.city ?? template.companyCity,
  companyState: organization.state ?? template.companyState,
  companyPostalCode: organization.postalCode ?? template.companyPostalCode,
  companyCountry: organization.country ?? template.companyCountry,
  showLogo: Boolean(organization.logoUrl) || template.showLogo,
  showCompanyAddress: Boolean(organization.addressLine1) || template.showCompanyAddress,
});

/** The template with the organization's present name and logo. What the template hides stays hidden. */
export const withSender = ({ name, logoUrl }: OrganizationProfile, template: InvoiceTemplate): InvoiceTemplate => ({
  ...template,
  senderName: name || template.senderName,
  logoUrl,
});

/**
 * Takes a new organization record, also as the sender of invoices. A logo or an address that the template hides shows
 * only if it is the organization's first one: the record is read again many times.
 */
export const withOrganization =
  (organization: OrganizationProfile) =>
  (data: PlatformData): PlatformData => {
    const { organization: before, invoiceTemplate: template } = data;
    const invoiceTemplate = applyOrganizationToTemplate(organization, template);
    if (before.logoUrl) invoiceTemplate.showLogo = template.showLogo;
    if (before.addressLine1) invoiceTemplate.showCompanyAddress = template.showCompanyAddress;
    return { ...data, organization, invoiceTemplate };
  };
