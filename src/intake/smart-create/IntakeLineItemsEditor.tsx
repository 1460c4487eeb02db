import { IconButton, LinkButton } from '../../kit/Button';
import { fieldClass } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { XIcon } from '../../kit/icons';
import { ConfidenceBadge } from './ConfidenceBadge';
import { BLANK_ITEM, type ConfidenceLevel, type IntakeLineItem, lineItemsTotal } from './intake-draft';

const CAPTIONS = ['Description', 'Qty', 'Price'];
const ROW = 'grid grid-cols-[minmax(0,1fr)_4rem_5.5rem_1.75rem] items-center gap-1.5';

type EditorProps = {
  items: IntakeLineItem[];
  confidence?: ConfidenceLevel;
  onChange: (items: IntakeLineItem[]) => void;
};

export function IntakeLineItemsEditor({ items, confidence, onChange }: EditorProps) {
  const total = lineItemsTotal(items);
  const change = (at: number, changes: Partial<IntakeLineItem>) =>
    onChange(items.map((item, index) => (index === at ? { ...item, ...changes } : item)));
  return (
    <fieldset aria-label="Line items" className="grid min-w-0 grid-cols-1 gap-1.5">
      <div className="flex justify-between gap-3 text-xs">
        <span className="font-medium">Line items</span>
        <ConfidenceBadge level={confidence} />
        <span className="figures text-ink-2">Total {total ? `$${total.toLocaleString()}` : '—'}</span>
      </div>
      <div aria-hidden="true" className={`${ROW} text-ink-3 text-xs`}>
        {CAPTIONS.map((caption) => (
          <span key={caption}>{caption}</span>
        ))}
      </div>
      {items.map((item, at) => (
        <div key={at} className={ROW}>
          <input
            aria-label={`Description, line ${at + 1}`}
            placeholder="Item"
            className={`${fieldClass} px-2!`}
            value={item.description}
            onChange={({ target }) => change(at, { description: target.value })}
          />
          <NumberField
            aria-label={`Qty, line ${at + 1}`}
            min={0}
            value={item.qty}
            onChange={(qty) => change(at, { qty })}
          />
          <NumberField
            aria-label={`Price, line ${at + 1}`}
            placeholder="0"
            min={0}
            value={item.unitPrice}
            onChange={(unitPrice) => change(at, { unitPrice })}
          />
          <IconButton
            data-once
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
