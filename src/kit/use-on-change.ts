import { useEffect, useEffectEvent, useRef } from 'react';

/** Calls `onChange` whenever `value` has changed, but not on mounting. */
export function useOnChange(value: unknown, onChange: () => void) {
  const seen = useRef(value);
  const tell = useEffectEvent(onChange);
  useEffect(() => {
    if (!Object.is(seen.current, value)) tell();
    seen.current = value;
  }, [value]);
}
