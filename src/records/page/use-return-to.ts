import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Coming back to a list, a person goes on from the row that they had opened: it is in view, and the keyboard stands on
 * it. The ref belongs to what holds the rows; each has its id as `data-row`.
 */
export function useReturnTo(id: string | null) {
  const holder = useRef<HTMLDivElement>(null);
  const goOn = useEffectEvent(() => {
    if (id === null || document.activeElement !== document.body) return;
    holder.current?.querySelector<HTMLElement>(`[data-row="${CSS.escape(id)}"] button`)?.focus();
  });
  useEffect(() => goOn(), []);
  return holder;
}
