import { useRef, useState } from 'react';
import { LinkButton } from '../../kit/Button';
import { TextField } from '../../kit/fields/Field';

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
      className={`flex flex-wrap items-end gap-x-4 gap-y-1 justify-self-start text-xs ${isOpen ? 'rounded-md bg-sunken px-3 py-1.5' : ''}`}
    >
      {isOpen && isEnded && (
        <TextField
          autoFocus
          type="date"
          label="New end date"
          min={today}
          value={newEnd}
          onChange={({ target }) => setNewEnd(target.value)}
        />
      )}
      <LinkButton className="tap min-h-6" disabled={busy || (isOpen && isEnded && newEnd < today)} onClick={press}>
        {isOpen && busy ? busyLabel : label}
      </LinkButton>
      {isOpen && (
        <LinkButton className="tap min-h-6 text-ink-2!" disabled={busy} onClick={cancel}>
          Cancel
        </LinkButton>
      )}
    </div>
  );
}
