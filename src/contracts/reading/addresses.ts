import type { Address } from '../../state/company';
import type { ContractDraft } from '../contract-draft';
import { matches, oneLine, pattern } from './text';

const DESIGNATOR = /Suite|Ste|Apt|Apartment|Unit|Floor|Fl|Bldg|Building|Room|Rm/;
const STREET_TYPE =
  /Street|Avenue|Boulevard|Drive|Court|Place|Parkway|Highway|Trail|Circle|Point|Lane|Road|Way|Blvd|Pkwy|Ave|Hwy|Cir|Ctr|St|Rd|Dr|Ln|Ct|Pl|Trl/;
const STREET = pattern`\d{1,6}(?:\s+[a-z\d.'#-]+){1,7}\s${STREET_TYPE}\.?`;
// No letter may follow the designator, or "12 West Flagler" would end in floor "agler".
const UNIT = pattern`(?:${DESIGNATOR}(?![a-z])|#)\.?\s*(?:#\s*)?[a-z\d-]+`;
const GAP = /(?:\s*,)?\s+/;
const UNIT_ADDRESS = pattern`(${STREET})${GAP}(${UNIT})${GAP}([a-z][a-z .'-]{0,40}?)\s*,\s*([a-z]{2})\s+(\d{5}(?:-\d{4})?)`;
const TRAILING_UNIT = pattern`(?: ?, ?| )(${UNIT})$`;

function* unitAddresses(text: string): Generator<Address, undefined> {
  const flowing = text.split(/[\r\n]+/).map((line) => line.trim());
  for (const found of matches(flowing.join(' '), UNIT_ADDRESS)) {
    const [line1 = '', line2, city = '', state = '', postalCode = ''] = found.slice(1).map(oneLine);
    if (/^(?:or|and|the)$/i.test(city)) continue;
    yield { line1, line2, city, state: state.toUpperCase(), postalCode, country: 'US' };
  }
}

/** The first US street address with a suite, floor or other unit. */
export const findUnitAddress = (text: string) => unitAddresses(text).next().value;

const oneBeginsOther = (one: string, other: string) =>
  Boolean(one && other) && (one.startsWith(other) || other.startsWith(one));
const lettersAndDigits = (text: string) => text.toLowerCase().replace(/[^a-z\d]/g, '');
const loosely = (text = '') => oneLine(text.toLowerCase().replaceAll('.', ''));

function splitUnit(line1: string): { street: string; unit?: string } {
  const line = oneLine(line1);
  const found = TRAILING_UNIT.exec(line);
  return found ? { street: line.slice(0, found.index).replace(/,$/, ''), unit: found[1] } : { street: line1.trim() };
}

/** Gives the draft's billing address its unit line, from the address itself or from the contract's text. */
export function applyMailingAddress(draft: ContractDraft, text: string): ContractDraft {
  const billing = draft.billingAddress;
  const found = [...unitAddresses(text)];
  if (!billing?.line1) return found[0] ? { ...draft, billingAddress: found[0] } : draft;

  const { street, unit } = splitUnit(billing.line1);
  const plainStreet = lettersAndDigits(street || billing.line1);
  const city = billing.city.trim();
  const match = found.find(
    (address) =>
      address.city.toLowerCase() === city.toLowerCase() &&
      address.postalCode === billing.postalCode.trim() &&
      oneBeginsOther(lettersAndDigits(address.line1), plainStreet),
  );
  const line2 = billing.line2?.trim() || unit || match?.line2;
  if (!line2) return draft;
  const billingAddress = {
    line1: street || match?.line1 || billing.line1,
    line2,
    city: billing.city,
    state: billing.state || match?.state || '',
    postalCode: billing.postalCode,
    country: billing.country || 'US',
  };
  return { ...draft, billingAddress };
}

const agreeIn = (parts: (keyof Address)[], one: Address | undefined, other: Address) =>
  parts.every((part) => (one?.[part] ?? '') === other[part]);

/** How a company's addresses change for a contract's unit address. Shipping follows unless it is somewhere else. */
export function addressesAfterContract(
  currentBilling: Address | undefined,
  currentShipping: Address | undefined,
  contract: Address,
): { billing: Address; shipping?: Address } | undefined {
  if (!contract.line1 || !contract.line2) return;
  const billing = {
    line1: contract.line1,
    line2: contract.line2,
    city: contract.city || currentBilling?.city || '',
    state: contract.state || currentBilling?.state || '',
    postalCode: contract.postalCode || currentBilling?.postalCode || '',
    country: contract.country || currentBilling?.country || 'US',
  };
  const follows =
    !currentShipping?.line1 ||
    [currentBilling?.line1, billing.line1].some((line) =>
      oneBeginsOther(loosely(currentShipping.line1), loosely(line)),
    );
  const isBillingKept = agreeIn(['line1', 'line2', 'city', 'state', 'postalCode'], currentBilling, billing);
  const isShippingKept = !follows || agreeIn(['line1', 'line2', 'city'], currentShipping, billing);
  if (isBillingKept && isShippingKept) return;
  return follows ? { billing, shipping: billing } : { billing };
}
