import { newInvoiceLine } from '../../../receivables/ledger';
import type { InvoiceLine } from '../../../state/ledger';

type Row = { sku?: string; description?: string; qty?: number; unitPrice?: number; discountPct?: number };

function splitCells(row: string, separator: string): string[] {
  if (separator === '\t') return row.split('\t').map((cell) => cell.trim());
  const cells = [''];
  let isQuoted = false;
  for (const character of row) {
    if (character === '"') isQuoted = !isQuoted;
    else if (character === separator && !isQuoted) cells.push('');
    else cells[cells.length - 1] += character;
  }
  return cells.map((cell) => cell.trim());
}

/** An empty cell reads as 0, and a cell that is no finite number as NaN. */
function readNumber(cell: string, signs?: RegExp) {
  const value = Number(signs ? cell.replace(signs, '') : cell);
  return Number.isFinite(value) ? value : Number.NaN;
}
const quantityIn = (cell = '') => readNumber(cell, /,/g);
const priceIn = (cell = '') => readNumber(cell, /[$,]/g);
const percentIn = (cell = '') => readNumber(cell, /%/g);

const isHeader = (cells: string[]) =>
  cells.some((cell) => /sku|description|item|qty|quantity|price|amount|rate/i.test(cell)) &&
  !cells.some((cell) => /^-?\d+(?:\.\d+)?$/.test(cell));

/** Reads rows by the columns that a header names. Undefined when it names none that matters. */
function readerByHeader(header: string[]) {
  const column = (words: RegExp, unless?: RegExp) =>
    header.findIndex((cell) => words.test(cell) && !unless?.test(cell));
  const sku = column(/^sku|item.?(?:code|id)|product/i);
  const description = column(/desc|item|product|service|name/i, /sku|code|item.?id/i);
  const qty = column(/^qty|quantity$/i);
  // "Unit" comes last, because beside a price column it holds the unit of measure.
  const price = [/price/i, /rate/i, /unit/i].map((word) => column(word)).find((at) => at >= 0) ?? -1;
  const discount = column(/disc/i);
  if (Math.max(sku, description, qty, price) < 0) return;
  return (cells: string[]): Row => ({
    sku: cells[sku],
    description: cells[description],
    qty: quantityIn(cells[qty]) || 1,
    unitPrice: priceIn(cells[price]),
    discountPct: percentIn(cells[discount]),
  });
}

/** Guesses what a row's cells mean from how many there are. */
function readByCount(cells: string[]): Row {
  const [first = '', second = '', third, fourth, fifth] = cells;
  if (cells.length === 1) return { description: first };
  if (cells.length === 2) {
    const qty = readNumber(second);
    const isItem = !Number.isNaN(qty) && !/\s/.test(first);
    return isItem ? { sku: first, qty: qty || 1 } : { description: first, unitPrice: priceIn(second) };
  }
  if (cells.length === 3) {
    const [qty, unitPrice] = [quantityIn(second), priceIn(third)];
    if (Number.isNaN(qty)) return { description: first, unitPrice };
    return Number.isNaN(unitPrice) ? { description: first, qty } : { sku: first, qty: qty || 1, unitPrice };
  }
  const numbers = { qty: quantityIn(third) || 1, unitPrice: priceIn(fourth), discountPct: percentIn(fifth) };
  return { sku: first, description: second, ...numbers };
}

/** Reads rows from a spreadsheet, separated by tabs, semicolons or commas. Rows that can't be read give `errors`. */
export function parseLineItems(text: string): { lines: InvoiceLine[]; errors: string[]; skippedHeader: boolean } {
  // Trimming also removes a byte-order mark. A leading tab stays, or an empty first cell would shift all the others.
  const rows = text.split('\n').flatMap((row) => (row.trim() ? row.trimEnd().replace(/^[^\S\t]+/, '') : []));
  const [top] = rows;
  if (!top) return { lines: [], errors: ['Nothing to import.'], skippedHeader: false };
  const separator = ['\t', ';'].find((one) => top.includes(one)) ?? ',';
  const header = splitCells(top, separator);
  const skippedHeader = isHeader(header);
  const byHeader = skippedHeader ? readerByHeader(header) : undefined;

  const lines: InvoiceLine[] = [];
  const errors: string[] = [];
  for (const [at, row] of rows.entries()) {
    const cells = splitCells(byHeader ? row : row.trim(), separator);
    if (cells.at(-1) === '') cells.pop();
    if ((at === 0 && skippedHeader) || !cells.some(Boolean)) continue;
    const { sku, description, qty = 1, unitPrice, discountPct } = (byHeader ?? readByCount)(cells);
    const name = description || sku;
    if (!name) errors.push(`Row ${at + 1}: missing description or item ID.`);
    else if (qty <= 0) errors.push(`Row ${at + 1}: invalid quantity.`);
    else {
      const numbers = { qty, unitPrice: unitPrice || 0, discountPct: discountPct || 0 };
      lines.push(newInvoiceLine({ sku: sku || name.slice(0, 12).replace(/\s+/g, '-'), description: name, ...numbers }));
    }
  }
  if (lines.length + errors.length === 0) errors.push('No line items found.');
  return { lines, errors, skippedHeader };
}

/** Appended lines take the place of the blank line that a new invoice starts with. */
export function appendLines(lines: InvoiceLine[], added: InvoiceLine[]) {
  const isUntouched =
    lines.length === 1 && lines.every(({ sku, description, unitPrice }) => !sku && !description && !unitPrice);
  return isUntouched ? added : [...lines, ...added];
}
