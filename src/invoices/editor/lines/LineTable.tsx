import { type KeyboardEvent, useId, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { SecondaryButton } from '../../../kit/Button';
import { remainingBillableQty } from '../../../sample-ledger/ledger';
import { currencySign } from '../../../state/currencies';
import type { PlatformData } from '../../../state/data';
import type { InvoiceLine } from '../../../state/ledger';
import type { SetLines } from '../editor';
import { blankLine, type ShownColumn, shownColumns } from './invoice-lines';
import { LineImport } from './LineImport';
import { LineRow } from './LineRow';

type LineTableProps = {
  data: PlatformData;
  /** The ledger's document that is being edited. Its own lines don't count as billed. */
  docId?: string;
  lines: InvoiceLine[];
  /** Worked out by the caller: the columns must stay the same while a line is typed, or each key would draw all lines. */
  hasOwnRates: boolean;
  currency: string;
  taxExempt: boolean;
  taxRate: number;
  setLines: SetLines;
};

const HEADS: Record<ShownColumn['kind'], string> = {
  sku: 'w-[16%] text-left',
  description: 'text-left',
  qty: 'w-[10%] text-right',
  price: 'w-[15%] text-right',
  discount: 'w-[10%] text-right',
  tax: 'w-[10%] text-right',
  amount: 'w-[16%] text-right',
};

const focusFirstField = (row?: Element | null) => row?.querySelector('input')?.focus();

/** The invoice's lines. Up, Down and Enter go from line to line, and Enter in the last line starts a new one. */
export function LineTable({ data, docId, lines, hasOwnRates, currency, taxExempt, taxRate, setLines }: LineTableProps) {
  const headingId = useId();
  const body = useRef<HTMLTableSectionElement>(null);
  const importButton = useRef<HTMLButtonElement>(null);
  const [isImportOpen, setIsImportOpen] = useState(false);
  // Once shown, the rates stay: emptying the only one must not take away the field that is typed in.
  const [showsRates, setShowsRates] = useState(hasOwnRates);
  if (hasOwnRates && !showsRates) setShowsRates(true);
  const columns = shownColumns(data.invoiceTemplate.lineItemColumns, taxExempt, showsRates);

  function addLine() {
    const line = blankLine();
    flushSync(() => setLines((now) => [...now, line]));
    focusFirstField(body.current?.lastElementChild);
  }
  function removeLine(id: string, row: Element | null) {
    focusFirstField(row?.nextElementSibling ?? row?.previousElementSibling);
    setLines((now) => now.filter((line) => line.id !== id));
  }
  function moveByKey(event: KeyboardEvent) {
    const { key, target, shiftKey, nativeEvent } = event;
    if (!(target instanceof HTMLInputElement) || nativeEvent.isComposing) return;
    const isPlainArrow = !shiftKey && (key === 'ArrowUp' || key === 'ArrowDown');
    if (key !== 'Enter' && !isPlainArrow) return;
    event.preventDefault();
    const isUp = key === 'ArrowUp' || shiftKey;
    const row = target.closest('tr');
    const next = isUp ? row?.previousElementSibling : row?.nextElementSibling;
    if (!next) {
      if (key === 'Enter' && !isUp) addLine();
      return;
    }
    const below = next.children[target.closest('td')?.cellIndex ?? 0];
    focusFirstField(below?.querySelector('input') ? below : next);
  }

  return (
    <section aria-labelledby={headingId} className="grid grid-cols-1 gap-3">
      <div className="flex items-center gap-2">
        <h3 id={headingId} className="mr-auto font-semibold text-base">
          Items
        </h3>
        <SecondaryButton ref={importButton} aria-expanded={isImportOpen} onClick={() => setIsImportOpen(!isImportOpen)}>
          {isImportOpen ? 'Hide import' : 'Paste / import'}
        </SecondaryButton>
        <SecondaryButton onClick={addLine}>+ Add item</SecondaryButton>
      </div>
      <LineImport
        currency={currency}
        taxExempt={taxExempt}
        isOpen={isImportOpen}
        setLines={setLines}
        onImported={() => {
          setIsImportOpen(false);
          importButton.current?.focus();
        }}
      />
      <table
        aria-labelledby={headingId}
        className="w-full table-fixed max-sm:block [&_input]:px-2 sm:touch:[&_input]:px-1"
      >
        <thead className="max-sm:hidden">
          <tr>
            {columns.map(({ kind, heading }) => (
              <th key={kind} scope="col" className={`caps pr-4 pb-1 pl-2 text-ink-3 ${HEADS[kind]}`}>
                {heading}
              </th>
            ))}
            <td className="w-8" />
          </tr>
        </thead>
        <tbody ref={body} onKeyDown={moveByKey} className="max-sm:block">
          {lines.map((line) => (
            <LineRow
              key={line.id}
              line={line}
              columns={columns}
              sign={currencySign(currency).trim()}
              taxRate={taxRate}
              remaining={line.sourceLineId ? remainingBillableQty(data, line.sourceLineId, docId) : undefined}
              isOnly={lines.length === 1}
              setLines={setLines}
              onRemove={removeLine}
            />
          ))}
        </tbody>
      </table>
    </section>
  );
}
