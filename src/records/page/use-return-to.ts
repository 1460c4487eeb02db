import { useEffect, useEffectEvent, useRef } from 'react';
import { isFocusLost } from '../../kit/focus';

/**
 * On mount, focuses the row that the user had opened, which also scrolls it into view. Attach the returned ref to the
 * container of the rows; each row needs its id as `data-row`.
 */
export function useReturnTo(id: string | null) {
  const holder = useRef<HTMLDivElement>(null);
  const goOn = useEffectEvent(() => {
    if (id === null || !isFocusLost()) return;
    holder.current?.querySelector<HTMLElement>(`[data-row="${CSS.escape(id)}"] button`)?.focus();
  });
  useEffect(() => goOn(), []);
  return holder;
}
