import type { Address } from '../../state/company';
import { trimAddress } from './address-fields';

const essentials = ({ line1, city, state, postalCode }: Address) => [line1, city, state, postalCode];
const filled = (parts: (string | undefined)[]) => parts.flatMap((part) => part?.trim() || []);

/** A second line or a country alone does not make an address. */
export const hasAnyAddressPart = (address?: Address): address is Address =>
  address !== undefined && essentials(address).some((part) => part.trim());

/** Whether addresses of a country need a state and a postal code. A blank country is the United States. */
export const hasStates = (country: string) =>
  /^(?:|usa?|united states(?: of america)?|ca|canada|au|australia)$/i.test(country.replaceAll('.', '').trim());

export const isAddressComplete = ({ line1, city, state, postalCode, country }: Address) =>
  [line1, city, ...(hasStates(country) ? [state, postalCode] : [])].every((part) => part.trim());

/** Trims the address of an invoice's customer for saving. */
export function cleanAddress(address?: Address): Address | undefined {
  return hasAnyAddressPart(address) ? trimAddress({ ...address, country: address.country.toUpperCase() }) : undefined;
}

/** Street, town and country as an envelope shows them. The United States is left out. */
export function envelopeLines({ line1, line2, city, state, postalCode, country }: Address): string[] {
  return filled([
    filled([line1, line2]).join(', '),
    `${filled([city, state]).join(', ')} ${postalCode.trim()}`,
    /^(?:us|usa|united states)$/i.test(country.trim()) ? '' : country,
  ]);
}

export const addressLines = (address?: Address) => (hasAnyAddressPart(address) ? envelopeLines(address) : []);
