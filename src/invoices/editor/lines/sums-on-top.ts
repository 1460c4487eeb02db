import { billedBy, type ReadRow } from './sheet-rows';

type Group = { top: ReadRow; parts: ReadRow[]; start: number; end: number };

/** The rows that are followed by what they add up, each with these parts. */
function groupsIn(rows: ReadRow[]) {
  const amounts = rows.map(({ row }) => billedBy(row));
  return rows.flatMap((top, start): Group[] => {
    let left = amounts[start] ?? 0;
    let end = start + 1;
    while (left > 0.01 && end < rows.length) {
      left -= amounts[end] ?? 0;
      end++;
    }
    return end > start + 1 && Math.abs(left) < 0.011 ? [{ top, parts: rows.slice(start + 1, end), start, end }] : [];
  });
}

const hasPrice = ({ row }: ReadRow) => row.unitPrice !== undefined;

/** The rows that have on top what the rows below them make: "Roof | 500", "Tiles | 300" and "Foam | 200". */
export function sumsOnTop(sheet: ReadRow[]) {
  const rows = sheet.filter(({ row }) => billedBy(row));
  const groups = groupsIn(rows);
  // Beside other groups, one of a single row is one too. Alone, it may be a fee that happens to cost the same.
  const unpriced = groups.filter(({ top, parts }) => !hasPrice(top) && parts.every(hasPrice));
  const areGroups = unpriced.some(({ parts }) => parts.length > 1);

  // Among prices alone, "Gold | 300", "Silver | 200" and "Bronze | 100" are chance, unless such groups fill the sheet.
  let end = 0;
  const chain = groups.filter((group) => {
    const isNext = group.start === end && group.parts.length > 1;
    if (isNext) end = group.end;
    return isNext;
  });
  const isFilled = chain.length > 1 && end >= rows.length - 1;
  return new Set([...(areGroups ? unpriced : []), ...(isFilled ? chain : [])].map(({ top }) => top));
}
