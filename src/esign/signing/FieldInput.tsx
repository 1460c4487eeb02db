import { useState } from 'react';
import { DateInput } from '../../kit/fields/DateInput';
import { Drawing, SCRIPT_FONT, Tick } from './field-values';
import { SignaturePadDialog } from './SignaturePadDialog';
import { isImageDataUrl, isSignedByHand, type StoredField, typeLabel } from './signing-rules';

type FieldInputProps = { field: StoredField; value: string; onChange: (value: string) => void };

/**
 * On a touch screen a field may be 15 px high, while its input must have 16 px text or the page zooms. So the input is
 * drawn at half its size, and opens to a full-size box over the page while it has the focus.
 */
const ON_TOUCH =
  'touch:not-focus:size-[200%] touch:not-focus:scale-50 touch:not-focus:[&::-webkit-calendar-picker-indicator]:hidden touch:focus:z-sticky touch:focus:h-11 touch:focus:min-w-44 touch:focus:rounded-md touch:focus:bg-paper touch:focus:px-2.5 touch:focus:shadow-menu';

/** The control that fills an editable field's box. `data-field-input` tells it apart from the box's handles. */
export function FieldInput({ field, value, onChange }: FieldInputProps) {
  const label = typeLabel(field);
  if (isSignedByHand(field)) return <SignatureInput field={field} value={value} onChange={onChange} />;
  if (field.field_type === 'checkbox') {
    return (
      <>
        {value === 'yes' && <Tick />}
        <input
          data-field-input
          type="checkbox"
          aria-label={label}
          checked={value === 'yes'}
          onChange={({ target }) => onChange(target.checked ? 'yes' : '')}
          className="-translate-1/2 absolute top-1/2 left-1/2 size-full cursor-pointer appearance-none max-md:min-h-6 max-md:min-w-6"
        />
      </>
    );
  }
  const opensLeftward = field.x + field.width / 2 > 50;
  const isDate = field.field_type === 'date';
  // Safari shows today's date in an empty field, as if it were filled in.
  const hidesDate = isDate && !value;
  const look = {
    'data-field-input': true,
    'aria-label': label,
    className: `absolute top-0 size-full min-w-0 appearance-none px-1 text-[clamp(0.6875rem,1.7cqw,0.875rem)] leading-tight outline-offset-0 ${ON_TOUCH} ${opensLeftward ? 'right-0 origin-top-right' : 'left-0 origin-top-left'} ${hidesDate ? 'peer not-focus:text-transparent' : ''}`,
  };
  const input = isDate ? (
    <DateInput {...look} value={value} onChange={onChange} />
  ) : (
    <input
      {...look}
      type="text"
      inputMode={field.field_type === 'email' ? 'email' : undefined}
      // The browser must not remember a taxpayer or bank account number.
      autoComplete={field.sensitive ? 'off' : undefined}
      placeholder={label}
      value={value}
      onChange={({ target }) => onChange(target.value)}
    />
  );
  return (
    <>
      {input}
      {hidesDate && (
        <span
          aria-hidden="true"
          className="pointer-events-none absolute inset-0 flex items-center truncate px-1 text-[clamp(0.6875rem,1.7cqw,0.875rem)] text-ink-3 leading-tight peer-focus:hidden"
        >
          {label}
        </span>
      )}
    </>
  );
}

function SignatureInput({ field, value, onChange }: FieldInputProps) {
  const [isOpen, setIsOpen] = useState(false);
  const label = typeLabel(field);
  return (
    <>
      <div style={SCRIPT_FONT} className="flex size-full items-center">
        {isImageDataUrl(value) ? (
          <Drawing field={field} value={value} />
        ) : (
          <span
            className={`truncate px-[0.5cqw] leading-tight ${value ? 'text-[2.6cqw]' : 'text-[2.2cqw] text-ink-3'}`}
          >
            {value || `${label} — tap to draw`}
          </span>
        )}
      </div>
      <button
        data-field-input
        type="button"
        aria-label={`${value ? 'Edit' : 'Add'} ${label}`}
        onClick={() => setIsOpen(true)}
        className="max-md:after:-bottom-3 absolute inset-0 outline-offset-0 after:absolute after:inset-0"
      />
      {isOpen && (
        <SignaturePadDialog
          title={field.field_type === 'initial' ? 'Initial here' : 'Sign here'}
          initialValue={value}
          onCancel={() => setIsOpen(false)}
          onSave={(signature) => {
            onChange(signature);
            setIsOpen(false);
          }}
        />
      )}
    </>
  );
}
