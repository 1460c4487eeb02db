import { hasAnyAddressPart } from '../../records/address/address-lines';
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

const BEFORE_ROAD_NUMBER = pattern`^(?:${STREET_TYPE}|Route|Rte|US|[NS]?[EW]|[NS]|North|South|East|West)\.?$`;

/**
 * Drops what stands before the house number: in "2027 Corvane Brewing 40 Mill Road", that is the end of the line above.
 * In "200 Highway 1 Service Road" and "20 W 8 Mile Road", the later number belongs to the road's name.
 */
function fromHouseNumber(street: string) {
  const words = street.split(' ');
  const start = words.findLastIndex(
    (word, at) => /^\d+$/.test(word) && at < words.length - 2 && !BEFORE_ROAD_NUMBER.test(words[at - 1] ?? ''),
  );
  return words.slice(start).join(' ');
}

function* unitAddresses(text: string): Generator<Address, undefined> {
  const flowing = text.split(/[\r\n]+/).map((line) => line.trim());
  for (const found of matches(flowing.join(' '), UNIT_ADDRESS)) {
    const [line1 = '', line2, city = '', state = '', postalCode = ''] = found.slice(1).map(oneLine);
    if (/^(?:or|and|the)$/i.test(city)) continue;
    yield { line1: fromHouseNumber(line1), line2, city, state: state.toUpperCase(), postalCode, country: 'US' };
  }
}

/** The first word that says what a document is. A certificate or a licence shows the address of whoever issued it. */
const KIND = /\b(?:(certificate|licen[cs]e(?!\s+agreement))|agreement|contract|statement of work)\b/i;

/** The US street addresses with a suite, floor or other unit that a contract shows. */
export const contractAddresses = (text: string, fileName = '') =>
  KIND.exec(`${fileName.replace(/[_-]/g, ' ')}\n${text}`)?.[1] ? [] : [...unitAddresses(text)];

const oneBeginsOther = (one: string, other: string) =>
  Boolean(one && other) && (one.startsWith(other) || other.startsWith(one));
const lettersAndDigits = (text: string) => text.toLowerCase().replace(/[^a-z\d]/g, '');

/** The one address that a contract shows. Of several, nobody can tell which is that of the person's own firm. */
const onlyAddress = ([first, ...others]: Address[]) =>
  others.some(({ line1 }) => !oneBeginsOther(lettersAndDigits(line1), lettersAndDigits(first?.line1 ?? '')))
    ? undefined
    : first;

function splitUnit(line1: string): { street: string; unit?: string } {
  const line = oneLine(line1);
  const found = TRAILING_UNIT.exec(line);
  return found ? { street: line.slice(0, found.index).replace(/,$/, ''), unit: found[1] } : { street: line1.trim() };
}

/** Gives the draft's billing address its unit line, from the address itself or from the contract's text. */
export function applyMailingAddress(draft: ContractDraft, text: string): ContractDraft {
  const billing = draft.billingAddress;
  const found = contractAddresses(text);
  if (!billing?.line1) {
    const only = onlyAddress(found);
    return only ? { ...draft, billingAddress: only } : draft;
  }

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

/** An address that a contract completes: the unit is missing, and the contract names the same street with one. */
function withUnit(address: Address | undefined, found: Address[]): Address | undefined {
  if (!address?.line1.trim() || address.line2?.trim() || splitUnit(address.line1).unit) return undefined;
  const same = found.find(
    (one) =>
      oneBeginsOther(lettersAndDigits(one.line1), lettersAndDigits(address.line1)) &&
      (['city', 'postalCode'] as const).every(
        (part) => !address[part].trim() || lettersAndDigits(address[part]) === lettersAndDigits(one[part]),
      ),
  );
  return same && { ...address, line2: same.line2 };
}

/**
 * The addresses of a company that a contract changes. It fills them while the company has no billing address, and adds
 * a missing unit. Any other address in a contract may be that of another party, such as the person's own firm.
 */
export function addressesAfterContract(
  billing: Address | undefined,
  shipping: Address | undefined,
  found: Address[],
): { billing?: Address; shipping?: Address } {
  if (hasAnyAddressPart(billing)) return { billing: withUnit(billing, found), shipping: withUnit(shipping, found) };
  const only = onlyAddress(found);
  return { billing: only, shipping: hasAnyAddressPart(shipping) ? undefined : only };
}
