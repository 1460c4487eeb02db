import { IconButton, LinkButton } from '../../kit/Button';
import { fieldClass } from '../../kit/fields/Field';
import { XIcon } from '../../kit/icons';
import { ConfidenceBadge } from './ConfidenceBadge';
import { BLANK_ITEM, type ConfidenceLevel, type IntakeLineItem, lineItemsTotal } from './intake-draft';

const CELLS = [
  { field: 'description', label: 'Description', placeholder: 'Item', inputMode: 'text' },
  { field: 'qty', label: 'Qty', placeholder: undefined, inputMode: 'decimal' },
  { field: 'unitPrice', label: 'Price', placeholder: '0', inputMode: 'decimal' },
] as const;
const ROW = 'grid grid-cols-[minmax(0,1fr)_4rem_5.5rem_1.75rem] items-center gap-1.5';

type EditorProps = {
  items: IntakeLineItem[];
  confidence?: ConfidenceLevel;
  onChange: (items: IntakeLineItem[]) => void;
};

export function IntakeLineItemsEditor({ items, confidence, onChange }: EditorProps) {
  const total = lineItemsTotal(items);
  return (
    <fieldset aria-label="Line items" className="grid min-w-0 grid-cols-1 gap-1.5">
      <div className="flex justify-between gap-3 text-xs">
        <span className="font-medium">Line items</span>
        <ConfidenceBadge level={confidence} />
        <span className="figures text-ink-2">Total {total ? `$${total.toLocaleString()}` : '—'}</span>
      </div>
      <div aria-hidden="true" className={`${ROW} text-ink-3 text-xs`}>
        {CELLS.map(({ label }) => (
          <span key={label}>{label}</span>
        ))}
      </div>
      {items.map((item, at) => (
        <div key={at} className={ROW}>
          {CELLS.map(({ field, label, ...input }) => (
            <input
              key={field}
              {...input}
              aria-label={`${label}, line ${at + 1}`}
              className={`${fieldClass} figures px-2!`}
              value={item[field]}
              onChange={({ target }) => onChange(items.with(at, { ...item, [field]: target.value }))}
            />
          ))}
          <IconButton
            name="Remove line"
            className="size-7"
            onClick={() => onChange(items.length > 1 ? items.toSpliced(at, 1) : [BLANK_ITEM])}
          >
            <XIcon size={14} />
          </IconButton>
        </div>
      ))}
      <LinkButton className="tap justify-self-start py-1 text-xs" onClick={() => onChange([...items, BLANK_ITEM])}>
        + Add line
      </LinkButton>
    </fieldset>
  );
}
