import { type ComponentProps, memo, type ReactNode } from 'react';
import { IconButton } from '../../../kit/Button';
import { fieldClass } from '../../../kit/fields/Field';
import { NumberField } from '../../../kit/fields/NumberField';
import { XIcon } from '../../../kit/icons';
import { roundToCents } from '../../../lib/formats/cents';
import { joinParts } from '../../../lib/formats/names';
import { numberText } from '../../../lib/formats/typed-number';
import type { InvoiceLine } from '../../../state/ledger';
import type { SetLines } from '../editor';
import { ItemIdInput } from './ItemIdInput';
import { lineNetAmount, repriceLine, type ShownColumn } from './invoice-lines';

type LineRowProps = {
  line: InvoiceLine;
  columns: ShownColumn[];
  /** The sign of the invoice's currency, which may be typed with a price. */
  sign: string;
  /** The invoice's rate, which a line without its own takes. */
  taxRate: number;
  /** What is left to bill of the order line that this line bills. */
  remaining?: number;
  isOnly: boolean;
  setLines: SetLines;
  onRemove: (id: string, row: Element | null) => void;
};

/** Below 640 px a row is a small form of its own, and each cell shows its column's heading. */
const CELL =
  'py-1 pr-2 align-top max-sm:p-0 max-sm:before:mb-1 max-sm:before:block max-sm:before:font-medium max-sm:before:text-xs max-sm:before:content-[attr(data-heading)]';
const PHONE_SPANS: Partial<Record<ShownColumn['kind'], string>> = {
  description: 'max-sm:col-span-2 max-sm:first:col-span-3',
};

// The compiler can't skip the items of a list, so without `memo` one key would draw every line again.
export const LineRow = memo(function LineRow(props: LineRowProps) {
  const { line, columns, sign, taxRate, remaining, isOnly, setLines, onRemove } = props;
  const edit = (change: (line: InvoiceLine) => InvoiceLine) =>
    setLines((lines) => lines.map((one) => (one.id === line.id ? change(one) : one)));
  const set = (fields: Partial<InvoiceLine>) => edit((now) => ({ ...now, ...fields }));
  const reprice = (fields: Partial<InvoiceLine>) => edit((now) => repriceLine(now, fields));
  // A price such as 0.125 must not be shown rounded.
  const isInCents = roundToCents(line.unitPrice) === line.unitPrice;
  // An amount that only waits for another field of the line is not itself at fault.
  const isWaiting = line.amount === undefined && Number.isNaN(lineNetAmount(line));
  const amount = isWaiting ? undefined : roundToCents(line.amount ?? lineNetAmount(line));

  function control({ kind, name }: ShownColumn): ReactNode {
    const text = (value: string, onChange: (value: string) => void) => (
      <input
        aria-label={name}
        autoComplete="off"
        className={fieldClass}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
    );
    const number = (
      value: number | undefined,
      onChange: (value?: number) => void,
      field: Pick<ComponentProps<typeof NumberField>, 'kind' | 'sign' | 'min' | 'decimals' | 'placeholder'> = {},
    ) => (
      <NumberField
        min={0}
        {...field}
        aria-label={name}
        className="*:text-right"
        value={value}
        onFocus={({ target }) => target.select()}
        onChange={onChange}
      />
    );
    switch (kind) {
      case 'sku':
        if (line.sourceLineId) return <p className="py-2 [overflow-wrap:anywhere]">{line.sku}</p>;
        return <ItemIdInput name={name} value={line.sku} onChange={(sku) => set({ sku })} />;
      case 'description':
        if (!line.sourceLineId) return text(line.description, (description) => set({ description }));
        return (
          <p className="[overflow-wrap:anywhere]">
            {line.description}
            <span className="block text-ink-3 text-xs">{joinParts([`Remaining ${remaining}`, line.customerSku])}</span>
          </p>
        );
      case 'qty':
        return number(line.qty, (qty = 0) => reprice({ qty }));
      case 'price':
        // A credit has a minus.
        return number(line.unitPrice, (unitPrice = 0) => reprice({ unitPrice }), {
          kind: 'price',
          sign,
          min: Number.NEGATIVE_INFINITY,
          decimals: isInCents ? 2 : undefined,
        });
      case 'discount':
        return number(line.discountPct, (discountPct = 0) => reprice({ discountPct }), { kind: 'percent' });
      case 'tax':
        return number(line.taxPct, (taxPct) => set({ taxPct }), { kind: 'percent', placeholder: numberText(taxRate) });
      case 'amount':
        return number(amount, (amount = 0) => set({ amount }), { kind: 'money', sign, decimals: 2 });
    }
  }

  return (
    <tr className="max-sm:relative max-sm:grid max-sm:grid-cols-3 max-sm:gap-2 max-sm:border-line max-sm:border-t max-sm:py-3">
      {columns.map((column) => (
        <td key={column.kind} data-heading={column.heading} className={`${CELL} ${PHONE_SPANS[column.kind] ?? ''}`}>
          {control(column)}
        </td>
      ))}
      <td className="py-1.5 align-top max-sm:absolute max-sm:top-1.5 max-sm:right-0 max-sm:p-0">
        <IconButton
          name="Remove line"
          className="size-8 max-sm:size-6"
          disabled={isOnly}
          onClick={({ currentTarget }) => onRemove(line.id, currentTarget.closest('tr'))}
        >
          <XIcon size={14} />
        </IconButton>
      </td>
    </tr>
  );
});
