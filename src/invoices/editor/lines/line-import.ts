import { roundToCents } from '../../../lib/formats/cents';
import { newInvoiceLine } from '../../../sample-ledger/ledger';
import type { InvoiceLine } from '../../../state/ledger';
import { isFilled } from '../../invoice-payload';
import { lineNetAmount } from './invoice-lines';
import { findNoItems } from './sheet/doubtful-rows';
import { isHeader, isHeaderOfNumbers, isLabel } from './sheet/headings';
import { readerByHeader } from './sheet/named-columns';
import { currencyOf, withPlainNumbers } from './sheet/plain-numbers';
import { withCredit, withName } from './sheet/row-names';
import { billedAmount, isNumber, netOf, type ReadRow, type SheetRow, withPrice } from './sheet/sheet-rows';
import { readerByCount } from './sheet/unnamed-columns';

/** The marks within "$12,500" and, behind a blank, "12,500", as people type amounts. */
const TYPED_MARK = '(?<=(?:\\p{Sc}| )[1-9]\\d{0,2}(?:,\\d{2,3})*),(?=(?:\\d{2,3},)*\\d{3}(?!\\d))';
/** A comma with neither a blank nor three digits behind it, as no one types it. */
const PLAIN_COMMA = /,(?! |$|(?:\d{2},)*\d{3}(?!\d))/m;

/**
 * Splits a text into rows of cells. A cell that is quoted as a whole can hold the separator and line breaks. `mark`
 * describes separators that stay within any cell.
 */
function splitRows(text: string, separator: string, mark = '(?!)'): string[][] {
  const unquoted = `[^${separator}\\n]*(?:${mark}[^${separator}\\n]*)*`;
  const cell = new RegExp(`(?: *"((?:[^"]|"")*)" *|(${unquoted}))(${separator}|\\n|$)`, 'gu');
  const rows: string[][] = [[]];
  for (const [, quoted, plain = '', end] of text.matchAll(cell)) {
    rows.at(-1)?.push(
      (quoted?.replaceAll('""', '"') ?? plain)
        .trim()
        .replace(/\s*\n\s*/g, ' ')
        .replace(/^[-–—]$/, ''),
    );
    if (end === '\n') rows.push([]);
    else if (!end) break;
  }
  return rows;
}

/** What keeps a row from becoming a line. */
function faultOf(found: SheetRow) {
  const row = withPrice(found);
  const { sku, description, qty = 1, unitPrice = 0, discountPct = 0, amount } = row;
  if (!description && !sku) return 'missing description or item ID';
  if (!(qty > 0)) return 'invalid quantity';
  if (Number.isNaN(unitPrice)) return "the price can't be read. Write it as 1200 or 12.50";
  if (!(discountPct >= 0 && discountPct <= 100)) return 'invalid discount';
  // Beside a price, an amount that can't be read tells nothing.
  if (amount === undefined || Number.isNaN(amount)) return;
  if (billedAmount(row, amount) === undefined) return 'quantity × price does not make the amount';
}

/** Tells of "Logo: $500" in one cell, and of "Discount = €20" below a table. */
function hiddenPrice({ description = '', unitPrice, amount }: SheetRow) {
  const isHidden = unitPrice === undefined && amount === undefined && /\p{Sc} ?\d/u.test(description);
  return isHidden ? 'the price stands in the name. Type it as the price' : undefined;
}

/** Turns a row without a fault into a line. */
function lineOf(found: SheetRow): InvoiceLine {
  const row = withPrice(found);
  const { sku = '', description, qty = 1, unitPrice, discountPct, amount } = row;
  const name = description || sku;
  const line = newInvoiceLine({
    qty,
    unitPrice,
    discountPct,
    sku: sku || name.slice(0, 12).replace(/\s+/g, '-'),
    description: name,
  });
  const billed = amount === undefined ? roundToCents(netOf(row)) : billedAmount(row, amount);
  if (billed === undefined || billed === roundToCents(lineNetAmount(line))) return line;
  return { ...line, amount: billed };
}

/** Lines have tax rates of their own only if the sheet has several. */
function linesOf(items: ReadRow[]) {
  const rates = items.filter(({ row }) => row.unitPrice || row.amount).map(({ row }) => row.taxPct);
  const hasSeveralRates = new Set(rates).size > 1;
  return items.map(({ row }) => (hasSeveralRates ? { ...lineOf(row), taxPct: row.taxPct } : lineOf(row)));
}

const countWidest = (rows: string[][]) => {
  const widest = Math.max(...rows.map(({ length }) => length));
  return rows.filter(({ length }) => length === widest).length;
};

/**
 * Splits at commas, but not within typed amounts. In a sheet, "Bolt,$4,500" may also be three cells: more of its rows are
 * complete then.
 */
function splitAtCommas(source: string) {
  const rows = splitRows(source, ',');
  const withAmounts = splitRows(source, ',', TYPED_MARK);
  const isSheet = PLAIN_COMMA.test(source) && countWidest(rows) > countWidest(withAmounts);
  return isSheet ? rows : withAmounts;
}

/** Splits a sheet into rows, separated by tabs, semicolons or commas. */
function rowsOf(text: string) {
  // Trimming also removes a byte-order mark. A leading tab stays, or an empty first cell would shift all the others.
  const source = text
    .replaceAll('\r\n', '\n')
    .replace(/^[^\S\t]+/, '')
    .trimEnd();
  const inFirstLine = ['\t', ';', ','].find((one) => splitRows(source, one)[0]?.[1] !== undefined);
  // The first line may be a title. In a CSV, a tab at the edge of a cell only keeps the zeros of a long number.
  const hasTabsBelow = /[^\s,;"] *\t[\t ]*[^\s,;"]/.test(source);
  const separator = hasTabsBelow ? '\t' : (inFirstLine ?? ',');
  const isTabbed = separator === '\t';
  const split = separator === ',' ? splitAtCommas(source) : splitRows(source, separator);
  const rows = split.flatMap((cells) => {
    // Tabs at the end of a line are blanks.
    const row = isTabbed ? cells.slice(0, cells.findLastIndex(Boolean) + 1) : cells;
    return row.length > 1 || row[0] ? [row] : [];
  });
  return { rows, isTabbed };
}

/** What a sheet tells of its prices. `currency` is the sign or code that it uses, unless that is "$". */
export type ImportedSheet = { currency?: string; hasTaxes?: boolean };

function factsOf(items: ReadRow[], header: string[] = [], priceColumns?: number[]): ImportedSheet {
  const pricesIn = (cells: string[]) => priceColumns?.map((at) => cells[at] ?? '') ?? cells.slice(1);
  const prices = items.flatMap(({ written }) => pricesIn(written));
  return {
    currency: currencyOf(prices, pricesIn(header)),
    hasTaxes: items.some(({ row }) => (row.tax ?? 0) > 0),
  };
}

type Parsed = ImportedSheet & { lines: InvoiceLine[]; errors: string[]; skippedHeader: boolean };

/** "Invoice no.", "PO #" or "Rechnungsnummer" */
const INVOICE_NUMBER =
  /^(?:invoice|estimate|quote|(?:purchase )?order|job|p\.?o|rechnungs?|facture|factuur|fattura|factura)\W*(?:(?:no|nr|number|nummer|n[°º])\W*)?$/i;

const hasCells = (row: string[]) => row.filter(Boolean).length > 1;

/** Finds the headings below the head of an invoice, which tells its number before anything is billed. */
function findBelowHead(rows: string[][]) {
  const nameOf = (row: string[]) => row.find(Boolean) ?? '';
  const isTable = (row: string[]) => isHeader(['', ...row.slice(1)]) && !row.some(isNumber);
  const isItem = (row: string[]) => row.some(isNumber) && !isLabel(nameOf(row), 0);
  const from = rows.findIndex((row) => hasCells(row) && INVOICE_NUMBER.test(nameOf(row)));
  if (from < 0 || rows.slice(0, from).some(isItem) || rows.slice(0, from + 1).some(isTable)) return -1;
  return rows.findIndex((row, at) => {
    if (at <= from || !isTable(row)) return false;
    // The name of a section may stand above the first item.
    const next = rows.slice(at + 1).find(hasCells);
    return next?.some(isNumber);
  });
}

/** Finds the row that names the columns. A title or the head of an invoice may stand above it. */
function findHeader(rows: string[][]) {
  const belowHead = findBelowHead(rows);
  if (belowHead >= 0) return { headerAt: belowHead, isKnown: true };
  const firstWithCells = rows.findIndex(hasCells);
  if (isHeader(rows[firstWithCells] ?? [])) return { headerAt: firstWithCells, isKnown: true };
  const isKnown = isHeader(rows[0] ?? []);
  return { headerAt: isKnown || isHeaderOfNumbers(rows) ? 0 : -1, isKnown };
}

/** Reads rows from a spreadsheet. `errors` names those that are left out, and what was not read. */
export function parseLineItems(text: string): Parsed {
  const { rows, isTabbed } = rowsOf(text);
  if (rows.length === 0) return { lines: [], errors: ['Nothing to import.'], skippedHeader: false };
  const plain = withPlainNumbers(rows);
  const { headerAt, isKnown } = findHeader(plain);
  const header = rows[headerAt];
  const below = headerAt + 1;
  const byHeader = header && readerByHeader(header, plain.slice(below), rows.slice(below), isKnown);
  // Tabs in front of a row indent it, unless a header names the empty columns.
  const isIndented = isTabbed && !byHeader;
  const found = rows.flatMap((row, at) => {
    if (at < below || !row.some(Boolean)) return [];
    const from = isIndented ? row.findIndex(Boolean) : 0;
    const to = row.at(-1) === '' ? -1 : undefined;
    return { at, cells: plain[at]?.slice(from, to) ?? [], written: row.slice(from, to) };
  });
  const reader = byHeader ?? readerByCount(found);
  const sheet = found.map((one) => withCredit(withName({ ...one, row: reader.read(one) })));
  const findings = findNoItems(sheet);
  const items: typeof sheet = [];
  const rowErrors = plain.slice(0, below).flatMap((row, at) => {
    const name = row.find((cell, column) => isNumber(row[column + 1]) && !isLabel(cell, column));
    return name ? `Row ${at + 1}: “${name}” stands above the headings, and was left out.` : [];
  });
  for (const one of sheet) {
    const { why, isLeftOut = false } = findings.get(one) ?? {};
    const fault = isLeftOut ? undefined : faultOf(one.row);
    const message = fault ?? why ?? hiddenPrice(one.row);
    if (message) rowErrors.push(`Row ${one.at + 1}: ${message}.`);
    if (!fault && !isLeftOut) items.push(one);
  }

  const errors = reader.questions(items);
  if (header && !isKnown && !byHeader?.isProven) {
    const headings = header.filter(Boolean).join(', ');
    errors.push(`None of the headings (${headings}) is known, so the columns were guessed. Check the lines.`);
  }
  errors.push(...rowErrors);
  const lines = linesOf(items);
  const hasPrices = items.some(({ row }) => row.unitPrice !== undefined || row.amount !== undefined);
  if (lines.length > 0 && !hasPrices) errors.push('No column gives a price. Fill in the prices.');
  if (lines.length + errors.length === 0) errors.push('No line items found.');
  return { lines, errors, skippedHeader: header !== undefined, ...factsOf(items, header, reader.prices) };
}

/** Appended lines take the place of the blank line that a new invoice starts with. */
export const appendLines = (lines: InvoiceLine[], added: InvoiceLine[]) =>
  lines.length === 1 && !lines.some(isFilled) ? added : [...lines, ...added];
