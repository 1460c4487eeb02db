import { boxStyle } from '../../files/preview/page-geometry';
import { isImageDataUrl, isSignedByHand, type StoredField, typeLabel } from './signing-rules';

export const SCRIPT_FONT = { fontFamily: '"Brush Script MT", "Segoe Script", cursive' };

/** The colour and the marks of a ticked box with which the server prints the signed copy. */
const PRINT_INK = '#121a2e';
const TICKED = ['yes', 'true', '1', 'x', 'checked'];

type ValueProps = { field: StoredField; value: string };

export const Drawing = ({ field, value, className = 'object-left' }: ValueProps & { className?: string }) => (
  <img src={value} alt={typeLabel(field)} draggable={false} className={`size-full object-contain ${className}`} />
);

export const Tick = () => (
  <svg viewBox="0 0 10 10" role="img" aria-label="Ticked" className="size-full">
    <polyline points="2,5.5 4.2,8 8,2" fill="none" stroke={PRINT_INK} strokeWidth={1.2} />
  </svg>
);

function ReadOnlyValue({ field, value }: ValueProps) {
  if (field.field_type === 'checkbox') return <span className="mx-auto">{value === 'yes' && '✓'}</span>;
  if (isSignedByHand(field) && isImageDataUrl(value)) return <Drawing field={field} value={value} />;
  return <span className="truncate px-[0.4cqw]">{value}</span>;
}

/** Another signer's field. */
export const ReadOnlyFieldBox = ({ field, value }: ValueProps) => (
  <div
    data-field-id={field.id}
    style={boxStyle(field)}
    className="pointer-events-none absolute flex items-center bg-hover text-[1.7cqw] leading-tight ring-1 ring-paper-line"
  >
    <ReadOnlyValue field={field} value={value} />
  </div>
);

/** A value as it will be printed. `shape` is the page's height divided by its width. */
export function FieldPreviewValue({ field, value, shape }: ValueProps & { shape: number }) {
  if (!value.trim()) return null;
  if (field.field_type === 'checkbox') return TICKED.includes(value.toLowerCase()) && <Tick />;
  if (isImageDataUrl(value)) return <Drawing field={field} value={value} className="object-center" />;
  const style = {
    color: PRINT_INK,
    fontFamily: 'Helvetica, Arial, sans-serif',
    fontStyle: isSignedByHand(field) ? 'italic' : 'normal',
    fontSize: `${Math.min((12 / 720) * 100, field.height * shape * 0.92)}cqw`,
  };
  return (
    <span style={style} className="flex size-full items-center whitespace-pre leading-none">
      {value}
    </span>
  );
}
