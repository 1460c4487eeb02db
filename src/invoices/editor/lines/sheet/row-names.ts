import { billedBy, DISCOUNT, type ReadRow, type SheetRow, TAXES } from './sheet-rows';

/** The first cell with a word. */
export const nameIn = (cells: string[] = []) => cells.find((cell) => /\p{L}/u.test(cell));
export const nameOf = ({ row, written }: ReadRow) => row.description || nameIn(written);

/** "Montant TVA" or "VAT at 20%". */
const TAX_IN_FRONT = new RegExp(`^(?:[\\d\\W]|sales|state|plus|zzgl|montant|total)*(?:${TAXES})\\b`, 'i');
/** "Estimated tax" or "NY sales tax (8.875%)". */
const TAX_AT_END = new RegExp(`(?<![a-z])(?:${TAXES})[\\d\\W]*$`, 'i');
/** "Tax preparation", or "Total excl. VAT". */
const NO_TAX = /return|prep|filing|declara|plan|advi|consult|service|regist|voranmeldung|\bex(?:cl|\b)/i;
export const isLikeTax = (name: string) => (TAX_IN_FRONT.test(name) || TAX_AT_END.test(name)) && !NO_TAX.test(name);

/** The amount of a row without a price of its own. In a sheet without amounts it stands among the prices. */
export function amountAlone({ qty = Number.NaN, unitPrice = Number.NaN, amount }: SheetRow) {
  if (Number.isNaN(unitPrice)) return amount;
  return qty >= 0 ? undefined : unitPrice;
}

/** "Shipping" or "Discount" may stand right before its amount, and not below the names of the items. */
export function withName<Found extends ReadRow>(found: Found): Found {
  const { row, written } = found;
  const amount = amountAlone(row);
  const name = nameIn(written);
  if (row.description || row.sku || !amount || !name) return found;
  return { ...found, row: { description: name, tax: row.tax, amount } };
}

/** "Less 10% retainage", but not "Less than truckload" and "Less is more print". */
const TAKEN_OFF = /^(?:(?:less|minus|abzgl\.?|abzüglich|moins):? (?!than\b|is\b)|credit from |coupon\b)|\d% off$/i;
/** "Volume discount (10%)", "Rabatt 10 %" or "Discount for early payment", but not "Discount cards" and "Logo, 10% discount". */
const DISCOUNT_ROW = new RegExp(
  `^(?!.*\\b(?:after|with|incl\\w*|no)\\b)[^,(]*(?:${DISCOUNT.source}|\\b(?:refund|coupon|credit|gutschein)\\b)(?: *\\([^)]*\\))?(?:[\\W\\d]*$| (?:for|[-–]) )`,
  'i',
);

/** Gives a credit its minus, where only its name tells what it is. */
export function withCredit<Found extends ReadRow>(found: Found): Found {
  const { sku, description, tax, taxPct } = found.row;
  const name = nameOf(found) ?? '';
  const amount = -billedBy(found.row);
  if (!(TAKEN_OFF.test(name) || DISCOUNT_ROW.test(name)) || !(amount < 0)) return found;
  return { ...found, row: { sku, description, tax, taxPct, amount, isTakenOff: true } };
}

/** "Deposit paid", "1st payment", "50% upfront" or "Retainage (10%)". */
const PAYMENT = /payment|deposit(?! slip)|\bpaid\b|upfront|retainage|\bretention\b|\bretainer\b|anzahlung|acompte/i;
export const isPayment = (found: ReadRow) => PAYMENT.test(nameOf(found) ?? '');
