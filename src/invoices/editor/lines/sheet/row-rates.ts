import { isTaxRate } from './headings';
import { isCount, isMoney, numberIn, percentIn, type SheetRow } from './sheet-rows';

const NOTHING = /^$|exempt|zero|free|frei|exon|^(?:nil|non?e?|n\/a|n|reverse charge|outside scope|out of scope)\b/i;

/** Whether a cell is a tax, or says that there is none. "Start (PST)" names a time zone above times. */
export const tellsTax = (cell: string) => cell !== '' && (/^\$?[\d.]+(?:%|$)/.test(cell) || NOTHING.test(cell));

/** What the tax columns of a row say. An amount of tax tells no rate, unless it is 0. */
function readTaxes(cells: string[]): Pick<SheetRow, 'tax' | 'taxPct'> {
  const rates = cells.filter((cell) => /^[\d.]+%/.test(cell));
  const numbers = (rates.length > 0 ? rates : cells).map((cell) =>
    NOTHING.test(cell) ? 0 : Number.parseFloat(cell.replace('$', '')),
  );
  const tax = numbers.reduce((sum, number) => sum + number, 0);
  return { tax, taxPct: rates.length > 0 || tax === 0 ? tax : undefined };
}

/** What a discount may mean: "10%" and "$10" tell it, and "10" is a percentage unless only the amount explains it. */
function readDiscount(cell = ''): SheetRow[] {
  const percentage = { discountPct: NOTHING.test(cell) ? 0 : percentIn(cell) };
  const off = numberIn(cell);
  if (off === undefined || Number.isNaN(off)) return [percentage];
  return isMoney(cell) ? [{ off }] : [percentage, { off }];
}

type RateColumns = { discount: number; taxes: number[]; percentage?: number };

/** Reads the discount and the taxes of a row, in each way that they may be meant. The usual one comes first. */
export const ratesReader =
  (header: string[], { discount, taxes, percentage = -1 }: RateColumns) =>
  (cells: string[]) => {
    const taxCells = taxes.map((at) => {
      const cell = cells[at] ?? '';
      return isTaxRate(header[at]) && isCount(cell) ? `${cell}%` : cell;
    });
    const tax = readTaxes(taxCells);
    const meanings = readDiscount(cells[discount]).map((meaning): SheetRow => ({ ...meaning, ...tax }));
    const percent = percentIn(cells[percentage]);
    if (!percent) return meanings;
    const asTax = { ...meanings[0], tax: tax.tax || percent, taxPct: tax.taxPct || percent };
    return discount < 0 ? [{ ...tax, discountPct: percent }, asTax] : [asTax];
  };
