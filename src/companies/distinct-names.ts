import { searchForm } from '../kit/matches-query';
import { joinParts } from '../lib/formats/names';
import { addressLines } from '../records/address/address-lines';
import type { Address } from '../state/company';

export type NamedCompany = { name: string; emails?: string[]; billingAddress?: Address };

function addToRepeatedNames<Company extends NamedCompany>(
  companies: readonly Company[],
  detailOf: (company: NamedCompany) => string | undefined,
): readonly Company[] {
  const plain = ({ name }: NamedCompany) => searchForm(name.trim());
  const seen = new Set<string>();
  const repeated = new Set<string>();
  for (const name of companies.map(plain)) {
    if (seen.has(name)) repeated.add(name);
    seen.add(name);
  }
  return companies.map((company) =>
    repeated.has(plain(company)) ? { ...company, name: joinParts([company.name, detailOf(company)]) } : company,
  );
}

/**
 * Tells companies of one name apart in a list to choose from, or people would pay or bill the wrong one: by e-mail
 * address, and where that leaves them alike, by billing address.
 */
export function withDistinctNames<Company extends NamedCompany>(companies: readonly Company[]) {
  const withEmails = addToRepeatedNames(companies, ({ emails }) => emails?.[0]);
  return addToRepeatedNames(withEmails, ({ billingAddress }) => addressLines(billingAddress).join(', '));
}
