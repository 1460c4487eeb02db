import { names } from './headings';
import { areShares, billedBy, isNumber, numberIn, percentIn, type ReadRow } from './sheet-rows';

/** "Yes", a tick, "paid" or nothing */
const MARK = /^(?:yes|no|y|n|x|true|false|[✓✔✗✘☑☐☒]|(?:not )?paid|(?:over)?due)?$/iu;
/** "Cancelled" or "Pending approval", but not "Open house" */
const STATE = /^(?:(?:cancel+ed|declined|rejected|pending|unpaid|waived|non-?billable)\b|open$)/i;
const saysNothing = names(/tax|vat|gst|member/i);

/** Asks about rows that may not be due, because a column such as "Billable" tells them apart. */
export function undueRows(header: string[], items: ReadRow[], taken: number[]) {
  const billed = items.filter(({ row }) => billedBy(row));
  return header.flatMap((heading, at) => {
    const cells = billed.map(({ written }) => (written[at] ?? '').toLowerCase());
    const isPayday = /\bpaid\b/i.test(heading) && cells.includes('') && !cells.some(numberIn);
    const tellsState = isPayday || cells.every((cell) => MARK.test(cell)) || cells.some((cell) => STATE.test(cell));
    if (taken.includes(at) || saysNothing(heading, at) || !tellsState || new Set(cells).size < 2) return [];
    return `“${heading}” is not the same in all rows, but all are billed. Remove those that are not due.`;
  });
}

/** "60%", or "60" under "% complete". Under "%" alone, it is mostly a discount or a share. */
export const arePercentages = (heading: string, cells: string[]) =>
  heading !== '%' && (cells.some((cell) => cell.endsWith('%')) || (heading.includes('%') && cells.some(isNumber)));

/** Percentages may be a share of the price, or come on top of it or off it. */
const WAYS_TO_WORK_IN = [(share: number) => share, (share: number) => 1 + share, (share: number) => 1 - share];

/** Asks about percentages, such as "% complete", that none of the amounts takes into account. */
export function unusedPercentages(header: string[], items: ReadRow[], taken: number[]) {
  const numbersAt = (at: number) => items.map(({ cells }) => numberIn(cells[at]) || 0);
  const columns = header.map((_, at) => numbersAt(at)).filter((numbers) => numbers.some(Boolean));
  const billed = items.map(({ row }) => String(billedBy(row)));
  return header.flatMap((heading, at) => {
    const cells = items.map(({ cells }) => cells[at] ?? '');
    if (taken.includes(at) || !arePercentages(heading, cells) || areShares(cells, billed)) return [];
    const shares = cells.map((cell) => (percentIn(cell) || 0) / 100);
    const isWorkedIn = WAYS_TO_WORK_IN.some((way) =>
      columns.some((from) =>
        columns.some((to) =>
          shares.every((share, row) => Math.abs((from[row] ?? 0) * way(share) - (to[row] ?? 0)) < 0.011),
        ),
      ),
    );
    return isWorkedIn ? [] : `“${heading}” was not worked into the prices. If it changes them, correct them.`;
  });
}
