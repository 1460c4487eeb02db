import { useState } from 'react';
import { fieldClass } from '../../../kit/fields/Field';

type ItemIdInputProps = { name: string; value: string; onChange: (value: string) => void };

/**
 * Takes an item ID in capitals. While somebody types, the field only looks like them: capitals that are written back would
 * move the typing position, and break off a word that a phone's keyboard composes.
 */
export function ItemIdInput({ name, value, onChange }: ItemIdInputProps) {
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <input
      aria-label={name}
      autoComplete="off"
      className={`${fieldClass} ${typed === null ? '' : 'uppercase'}`}
      value={typed ?? value}
      onChange={({ target }) => {
        setTyped(target.value);
        onChange(target.value.toUpperCase());
      }}
      onBlur={() => setTyped(null)}
    />
  );
}
