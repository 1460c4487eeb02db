import { allHeadings, names } from './headings';
import { billedBy, isNumber, isPercent, numberIn, percentIn, type ReadRow } from './sheet-rows';

/** "Billable", "Paid?", "Date paid", "Accepted", "Order status" or no heading */
const tellsDue = names(
  /billable|^(?:bill(?:ed)?|invoiced?|(?:no )?charged?)\b|\bpaid\b|^payment\b(?! (?:plan|type|method|terms))|betaald|bezahlt|pagad|^pay[ée]|^accept(?:ed)?\b|^approved|agreed|confirmed|selected|chosen|wanted|attended|\bdone\b|^completed?\b|^includ(?:ed?)?\W*$|^(?:(?:billing|order|job|financial) )?status|^column \d+$/i,
);
const saysNothing = names(/tax|vat|gst|member/i);
/** With a blank below it, the others are paid. */
const PAYDAY = /\bpaid\b(?! by)|^payment (?:date|received)/i;
/** Marks of what is paid, of what is done or due, and of what is not. */
const PAID = /^(?:paid|betaald|bezahlt)\b/;
const YES =
  /^(?:yes|true|ja|oui|s[ií]|billable|accepted|approved|confirmed|completed?|done|finished|closed|resolved|shipped|delivered|sent)(?![a-z])|^[yx✓✔☑✅]$/u;
const NO =
  /^(?:no|not|non|false|nee|nein|unpaid|unbilled|billed|invoiced|declined|rejected|cancel+ed|outstanding|pending|returned|refunded)(?![a-z])|^(?:(?:over)?due|open|[n✗✘☐☒❌])$/u;
const isMark = (cell: string) => [PAID, YES, NO].some((known) => known.test(cell));
/** A state that any column may tell, such as one of notes. */
const NOT_DUE = /\b(?:cancel+ed|declined|unpaid|(?:non|not)[ -]?billable)\b|^(?:waived|no charge)\b(?! (?:for|on))/;

/** Asks about rows that may not be due, because a column such as "Billable" tells them apart. */
export function undueRows(header: string[], items: ReadRow[], taken: number[]) {
  const billed = items.filter(({ row }) => billedBy(row));
  return allHeadings(header, items).flatMap((heading, at) => {
    const cells = billed.map(({ written }) => (written[at] ?? '').toLowerCase());
    // "Yes" and "Y" say the same.
    const states = new Set(cells.map((cell) => [PAID, YES].find((same) => same.test(cell)) ?? cell));
    if (saysNothing(heading, at) || states.size < 2) return [];
    // Where the sheet has no other words, the marks name the lines.
    const areNames = taken.includes(at);
    const areMarks = areNames ? cells.every(isMark) : cells.some(isMark);
    // "Due 7/15" only tells when.
    const tellsWhen = cells.some((cell) => /^due\b.*\d/.test(cell));
    const isPayday = PAYDAY.test(heading) && cells.includes('');
    const tellsState = !areNames && cells.some((cell) => NOT_DUE.test(cell));
    const tellsRows = isPayday || (areMarks && !tellsWhen);
    if (!tellsState && !(tellsRows && tellsDue(heading, at))) return [];
    return `“${heading}” is not the same in all rows, but all are billed. Remove those that are not due.`;
  });
}

/** "Markup" comes on top of the price, and "% complete" is a share of it. */
const ON_TOP = /mark.?up|uplift|surcharge|gratuity|overtime/i;
const SHARE = /complet|\bdone\b|finished|progress/i;

/** Whether a column holds percentages that may change the price: "60%", or "60" under "% complete". */
export function changePrice(heading: string, cells: string[]) {
  const arePercentages = cells.some(isPercent) || (/(?<!\d ?)%/.test(heading) && cells.some(isNumber));
  return arePercentages && (ON_TOP.test(heading) || SHARE.test(heading));
}

/** Asks about percentages that change the price, unless what is billed has them worked in. */
export function unusedPercentages(header: string[], items: ReadRow[], taken: number[]) {
  return header.flatMap((heading, at) => {
    const cells = items.map(({ cells }) => cells[at] ?? '');
    if (taken.includes(at) || !changePrice(heading, cells)) return [];
    const isOnTop = ON_TOP.test(heading);
    const numbers = cells.map((cell) => percentIn(cell));
    // Without a sign, "0.6" may stand for 60%.
    const whole = cells.some(isPercent) || numbers.some((number = 0) => number > 1) ? 100 : 1;
    const factors = numbers.map((number) => (isOnTop ? 1 + (number ?? 0) / whole : (number ?? whole) / whole));
    const isWorkedIn = header.some((_, from) =>
      items.every(({ cells, row }, item) => {
        const base = numberIn(cells[from]) || 0;
        const made = base * (factors[item] ?? 1);
        // Percentages are often rounded, and so are prices with a markup.
        const rounding = 0.011 + base * 0.005 + (isOnTop ? (made - base) / 4 : 0);
        return [row.unitPrice, billedBy(row)].some((billed = 0) => Math.abs(made - billed) < rounding);
      }),
    );
    return isWorkedIn ? [] : `“${heading}” was not worked into the prices. If it changes them, correct them.`;
  });
}
