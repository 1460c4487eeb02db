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

/** The US street addresses with a suite, floor or other unit that a contract shows. */
export function contractAddresses(text: string): Address[] {
  const flowing = text.split(/[\r\n]+/).map((line) => line.trim());
  return [...matches(flowing.join(' '), UNIT_ADDRESS)].flatMap((found) => {
    const [line1 = '', line2, city = '', state = '', postalCode = ''] = found.slice(1).map(oneLine);
    if (/^(?:or|and|the)$/i.test(city)) return [];
    return { line1: fromHouseNumber(line1), line2, city, state: state.toUpperCase(), postalCode, country: 'US' };
  });
}

const oneBeginsOther = (one: string, other: string) =>
  Boolean(one && other) && (one.startsWith(other) || other.startsWith(one));
const lettersAndDigits = (text: string) => text.toLowerCase().replace(/[^a-z\d]/g, '');

function splitUnit(line1: string): { street: string; unit?: string } {
  const line = oneLine(line1);
  const found = TRAILING_UNIT.exec(line);
  return found ? { street: line.slice(0, found.index).replace(/,$/, ''), unit: found[1] } : { street: line1.trim() };
}

/**
 * Gives the draft's billing address its unit line, from the address itself or from the contract's text. A draft without
 * an address gets none: the one in the text may be that of the person's own firm.
 */
export function applyMailingAddress(draft: ContractDraft, text: string): ContractDraft {
  const billing = draft.billingAddress;
  if (!billing?.line1) return draft;

  const { street, unit } = splitUnit(billing.line1);
  const plainStreet = lettersAndDigits(street || billing.line1);
  const city = billing.city.trim();
  const match = contractAddresses(text).find(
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
 * The addresses of a company that a contract changes: it adds a missing unit. Any other address in a contract may be
 * that of another party, such as the person's own firm.
 */
export const addressesAfterContract = (
  billing: Address | undefined,
  shipping: Address | undefined,
  found: Address[],
) => ({ billing: withUnit(billing, found), shipping: withUnit(shipping, found) });
