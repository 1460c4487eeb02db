// Reads a contract by a few plain rules, where the real API asks a language model.

type Fee = { label: string; amount: number; due: string };

const EMAIL = /[\w.+-]+@[\w-]+(?:\.[\w-]+)+/;
/**
 * "Design phase: $1,200.50 on signing" gives the label "Design phase", the digits "1,200.50" and
 * the rest "on signing". A second dollar sign fails the whole line, and so does an amount such as
 * "$5.5", because the lookahead lets no digits trail the number.
 */
const FEE_LINE = /^[-•* ]*([a-z][^$.]{2,79}?)[ :–—-]*\$ ?(\d[\d,]*(?:\.\d\d)?)(?![.,]?\d)[ :,–—-]*([^$]*)$/i;
/** In a table's row, the trigger follows the label with a capital letter or as a date. */
const TRIGGER = / (?=(?:On|Upon|At|After|Within|Monthly)\b|\d{4}-\d\d-\d\d)/;
/**
 * Tested on the words before the amount only. It keeps sums and sentences out of the fees, where a
 * "Total" line would be counted twice.
 */
const NO_FEE = /\b(?:total|subtotal|balance|amount due|value|tax|insurance|is|are|shall|will)\b/i;
const DATE = /\d{4}-\d\d-\d\d|[a-z]{3,9}\.? \d\d?, \d{4}/i;

/**
 * Missing digits count as 0, which lets the caller fall back with "||".
 */
const money = (digits = '0') => Number(digits.replaceAll(',', ''));

/**
 * A date in words is read as UTC, since toISOString could otherwise shift it to the day before or
 * after. "Mar 5, 2025" gives "2025-03-05"; a text without a real date gives undefined.
 */
function isoDate(text = ''): string | undefined {
  const [found = ''] = DATE.exec(text) ?? [];
  const date = new Date(found.includes('-') ? found : `${found} UTC`);
  return found && !Number.isNaN(date.getTime()) ? date.toISOString().slice(0, 10) : undefined;
}

function feeOf(line: string): Fee[] {
  const [, before, digits, after] = FEE_LINE.exec(line) ?? [];
  if (!before || NO_FEE.test(before)) return [];
  // "Design On signing" splits into "Design" and "On signing". Such a trigger wins over the text
  // after the amount.
  const [label = '', ...trigger] = before.split(TRIGGER);
  return [{ label, amount: money(digits), due: trigger.join(' ') || after?.replace(/\.$/, '') || '' }];
}

function addressOf(text = '') {
  // The first group is greedy, so "1 Main St, Suite 4, Austin, TX 78701" keeps "1 Main St, Suite
  // 4" together as line1.
  const [, line1, city, state, postal_code] = /^(.+), ([^,]+), ([A-Z]{2}) (\d{5}(?:-\d{4})?)/.exec(text) ?? [];
  return line1 ? { line1, city, state, postal_code, country: 'US' } : undefined;
}

export function contractFacts(text: string, ourName: string) {
  // Cutting the lines keeps the patterns here quick on any text.
  const lines = text.split(/[\r\n]+/).flatMap(
    (line) =>
      line
        .slice(0, 400)
        .replace(/[\s|]+/g, ' ')
        .trim() || [],
  );
  const first = (wanted: RegExp) => lines.map((line) => wanted.exec(line)?.[1]).find(Boolean);
  // The names are alternatives in one pattern, so the earliest matching line wins, not the
  // earliest name.
  const field = (names: string) => first(new RegExp(`^(?:${names}): ?(.+)`, 'i'));
  const theirs = (name?: string) => (name?.toLowerCase() === ourName.toLowerCase() ? undefined : name);

  const client = field('client|customer');
  const vendor = field('vendor|supplier|provider|contractor|from');
  const parties = first(/\bbetween (.+ and [^.,(]+)/)?.split(' and ') ?? [];
  // True only if no client other than ourselves is named, but a vendor other than ourselves is.
  const isVendor = !theirs(client) && Boolean(theirs(vendor));
  const contact = field('contact|attention|attn') ?? '';
  const services = lines.findIndex((line) => /^(?:\d+\. )?(?:services|scope(?: of work)?)$/i.test(line));
  const fees = lines.flatMap(feeOf).slice(0, 24);
  // Adding in cents and rounding once keeps fractions out: 0.1 and 0.2 give 0.3.
  const feeTotal = Math.round(fees.reduce((sum, { amount }) => sum + amount * 100, 0)) / 100;
  // ISO dates sort by time as plain strings, so the last one can stand in for a missing end date.
  const dueDates = fees.flatMap(({ due }) => isoDate(due) ?? []).sort();
  const days = first(/\bnet ?(\d{1,3})\b/i);
  return {
    heading: lines[0] ?? '',
    title: field('project|subject|title|statement of work|proposal') ?? lines[0]?.slice(0, 80),
    party: isVendor ? vendor : (theirs(client) ?? parties.findLast(theirs)?.trim()),
    isVendor,
    address: addressOf(field('address')),
    contactName: contact.split(/[,<(]/)[0]?.replace(EMAIL, '').trim(),
    contactEmail: EMAIL.exec(`${contact} ${field('e-?mail') ?? ''}`)?.[0],
    contactPhone: /\(?\d{3}\)?[ .-]\d{3}[ .-]\d{4}/.exec(`${contact} ${field('phone') ?? ''}`)?.[0],
    description: field('scope|description') ?? (services < 0 ? undefined : lines[services + 1]),
    start: isoDate(field('start(?: date)?|effective date')),
    end: isoDate(field('end(?: date)?|completion date|deadline')) ?? dueDates.at(-1),
    terms: days && `Net ${days}`,
    fees,
    total: money(first(/\b(?:total|value|budget)\b[^$]{0,30}\$ ?(\d[\d,]*(?:\.\d\d)?)/i)) || feeTotal,
  };
}

export type ContractFacts = ReturnType<typeof contractFacts>;
