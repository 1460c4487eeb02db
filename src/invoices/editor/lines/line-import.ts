import { roundToCents } from '../../../lib/formats/cents';
import { newInvoiceLine } from '../../../sample-ledger/ledger';
import type { InvoiceLine } from '../../../state/ledger';
import { isFilled } from '../../invoice-payload';
import { lineNetAmount } from './invoice-lines';
import { billedAmount, isHeader, readByCount, readerByHeader, type SheetRow } from './sheet-rows';

/** Splits a text into rows of cells. A cell that is quoted as a whole can hold the separator and line breaks. */
function splitRows(text: string, separator: string): string[][] {
  const cell = new RegExp(`(?: *"((?:[^"]|"")*)" *|([^${separator}\\n]*))(${separator}|\\n|$)`, 'g');
  const rows: string[][] = [[]];
  for (const [, quoted, plain = '', end] of text.matchAll(cell)) {
    rows.at(-1)?.push((quoted?.replaceAll('""', '"') ?? plain).trim().replace(/\s*\n\s*/g, ' '));
    if (end === '\n') rows.push([]);
    else if (!end) break;
  }
  return rows;
}

/** "Subtotal", "Total due", "Grand total (USD)" or "Total incl. VAT: $1,700", but not "Total rebrand". */
const SUM =
  /^(?:(?:sub|grand|invoice|net|gross)[ -]?)?(?:total|sum|amount due|balance due)(?:[\s:()$€£\d.,%]|due|amount|payable|usd|eur|gbp|incl|excl|uding|before|after|tax|vat|hours)*$/i;
const TAX = /^(?:sales )?(?:tax|vat|gst)\b/i;

/** Without a price, the amount tells it, and has its discount behind it. The line would otherwise cost nothing. */
function withPrice(row: SheetRow): SheetRow {
  const { qty = 1, unitPrice, amount } = row;
  if (unitPrice !== undefined || amount === undefined) return row;
  return { ...row, unitPrice: amount / qty, discountPct: 0, amount: undefined };
}

/** What keeps a row from becoming a line. */
function faultOf(row: SheetRow) {
  const { sku, description, qty = 1, unitPrice = 0, discountPct = 0, amount } = row;
  if (!description && !sku) return 'missing description or item ID';
  if (!(qty > 0)) return 'invalid quantity';
  if (Number.isNaN(unitPrice)) return "the price can't be read. Write it as 1200 or 12.50";
  if (!(discountPct >= 0 && discountPct <= 100)) return 'invalid discount';
  // Beside a price, an amount that can't be read tells nothing.
  if (amount === undefined || Number.isNaN(amount)) return;
  if (billedAmount(row, amount) === undefined) return 'quantity × price does not make the amount';
}

/** Turns a row without a fault into a line. */
function lineOf(row: SheetRow): InvoiceLine {
  const { sku = '', description, qty = 1, unitPrice, discountPct, amount } = row;
  const name = description || sku;
  const line = newInvoiceLine({
    qty,
    unitPrice,
    discountPct,
    sku: sku || name.slice(0, 12).replace(/\s+/g, '-'),
    description: name,
  });
  const billed = amount === undefined ? undefined : billedAmount(row, amount);
  if (billed === undefined || billed === roundToCents(lineNetAmount(line))) return line;
  return { ...line, amount: billed };
}

/** Splits a sheet into rows, separated by tabs, semicolons or commas. */
function rowsOf(text: string) {
  // Trimming also removes a byte-order mark. A leading tab stays, or an empty first cell would shift all the others.
  const source = text
    .replaceAll('\r\n', '\n')
    .replace(/^[^\S\t]+/, '')
    .trimEnd();
  const separator = ['\t', ';'].find((one) => splitRows(source, one)[0]?.[1] !== undefined) ?? ',';
  const rows = splitRows(source, separator).flatMap((cells) => {
    // Tabs at the end of a line are blanks.
    const row = separator === '\t' ? cells.slice(0, cells.findLastIndex(Boolean) + 1) : cells;
    return row.length > 1 || row[0] ? [row] : [];
  });
  return { rows, isTabbed: separator === '\t' };
}

type Parsed = { lines: InvoiceLine[]; errors: string[]; skippedHeader: boolean };

/** Reads rows from a spreadsheet. `errors` names those that are left out. */
export function parseLineItems(text: string): Parsed {
  const { rows, isTabbed } = rowsOf(text);
  if (rows.length === 0) return { lines: [], errors: ['Nothing to import.'], skippedHeader: false };
  const header = rows[0] && isHeader(rows[0]) ? rows[0] : undefined;
  const byHeader = header && readerByHeader(header);
  const read = byHeader?.read ?? readByCount;

  const leftOut: { at: number; why: string }[] = [];
  const found: { at: number; row: SheetRow }[] = [];
  for (const [at, row] of rows.entries()) {
    if (row === header || !row.some(Boolean)) continue;
    // Below a sum, the tax is another one.
    const sum = row.find((cell) => SUM.test(cell) || (leftOut.length > 0 && TAX.test(cell)));
    if (sum) {
      leftOut.push({ at, why: `“${sum}” adds up other rows, and was left out` });
      continue;
    }
    const cells = row.slice(byHeader || !isTabbed ? 0 : row.findIndex(Boolean));
    if (cells.at(-1) === '') cells.pop();
    found.push({ at, row: read(cells) });
  }

  const endsInAmounts = found.some(({ row }) => row.last && billedAmount(row, row.last) !== undefined);
  const lastColumn = endsInAmounts ? 'amount' : 'discountPct';
  const lines: InvoiceLine[] = [];
  for (const { at, row } of found) {
    const priced = withPrice({ ...row, [lastColumn]: row[lastColumn] ?? row.last });
    const fault = faultOf(priced);
    if (fault) leftOut.push({ at, why: fault });
    else lines.push(lineOf(priced));
  }
  const inOrder = leftOut.sort((a, b) => a.at - b.at);
  const errors = inOrder.map(({ at, why }) => `Row ${at + 1}: ${why}.`);
  if (lines.length > 0 && byHeader?.hasPrice === false) errors.push('No column gives a price. Fill in the prices.');
  if (lines.length + errors.length === 0) errors.push('No line items found.');
  return { lines, errors, skippedHeader: header !== undefined };
}

/** Appended lines take the place of the blank line that a new invoice starts with. */
export const appendLines = (lines: InvoiceLine[], added: InvoiceLine[]) =>
  lines.length === 1 && !lines.some(isFilled) ? added : [...lines, ...added];
