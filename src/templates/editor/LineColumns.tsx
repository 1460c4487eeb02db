import { type KeyboardEvent, useState } from 'react';
import { IconButton } from '../../kit/Button';
import { GripVerticalIcon, XIcon } from '../../kit/icons';
import { formatMoney } from '../../state/currencies';
import type { LineItemColumn } from '../../state/invoice-template';
import { columnsPatch, customColumn, withColumnMoved, withColumnsAdded } from './columns';
import { InlineTextInput, ShowPartButton } from './controls';
import type { Patch } from './editor-state';

type SampleLine = Partial<Record<Exclude<LineItemColumn['kind'], 'amount'>, string>> & {
  amount: number;
  more?: string;
};

const SAMPLE_PREVIEW_LINES: SampleLine[] = [
  {
    sku: 'SWAG-TOTE',
    description: 'Spring tote · Navy',
    more: 'Custom embroidery included',
    qty: '20',
    price: '$230.00',
    amount: 4600,
  },
  { sku: 'SETUP', description: 'Setup & handling', qty: '1', price: '$20.00', amount: 20 },
];

const isFigure = ({ kind }: LineItemColumn) => !['sku', 'description', 'custom'].includes(kind);

type LineColumnsProps = { columns: LineItemColumn[]; currency: string; onPatch: Patch };

/** The sample's lines, under headings that can be renamed, moved and hidden. */
export function LineColumns({ columns, currency, onPatch }: LineColumnsProps) {
  const [draggedId, setDraggedId] = useState<string | null>(null);
  const shown = columns.filter(({ visible }) => visible);
  const hidden = columns.filter(({ visible }) => !visible);
  const onPatchColumns = (next: LineItemColumn[]) => onPatch(columnsPatch(next));
  const change = (id: string, fields: Partial<LineItemColumn>) =>
    onPatchColumns(columns.map((column) => (column.id === id ? { ...column, ...fields } : column)));
  const add = () => onPatchColumns(withColumnsAdded(columns, [customColumn(String(Date.now()), 'Custom')]));

  function takeAway({ id, kind, locked }: LineItemColumn) {
    if (kind !== 'custom') change(id, { visible: false });
    else if (!locked) onPatchColumns(columns.filter((column) => column.id !== id));
  }
  function moveByArrow(event: KeyboardEvent, id: string, at: number) {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!step || event.altKey || event.metaKey) return;
    event.preventDefault();
    onPatchColumns(withColumnMoved(columns, id, shown[at + step]?.id));
  }

  return (
    <div>
      {/* The touch area of the last button reaches into the paper's margin. */}
      <div className="relative -mr-6 overflow-x-auto pr-6">
        <table aria-label="Line items" className="figures w-full text-left">
          <thead className="border-line border-b bg-(--style-tint)">
            <tr>
              {shown.map((column, at) => {
                const { id, kind, label } = column;
                return (
                  <th
                    key={id}
                    onDragOver={(event) => draggedId && event.preventDefault()}
                    onDrop={(event) => {
                      event.preventDefault();
                      onPatchColumns(withColumnMoved(columns, draggedId, id));
                      setDraggedId(null);
                    }}
                    className={`py-1.5 font-medium ${id === draggedId ? 'opacity-45' : ''}`}
                  >
                    <div className={`flex items-center ${isFigure(column) ? 'justify-end' : ''}`}>
                      <button
                        type="button"
                        aria-label={`Reorder ${label}`}
                        aria-keyshortcuts="ArrowLeft ArrowRight"
                        title="Drag to reorder"
                        draggable
                        onDragStart={({ dataTransfer }) => {
                          dataTransfer.setData('application/x-column', id); // Some browsers start no drag without data.
                          setDraggedId(id);
                        }}
                        onDragEnd={() => setDraggedId(null)}
                        onKeyDown={(event) => moveByArrow(event, id, at)}
                        className="-outline-offset-2 grid size-6 shrink-0 cursor-grab place-items-center text-ink-3 disabled:pointer-events-none disabled:opacity-45"
                      >
                        <GripVerticalIcon size={13} />
                      </button>
                      <InlineTextInput
                        ariaLabel={`Rename ${label} column`}
                        value={label}
                        onChange={(text) => change(id, { label: text })}
                        style={{ width: `calc(${Math.max(3, label.length) + 1}ch + 18px)` }}
                        className="text-(--style-head)! md:text-xs"
                      />
                      <IconButton
                        name={`${kind === 'custom' ? 'Delete' : 'Hide'} ${label}`}
                        title={kind === 'custom' ? 'Delete column' : 'Hide column'}
                        onClick={() => takeAway(column)}
                        className="-outline-offset-2 size-6"
                      >
                        <XIcon size={12} />
                      </IconButton>
                    </div>
                  </th>
                );
              })}
            </tr>
          </thead>
          <tbody>
            {SAMPLE_PREVIEW_LINES.map((line) => (
              <tr key={line.sku} className="border-line border-b align-top">
                {shown.map((column) => (
                  <td key={column.id} className={`px-2 py-2.5 ${isFigure(column) ? 'text-right' : ''}`}>
                    {column.kind === 'amount' ? formatMoney(line.amount, currency) : (line[column.kind] ?? '—')}
                    {column.kind === 'description' && <p className="text-ink-2 text-xs">{line.more}</p>}
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
      <div className="mt-3 flex flex-wrap gap-1.5">
        {hidden.map(({ id, label }) => (
          <ShowPartButton key={id} label={`Show ${label}`} onClick={() => change(id, { visible: true })} />
        ))}
        <ShowPartButton label="+ Add custom column" onClick={add} />
      </div>
      <p className="mt-1.5 text-ink-2 text-xs">A custom column stays empty: invoices have nothing to fill it with.</p>
    </div>
  );
}
