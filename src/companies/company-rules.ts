import type { Column } from '../kit/list/columns';
import { type SortState, sortRows } from '../kit/list/sort';
import { matchesQuery } from '../kit/matches-query';
import type { CompanyType, PlatformCompany } from '../state/company';
import { type InvoiceTemplate, paymentTermsLabel } from '../state/invoice-template';
import { ownerDisplayLabel } from '../state/sharing';

/** The note of a contact who gets a copy of each invoice. */
export const COPY_ON_INVOICES = 'Copy on invoices';

/** Stands in place of an empty list of companies if the person's role hides them all. */
export const HIDDEN_COMPANIES = 'Ask an administrator for the View customers permission to see them.';

/** Which companies a list shows. A company that is both client and vendor appears in both lists. */
export type Audience = 'all' | 'clients' | 'vendors';

const TYPE_LABELS: Record<CompanyType, string> = {
  both: 'Client and Vendor',
  supplier: 'Vendor',
  customer: 'Client',
};
export const companyTypeLabel = (type: CompanyType) => TYPE_LABELS[type];

type Typed = Pick<PlatformCompany, 'type'>;
export const isVendor = ({ type }: Typed) => type !== 'customer';
export const isClient = ({ type }: Typed) => type !== 'supplier';
export function isOfAudience(audience: Audience, company: Typed) {
  if (audience === 'all') return true;
  return audience === 'vendors' ? isVendor(company) : isClient(company);
}

/**
 * What a new client has on file until somebody chooses otherwise: the usual template's terms and currency. Other ones
 * would count as chosen for this client, and go before every template.
 */
export const termsOfNewClient = (usual: InvoiceTemplate) => ({
  payment_terms: paymentTermsLabel(usual),
  currency: usual.currency,
});
export type ClientTerms = ReturnType<typeof termsOfNewClient>;

export const isActive = ({ active }: Pick<PlatformCompany, 'active'>) => active !== false;
export const companyStatus = (company: PlatformCompany) => (isActive(company) ? 'active' : 'inactive');
export const companyOwners = ({ owner, access }: PlatformCompany) => ownerDisplayLabel(owner, access, '');

export type CompanyFilters = { search: string; statuses: ('active' | 'inactive')[]; owners: string[] };
export const NO_FILTERS: CompanyFilters = { search: '', statuses: [], owners: [] };

export function matchesFilters(company: PlatformCompany, { search, statuses, owners }: CompanyFilters): boolean {
  if (statuses.length > 0 && !statuses.includes(companyStatus(company))) return false;
  // The owners' label is slow to make for a long list, so it is made only for a filter that reads it.
  if (owners.length === 0 && search === '') return true;
  const owner = companyOwners(company);
  return (
    (owners.length === 0 || owners.includes(owner)) &&
    matchesQuery(search, company.name, owner, company.industry, company.nextAction)
  );
}

/** Sorts companies by a column, or else by last activity. Inactive ones come last, unless the sort is by status. */
export function sortCompanies(
  companies: readonly PlatformCompany[],
  sort: SortState,
  columns: readonly Column<PlatformCompany>[],
): PlatformCompany[] {
  const value = columns.find(({ key }) => key === sort.key)?.value;
  const sorted = sortRows(companies, sort, value ?? (({ lastActivity, id }) => lastActivity || id));
  if (sort.key === 'status') return sorted;
  return [...sorted.filter(isActive), ...sorted.filter((company) => !isActive(company))];
}

/** Turns the placeholder dash into an empty string. */
export const known = (text: string) => (text === '—' ? '' : text);

export const COMPANY_TYPE_OPTIONS = [
  { value: 'customer', label: 'Customer' },
  { value: 'supplier', label: 'Supplier' },
  { value: 'both', label: 'Both' },
] as const;
