import { readTypedNumber } from '../../../lib/formats/typed-number';
import { newInvoiceLine } from '../../../sample-ledger/ledger';
import type { InvoiceLine } from '../../../state/ledger';

type Row = { sku?: string; description?: string; qty?: number; unitPrice?: number; discountPct?: number };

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

/** Nothing and 0 stand for one piece. */
function quantityIn(cell = '') {
  const quantity = readTypedNumber(cell);
  return quantity === 0 ? 1 : quantity;
}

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
  const amount = column(/amount/i);
  const discount = column(/disc/i);
  if (Math.max(sku, description, qty, price) < 0) return;
  function priceIn(cells: string[], pieces = 1) {
    if (price >= 0) return readTypedNumber(cells[price] ?? '');
    // Without a price column, the amount of all pieces tells the price. The line would otherwise cost nothing.
    const total = readTypedNumber(cells[amount] ?? '');
    return total && total / pieces;
  }
  return (cells: string[]): Row => ({
    sku: cells[sku],
    description: cells[description],
    qty: quantityIn(cells[qty]),
    unitPrice: priceIn(cells, quantityIn(cells[qty])),
    discountPct: readTypedNumber(cells[discount] ?? '', 'percent'),
  });
}

/** Guesses what a row's cells mean from how many there are. */
function readByCount(cells: string[]): Row {
  const [first = '', second = '', third = '', fourth = '', fifth = ''] = cells;
  if (cells.length === 1) return { description: first };
  if (cells.length === 2) {
    const isItem = Number.isFinite(Number(second)) && !/\s/.test(first);
    return isItem
      ? { sku: first, qty: quantityIn(second) }
      : { description: first, unitPrice: readTypedNumber(second) };
  }
  if (cells.length === 3) {
    const unitPrice = readTypedNumber(third);
    return { sku: first, qty: Number.isNaN(unitPrice) ? readTypedNumber(second) : quantityIn(second), unitPrice };
  }
  return {
    ...{ sku: first, description: second, qty: quantityIn(third) },
    ...{ unitPrice: readTypedNumber(fourth), discountPct: readTypedNumber(fifth, 'percent') },
  };
}

/** What keeps a row from becoming a line. */
function faultOf({ sku, description, qty = 1, unitPrice = 0, discountPct = 0 }: Row) {
  if (!description && !sku) return 'missing description or item ID';
  if (!(qty > 0)) return 'invalid quantity';
  if (Number.isNaN(unitPrice)) return 'invalid price';
  if (!(discountPct >= 0 && discountPct <= 100)) return 'invalid discount';
}

function lineOf({ sku = '', description, qty = 1, ...numbers }: Row) {
  const name = description || sku;
  return newInvoiceLine({ ...numbers, qty, sku: sku || name.slice(0, 12).replace(/\s+/g, '-'), description: name });
}

/** Reads rows from a spreadsheet, separated by tabs, semicolons or commas. Rows that can't be read give `errors`. */
export function parseLineItems(text: string): { lines: InvoiceLine[]; errors: string[]; skippedHeader: boolean } {
  // Trimming also removes a byte-order mark. A leading tab stays, or an empty first cell would shift all the others.
  const source = text
    .replaceAll('\r\n', '\n')
    .replace(/^[^\S\t]+/, '')
    .trimEnd();
  if (!source.trim()) return { lines: [], errors: ['Nothing to import.'], skippedHeader: false };
  const separator = ['\t', ';'].find((one) => splitRows(source, one)[0]?.[1] !== undefined) ?? ',';
  const rows = splitRows(source, separator).flatMap((cells) => {
    // Tabs at the end of a line are blanks.
    const row = separator === '\t' ? cells.slice(0, cells.findLastIndex(Boolean) + 1) : cells;
    return row.length > 1 || row[0] ? [row] : [];
  });
  const header = rows[0] ?? [];
  const skippedHeader = isHeader(header);
  const byHeader = skippedHeader ? readerByHeader(header) : undefined;

  const lines: InvoiceLine[] = [];
  const errors: string[] = [];
  for (const [at, row] of rows.entries()) {
    if ((at === 0 && skippedHeader) || !row.some(Boolean)) continue;
    const cells = row.slice(byHeader || separator !== '\t' ? 0 : row.findIndex(Boolean));
    if (cells.at(-1) === '') cells.pop();
    const found = (byHeader ?? readByCount)(cells);
    const fault = faultOf(found);
    if (fault) errors.push(`Row ${at + 1}: ${fault}.`);
    else lines.push(lineOf(found));
  }
  if (lines.length + errors.length === 0) errors.push('No line items found.');
  return { lines, errors, skippedHeader };
}

/** Appended lines take the place of the blank line that a new invoice starts with. */
export function appendLines(lines: InvoiceLine[], added: InvoiceLine[]) {
  const isUntouched =
    lines.length === 1 && lines.every(({ sku, description, unitPrice }) => !sku && !description && unitPrice === 0);
  return isUntouched ? added : [...lines, ...added];
}
