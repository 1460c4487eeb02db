import { roundToCents } from '../../../lib/formats/cents';
import { newInvoiceLine } from '../../../sample-ledger/ledger';
import type { LineItemColumn } from '../../../state/invoice-template';
import type { InvoiceLine } from '../../../state/ledger';
import type { InvoiceLinePayload } from '../../invoice-payload';
import type { InvoiceLineRecord, InvoiceRecord } from '../../invoice-record';

export const blankLine = () => newInvoiceLine({ sku: '', qty: 1 });

export const lineNetAmount = ({ qty, unitPrice, discountPct }: InvoiceLine) =>
  qty * unitPrice * (1 - (discountPct || 0) / 100);

/** A typed amount gives way to quantity times price once the line has a price. Without one, it would become nothing. */
export const repriceLine = (line: InvoiceLine, changes: Partial<InvoiceLine>): InvoiceLine => ({
  ...line,
  ...changes,
  amount: line.unitPrice === 0 && changes.unitPrice === undefined ? line.amount : undefined,
});

export const lineFromApi = (line: Partial<InvoiceLineRecord>): InvoiceLine => ({
  ...newInvoiceLine({
    sku: line.sku ?? '',
    description: line.description ?? '',
    qty: Number(line.qty ?? 1),
    unitPrice: Number(line.unit_price ?? 0),
    discountPct: Number(line.discount_pct ?? 0),
  }),
  taxPct: line.tax_pct == null ? undefined : Number(line.tax_pct),
  amount: line.amount == null ? undefined : Number(line.amount),
});

/**
 * The lines and the tax settings with which a saved invoice is saved again unchanged. Its first rate above 0 becomes
 * the invoice's, and the lines with that rate follow it again. An exempt invoice has no rate of its own, and one without
 * lines tells nothing of its tax.
 */
export function reopenLines(lines: InvoiceLine[]): { lines: InvoiceLine[]; taxExempt?: boolean; taxRate?: number } {
  if (lines.length === 0) return { lines: [blankLine()] };
  const rates = lines.map(({ taxPct = 0 }) => taxPct);
  const taxRate = rates.find((rate) => rate > 0) ?? 0;
  return {
    lines: lines.map((line, at) => ({ ...line, taxPct: rates[at] === taxRate ? undefined : rates[at] })),
    taxExempt: taxRate === 0,
    taxRate: taxRate === 0 ? undefined : taxRate,
  };
}

export const savedLines = ({ lines }: Pick<InvoiceRecord, 'lines'>) => reopenLines((lines ?? []).map(lineFromApi));

export const billDiscountPercent = (isShown: boolean, percent: number) =>
  isShown ? Math.min(100, Math.max(0, percent)) : 0;

/** `discount` is the line discounts plus `bill`, the discount on the whole invoice. */
export type InvoiceTotals = Record<'subtotal' | 'discount' | 'bill' | 'tax' | 'total', number>;

export function invoiceTotals(lines: InvoiceLinePayload[], billDiscountPct: number): InvoiceTotals {
  let sum = 0;
  let lineDiscounts = 0;
  let lineTaxes = 0;
  for (const line of lines) {
    const gross = line.qty * line.unit_price;
    const off = (gross * line.discount_pct) / 100;
    const amount = line.amount ?? gross - off;
    // An unreadable amount counts as manual, so that the total is not known.
    const isManual = !(Math.abs(amount - (gross - off)) <= 0.005);
    sum += isManual ? amount : gross;
    lineDiscounts += isManual ? 0 : off;
    lineTaxes += (amount * line.tax_pct) / 100;
  }
  const base = sum - lineDiscounts;
  const bill = base <= 0 ? 0 : roundToCents((base * billDiscountPct) / 100);
  const tax = roundToCents(Math.max(0, bill === 0 ? lineTaxes : ((base - bill) / base) * lineTaxes));
  const subtotal = roundToCents(sum);
  const discount = roundToCents(lineDiscounts + bill);
  return { subtotal, discount, bill, tax, total: Math.max(0, roundToCents(subtotal - discount + tax)) };
}

type Kind = Exclude<LineItemColumn['kind'], 'custom'>;
/** `name` is the accessible name of the column's inputs. */
export type ShownColumn = { kind: Kind; heading: string; name: string };

const DEFAULT_COLUMNS: ShownColumn[] = [
  { kind: 'sku', heading: 'Item ID', name: 'Item ID' },
  { kind: 'description', heading: 'Description', name: 'Description' },
  { kind: 'qty', heading: 'Qty', name: 'Quantity' },
  { kind: 'price', heading: 'Price', name: 'Price' },
  { kind: 'discount', heading: 'Disc %', name: 'Discount percent' },
  { kind: 'tax', heading: 'Tax %', name: 'Tax percent' },
  { kind: 'amount', heading: 'Amount', name: 'Amount' },
];

export const haveOwnRates = (lines: InvoiceLine[]) => lines.some(({ taxPct }) => taxPct !== undefined);

/**
 * The template's visible columns that the editor knows. There is always at least one. The tax rates show as well while a
 * line has its own: otherwise, nobody could see or correct it.
 */
export function shownColumns(columns: LineItemColumn[], taxExempt: boolean, hasOwnRates: boolean): ShownColumn[] {
  const visible = columns.filter(({ visible, kind }) => visible || (hasOwnRates && kind === 'tax'));
  if (!columns.some(({ visible }) => visible))
    return DEFAULT_COLUMNS.filter(({ kind }) => kind !== 'discount' && kind !== 'tax');
  const shown = visible.flatMap(({ kind, label }) => {
    const known = DEFAULT_COLUMNS.find((column) => column.kind === kind);
    if (!known || (kind === 'tax' && taxExempt)) return [];
    return label ? { kind: known.kind, heading: label, name: label } : known;
  });
  return shown.length > 0 ? shown : DEFAULT_COLUMNS.filter(({ kind }) => kind === 'amount');
}
