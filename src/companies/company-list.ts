/*
 * Defines the API's rows for companies and contacts and turns them into the app's own shapes. The
 * list calls fetch sparse answers and fill the gaps through `companyOf` and `contactOf`, so that
 * code after them can rely on a name, an email and a list of roles. The `toPlatform` functions are
 * a separate, later step that callers apply to such a row.
 */
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { type Sparse, withDefaults } from '../lib/sparse';
import { type ApiAddressFields, addressFromApi } from '../records/address/address-fields';
import type { CompanyType, PlatformCompany, PlatformContact } from '../state/company';
import { liveContactId, liveId } from '../state/ids';
import { type ApiSharing, fromApiAccessRecord } from '../state/sharing';

export type ApiCompany = ApiSharing &
  ApiAddressFields & {
    id: number;
    name: string;
    type: string;
    industry?: string | null;
    website?: string | null;
    owner_name?: string | null;
    payment_terms?: string | null;
    currency?: string | null;
    /** A company without this field is active. */
    active?: boolean | null;
    track_1099?: boolean | null;
  };

export type ApiContact = {
  id: number;
  company_id: number;
  name: string;
  email: string;
  phone?: string | null;
  job_title?: string | null;
  department?: string | null;
  roles: string[];
  preferred_method?: string | null;
  notes?: string | null;
};

/**
 * The named fields may be missing from an answer; `contactOf` must run before the row is used as
 * an `ApiContact`.
 */
export type ContactAnswer = Sparse<ApiContact, 'name' | 'email' | 'roles'>;
export const contactOf = (answer: ContactAnswer): ApiContact =>
  withDefaults(answer, { name: '', email: '', roles: [] });

export type CompanyAnswer = Sparse<ApiCompany, 'name'>;
export const companyOf = (answer: CompanyAnswer): ApiCompany => withDefaults(answer, { name: '' });

/**
 * An unknown type is not an error: "vendor", for example, gives "customer".
 */
export const companyTypeOf = (type: string): CompanyType =>
  type === 'supplier' || type === 'both' ? type : 'customer';

/**
 * The money and work figures start at 0 because the row carries none. Empty text counts as missing
 * here: `||` gives a dash for the industry and owner, and undefined for website, terms and
 * currency. Only an explicit false makes a company inactive, so null leaves it active, while a
 * null `track_1099` means no contractor.
 */
export const toPlatformCompany = (row: ApiCompany): PlatformCompany => ({
  ...fromApiAccessRecord(row),
  id: liveId(row.id),
  name: row.name,
  type: companyTypeOf(row.type),
  industry: row.industry || '—',
  owner: row.owner_name || '—',
  openWork: 0,
  totalRevenue: 0,
  outstandingAr: 0,
  overdueAmount: 0,
  openPos: 0,
  totalSpend: 0,
  outstandingAp: 0,
  lastActivity: '—',
  nextAction: 'Add a contact or create an invoice',
  insights: row.website ? [`Website: ${row.website}`] : [],
  website: row.website || undefined,
  paymentTerms: row.payment_terms || undefined,
  currency: row.currency || undefined,
  billingAddress: addressFromApi(row, 'billing'),
  shippingAddress: addressFromApi(row, 'shipping'),
  active: row.active !== false,
  isContractor: Boolean(row.track_1099),
});

/**
 * An empty title is passed over for `role` by `||` but kept in `jobTitle` by `??`: with the roles
 * Billing and Primary, `role` is "Billing" and `jobTitle` stays empty.
 */
export const toPlatformContact = (row: ApiContact): PlatformContact => ({
  id: liveContactId(row.id),
  companyId: liveId(row.company_id),
  name: row.name,
  email: row.email,
  role: row.job_title || row.roles[0] || 'Contact',
  phone: row.phone ?? undefined,
  jobTitle: row.job_title ?? undefined,
  department: row.department ?? undefined,
  preferredMethod: row.preferred_method ?? undefined,
  roles: row.roles,
  notes: row.notes || undefined,
});

/**
 * Without a type, the request has no filter and asks for companies of every type.
 */
export const listCompanies = async (getToken: TokenGetter, type?: CompanyType) =>
  (await apiGet<CompanyAnswer[]>(type ? `/companies?type=${type}` : '/companies', getToken)).map(companyOf);
export const listAllContacts = async (getToken: TokenGetter) =>
  (await apiGet<ContactAnswer[]>('/contacts', getToken)).map(contactOf);
