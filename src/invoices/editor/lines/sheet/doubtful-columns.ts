import { names } from './headings';
import { billedBy, isNumber, isPercent, numberIn, percentIn, type ReadRow } from './sheet-rows';

/** "Billable", "Paid?", "Date paid", "Accepted" or "Status" */
const tellsDue = names(
  /bill|invoiced?$|attended|charge|\bpa(?:id|y|yment)\b|betaald|bezahlt|pagad|accept(?:ed)?\b|approv|agreed|confirm|selected|chosen|wanted|^includ|\bdone\b|complete|status|^$/i,
);
const saysNothing = names(/tax|vat|gst|member/i);
/** "Yes", a tick, "Paid 3/2", "Not accepted" or "Open" */
const MARK =
  /^(?:yes|no|not|non|true|false|ja|nee|nein|oui|s[ií]|(?:un)?(?:paid|billed|billable|invoiced)|accepted|approved|declined|rejected|cancel+ed|completed?|done|sent|outstanding|pending|returned|refunded)(?![a-z])|^(?:(?:over)?due|open|[ynx✓✔✗✘☑☐☒✅❌])$/iu;
/** With a blank below it, the others are paid. */
const PAYDAY = /\bpaid\b(?! by)|^payment (?:date|received)/i;
/** A state that any column may tell, such as one of notes. */
const NOT_DUE = /\b(?:cancel+ed|declined|unpaid|waived|no charge|(?:non|not)[ -]?billable)\b/i;

/** Asks about rows that may not be due, because a column such as "Billable" tells them apart. */
export function undueRows(header: string[], items: ReadRow[], taken: number[]) {
  const billed = items.filter(({ row }) => billedBy(row));
  return header.flatMap((heading, at) => {
    const cells = billed.map(({ written }) => (written[at] ?? '').toLowerCase());
    if (saysNothing(heading, at) || new Set(cells).size < 2) return [];
    const isMark = (cell: string) => MARK.test(cell);
    // Where the sheet has no other words, the marks name the lines.
    const areNames = taken.includes(at);
    const areMarks = areNames ? cells.every(isMark) : cells.some(isMark);
    // "Due 7/15" only tells when.
    const tellsWhen = cells.some((cell) => /^due\b.*\d/.test(cell));
    const isPayday = PAYDAY.test(heading) && cells.includes('');
    const tellsState = !areNames && cells.some((cell) => NOT_DUE.test(cell));
    const isAsked = tellsState || (tellsDue(heading, at) && (isPayday || (areMarks && !tellsWhen)));
    const name = heading || `column ${at + 1}`;
    return isAsked ? `“${name}” is not the same in all rows, but all are billed. Remove those that are not due.` : [];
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
        // The percentages are often rounded.
        return [row.unitPrice, billedBy(row)].some((billed = 0) => Math.abs(made - billed) < 0.011 + base * 0.005);
      }),
    );
    return isWorkedIn ? [] : `“${heading}” was not worked into the prices. If it changes them, correct them.`;
  });
}
