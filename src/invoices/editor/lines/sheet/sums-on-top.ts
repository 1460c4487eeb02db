import { billedBy, type ReadRow } from './sheet-rows';

/** Where a row stands, and where the rows end that it adds up. */
type Group = { top: ReadRow; parts: ReadRow[]; start: number; end: number };

/** The rows that are followed by what they add up, each with these parts. */
export function groupsIn(rows: ReadRow[]) {
  const amounts = rows.map(({ row }) => billedBy(row));
  return rows.flatMap((top, start): Group[] => {
    let left = amounts[start] ?? 0;
    let end = start + 1;
    while (left > 0.01 && end < rows.length) {
      left -= amounts[end] ?? 0;
      end++;
    }
    return end > start + 2 && Math.abs(left) < 0.011 ? [{ top, parts: rows.slice(start + 1, end), start, end }] : [];
  });
}

const hasPrice = ({ row }: ReadRow) => row.unitPrice !== undefined;

/** The rows that have on top what the rows below them make: "Roof | 500", "Tiles | 300" and "Foam | 200". */
export function sumsOnTop(sheet: ReadRow[]) {
  const rows = sheet.filter(({ row }) => billedBy(row));
  const groups = groupsIn(rows);
  const unpriced = groups.filter(({ top, parts }) => !hasPrice(top) && parts.every(hasPrice));

  // Among prices alone, "Gold | 300", "Silver | 200" and "Bronze | 100" are chance, unless such groups fill the sheet.
  let end = 0;
  const chain = groups.filter((group) => {
    const isNext = group.start === end;
    if (isNext) end = group.end;
    return isNext;
  });
  const isFilled = chain.length > 1 && end >= rows.length - 1;
  return new Set([...unpriced, ...(isFilled ? chain : [])].map(({ top }) => top));
}
