import { useRef, useState } from 'react';
import { buttonClass, SecondaryButton } from '../../kit/Button';
import { DateField } from '../../kit/fields/DateField';

type FeeControlProps = {
  isOff: boolean;
  /** An ended fee can only be turned on with a new end date. */
  isEnded: boolean;
  today: string;
  isOpen: boolean;
  onOpen: (isOpen: boolean) => void;
  busy: boolean;
  onTurn: (newEnd?: string) => void;
};

/** Turns a recurring fee off or on in two presses. One button takes both, so that the focus stays on it. */
export function FeeControl({ isOff, isEnded, today, isOpen, onOpen, busy, onTurn }: FeeControlProps) {
  const [newEnd, setNewEnd] = useState('');
  const control = useRef<HTMLDivElement>(null);
  const [label, busyLabel] = isOff ? ['Turn on', 'Turning on…'] : ['Turn off', 'Turning off…'];
  const press = () => {
    if (isOpen) return onTurn(isEnded ? newEnd : undefined);
    setNewEnd('');
    onOpen(true);
  };
  const cancel = () => {
    onOpen(false);
    // The button may be disabled until the control is drawn as closed.
    requestAnimationFrame(() => control.current?.querySelector('button')?.focus());
  };
  return (
    <div
      ref={control}
      className={`mt-1.5 flex flex-wrap items-end gap-2 justify-self-start ${isOpen ? 'rounded-md bg-sunken p-3' : ''}`}
    >
      {isOpen && isEnded && (
        <DateField autoFocus label="New end date" min={today} value={newEnd} onChange={setNewEnd} />
      )}
      <button
        type="button"
        className={isOpen ? buttonClass('primary') : buttonClass('secondary', 'sm', 'tap')}
        disabled={busy || (isOpen && isEnded && newEnd < today)}
        onClick={press}
      >
        {isOpen && busy ? busyLabel : label}
      </button>
      {isOpen && (
        <SecondaryButton disabled={busy} onClick={cancel}>
          Cancel
        </SecondaryButton>
      )}
    </div>
  );
}
