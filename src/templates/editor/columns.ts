import { type LineItemColumn, syncLegacyColumnFlags } from '../../state/invoice-template';

export const BUILT_IN_KINDS = ['description', 'qty', 'price', 'amount', 'sku', 'discount', 'tax'] as const;

/** The change to a template that gives it these columns. */
export const columnsPatch = (lineItemColumns: LineItemColumn[]) => ({
  lineItemColumns,
  ...syncLegacyColumnFlags(lineItemColumns),
});

export const customColumn = (id: string, label: string): LineItemColumn => ({
  id: `col-custom-${id}`,
  kind: 'custom',
  label,
  visible: true,
});

/** New columns go just before the amount, or to the end when there is no amount column. */
export function withColumnsAdded(columns: LineItemColumn[], added: LineItemColumn[]) {
  const amount = columns.findIndex(({ kind }) => kind === 'amount');
  return columns.toSpliced(amount < 0 ? columns.length : amount, 0, ...added);
}

/** A column lands after its target when moved to the right, and before it when moved to the left. */
export function withColumnMoved(columns: LineItemColumn[], id: string | null, targetId: string | undefined) {
  const moved = columns.find((column) => column.id === id);
  const to = columns.findIndex((column) => column.id === targetId);
  return moved && to >= 0 ? columns.filter((column) => column !== moved).toSpliced(to, 0, moved) : columns;
}
