import type { Address } from '../../state/company';

export type AddressKind = 'billing' | 'shipping';
type Part = 'line1' | 'line2' | 'city' | 'state' | 'postal_code' | 'country';
/** API records hold both addresses as flat, prefixed fields, such as `billing_postal_code`. */
export type ApiAddressFields = { [Field in `${AddressKind}_${Part}`]?: string | null };

export function addressFromApi(record: ApiAddressFields, kind: AddressKind): Address | undefined {
  const part = (name: Part) => record[`${kind}_${name}`] ?? '';
  const address = {
    line1: part('line1'),
    line2: part('line2') || undefined,
    city: part('city'),
    state: part('state'),
    postalCode: part('postal_code'),
    country: part('country'),
  };
  return Object.values(address).some(Boolean) ? address : undefined;
}

/** A missing address yields no fields, so that saving leaves the stored address unchanged. */
export const addressToApi = (kind: AddressKind, address?: Address): ApiAddressFields =>
  address
    ? {
        [`${kind}_line1`]: address.line1,
        [`${kind}_line2`]: address.line2 ?? '',
        [`${kind}_city`]: address.city,
        [`${kind}_state`]: address.state,
        [`${kind}_postal_code`]: address.postalCode,
        [`${kind}_country`]: address.country,
      }
    : {};

/** The form values for a company without an address. */
export const BLANK_COMPANY_ADDRESS: Address = { line1: '', city: '', state: '', postalCode: '', country: '' };
export const emptyAddress = (): Address => ({ ...BLANK_COMPANY_ADDRESS, line2: '', country: 'US' });

export const trimAddress = ({ line1, line2, city, state, postalCode, country }: Address): Address => ({
  line1: line1.trim(),
  line2: line2?.trim() || undefined,
  city: city.trim(),
  state: state.trim(),
  postalCode: postalCode.trim(),
  country: country.trim() || 'US',
});

/** Trims an edited address for saving. An address with neither street nor city counts as none. */
export const normalizeAddress = (address: Address) =>
  address.line1.trim() || address.city.trim() ? trimAddress(address) : undefined;
