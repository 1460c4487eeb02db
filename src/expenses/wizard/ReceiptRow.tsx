import { useState } from 'react';
import { NamedTile } from '../../files/Picture';
import { DateField } from '../../kit/fields/DateField';
import { Checkbox, TextArea, TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { SelectField } from '../../kit/fields/SelectField';
import { StatusPill } from '../../kit/StatusPill';
import { formatDate } from '../../lib/formats/dates';
import { formatMoneyExact } from '../../lib/formats/money';
import { joinParts } from '../../lib/formats/names';
import { isSafeLink } from '../../lib/untrusted/safe-link';
import { EXPENSE_CATEGORIES, type ReceiptReviewRow } from '../expense-report';
import { amountOf, isIncluded } from './receipt-review';

export type Picture = { url: string; name: string };

type CellProps = {
  row: ReceiptReviewRow;
  disabled: boolean;
  onChange: (changes: Partial<ReceiptReviewRow>) => void;
};
type PreviewProps = CellProps & {
  /** Where the receipt's file can be read. */
  address: string | null;
  /** Opens a file that is no picture. */
  onOpen: () => void;
  onPreview: (picture: Picture) => void;
};
type FieldsProps = CellProps & {
  /** An earlier row has the same receipt. */
  isRepeated: boolean;
};

const CATEGORIES = EXPENSE_CATEGORIES.map((value) => ({ value, label: value }));
const MEAL_TYPES = [
  { value: 'personal', label: 'Personal meal' },
  { value: 'client', label: 'Client / business meal' },
] as const;

export const ROW_GRID = 'grid grid-cols-[5rem_minmax(0,1fr)] gap-x-4 px-4 md:grid-cols-[9rem_minmax(0,1fr)]';
const TILE =
  'relative flex h-24 w-full flex-col items-center justify-center gap-1.5 overflow-hidden rounded-md border border-line bg-sunken md:h-40';

function tintOf({ blocked, policy_flags }: ReceiptReviewRow, isRepeated: boolean) {
  if (blocked) return 'bg-sunken text-ink-3';
  return isRepeated || policy_flags?.length ? 'bg-warning-soft/40' : '';
}

/** One receipt beside its fields. On narrow screens a summary stands beside it, and the fields below. */
export function ReceiptRow({ address, onOpen, onPreview, isRepeated, ...cell }: PreviewProps & FieldsProps) {
  const { row } = cell;
  const amount = amountOf(row);
  return (
    <li aria-label={row.filename} className={`${ROW_GRID} gap-y-3 py-4 ${tintOf(row, isRepeated)}`}>
      <ReceiptPreviewCell {...cell} address={address} onOpen={onOpen} onPreview={onPreview} />
      <div className="[overflow-wrap:anywhere] md:hidden">
        <p className="font-medium">{row.merchant || row.filename}</p>
        <p className="figures text-ink-2 text-xs">
          {joinParts([
            row.transaction_date ? formatDate(row.transaction_date) : 'No date',
            amount !== undefined && Number.isFinite(amount) && formatMoneyExact(amount),
          ])}
        </p>
      </div>
      <ReceiptReviewFields {...cell} isRepeated={isRepeated} />
    </li>
  );
}

function ReceiptPreviewCell({ row, address, disabled, onChange, onOpen, onPreview }: PreviewProps) {
  return (
    <div className="flex flex-col gap-2">
      <ReceiptTile row={row} address={address} onOpen={onOpen} onPreview={onPreview} />
      <Checkbox
        label={
          <span>
            Include <span className="sr-only">{row.filename}</span>
          </span>
        }
        checked={isIncluded(row)}
        disabled={disabled || row.blocked}
        onChange={(include) => onChange({ include })}
      />
    </div>
  );
}

/** The receipt as a picture, if the browser can draw it, and else its name. */
function ReceiptTile({ row, address, onOpen, onPreview }: Omit<PreviewProps, 'disabled' | 'onChange'>) {
  const { filename, content_type } = row;
  const [isDrawable, setDrawable] = useState(content_type?.startsWith('image/'));
  const url = address && isSafeLink(address) ? address : null;
  const name = <NamedTile name={filename} />;
  if (!url) return <div className={TILE}>{name}</div>;
  if (!isDrawable) {
    return (
      <button
        type="button"
        aria-label={`Open ${filename}`}
        onClick={onOpen}
        className={`${TILE} text-accent-ink hover:underline`}
      >
        {name}
      </button>
    );
  }
  return (
    <button
      type="button"
      aria-label={`Open ${filename} full size`}
      onClick={() => onPreview({ url, name: filename })}
      className={`group ${TILE}`}
    >
      <img
        src={url}
        alt=""
        loading="lazy"
        onError={() => setDrawable(false)}
        className="size-full object-cover object-top"
      />
      <span className="absolute inset-x-0 bottom-0 bg-invert py-1 text-on-invert text-xs opacity-0 transition-opacity group-hover:opacity-100 group-focus-visible:opacity-100">
        View
      </span>
    </button>
  );
}

function ReceiptReviewFields({ row, disabled: isBusy, onChange: change, isRepeated }: FieldsProps) {
  const disabled = isBusy || row.blocked;
  const text = (field: 'merchant' | 'description') => ({
    disabled,
    value: row[field] ?? '',
    onChange: (event: { target: { value: string } }) => change({ [field]: event.target.value }),
  });
  const flags = row.policy_flags ?? [];
  return (
    <div className="grid grid-cols-2 content-start gap-3 max-md:col-span-2 lg:grid-cols-4">
      {(isRepeated || flags.length > 0) && (
        <div className="col-span-full flex flex-wrap gap-1.5">
          {flags.map(({ id, level, label }) => (
            <StatusPill key={id} tone={level === 'blocked' ? 'neutral' : 'warning'}>
              {label}
            </StatusPill>
          ))}
          {isRepeated && <StatusPill tone="warning">Already in this report</StatusPill>}
        </div>
      )}
      <div className="col-span-2">
        <TextField label="Merchant" {...text('merchant')} />
      </div>
      <DateField
        label="Date"
        // A misread date may be all that makes a receipt too old.
        disabled={isBusy}
        value={row.transaction_date ?? ''}
        onChange={(transaction_date) => change({ transaction_date })}
      />
      <NumberField
        label="Amount"
        prefix="$"
        decimals={2}
        disabled={disabled}
        value={amountOf(row)}
        onChange={(amount = 0) => change({ amount, amount_usd: amount })}
      />
      <SelectField
        label="Category"
        options={CATEGORIES}
        disabled={disabled}
        value={row.category ?? ''}
        onChange={(category) => change({ category })}
      />
      <TextField label="To / location" {...text('description')} />
      {row.category === 'Meals & Dining' && (
        <SelectField
          label="Meal type"
          options={MEAL_TYPES}
          disabled={disabled}
          value={row.meal_type ?? 'personal'}
          onChange={(meal_type) => change({ meal_type })}
        />
      )}
      {row.has_wine && (
        <div className="self-end pb-1.5">
          <Checkbox
            label={`Include wine${row.wine_amount == null ? '' : ` (${formatMoneyExact(Number(row.wine_amount))})`}`}
            disabled={disabled}
            checked={Boolean(row.include_wine)}
            onChange={(include_wine) => change({ include_wine })}
          />
        </div>
      )}
      <div className="col-span-full">
        <TextArea
          label="Notes"
          rows={1}
          disabled={disabled}
          value={row.note ?? row.notes ?? ''}
          onChange={({ target }) => change({ note: target.value, notes: target.value })}
        />
      </div>
    </div>
  );
}
