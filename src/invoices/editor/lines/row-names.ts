import { billedBy, type ReadRow, type SheetRow } from './sheet-rows';

/** The first cell with a word. */
export const nameIn = (cells: string[] = []) => cells.find((cell) => /\p{L}/u.test(cell));
export const nameOf = ({ row, written }: ReadRow) => row.description || nameIn(written);

/** The amount of a row without a price of its own. In a sheet without amounts it stands among the prices. */
export function amountAlone({ qty = 0, unitPrice = Number.NaN, amount }: SheetRow) {
  if (Number.isNaN(unitPrice)) return amount;
  return qty > 0 ? undefined : unitPrice;
}

/** "Shipping" or "Discount" may stand right before its amount, and not below the names of the items. */
export function withName<Found extends ReadRow>(found: Found): Found {
  const { row, written } = found;
  const amount = amountAlone(row);
  const name = nameIn(written);
  if (row.description || row.sku || !amount || !name) return found;
  return { ...found, row: { description: name, tax: row.tax, amount } };
}

/** "Less 10% retainage" and "Volume discount (10%)", but not "Less than truckload" and "Discount cards". */
const CREDIT = /^(?:less|minus):? (?!than\b)|\bdiscount(?: *\([^)]*\))?[\W\d]*$/i;

/** Gives a credit its minus, where only its name tells what it is. */
export function withCredit<Found extends ReadRow>(found: Found): Found {
  const { row } = found;
  if (!CREDIT.test(nameOf(found) ?? '') || !(billedBy(row) > 0)) return found;
  const { unitPrice, amount } = row;
  const credit = { ...row, unitPrice: unitPrice && -unitPrice, amount: amount && -amount, isTakenOff: true };
  return { ...found, row: credit };
}
