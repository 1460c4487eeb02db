import { useLayoutEffect, useRef } from 'react';
import { focusLandmark, isFocusLost } from './focus';

/**
 * A control that is disabled or removed while its work runs loses the focus. Put the returned ref on an element around
 * it: when `busy` ends, the focus returns to the control, or to that element if the control is gone.
 */
export function useKeptFocus<Area extends HTMLElement>(busy: boolean) {
  const area = useRef<Area>(null);
  const started = useRef<{ from: Element | null }>(null);
  useLayoutEffect(() => {
    const from = started.current?.from;
    const hasEnded = started.current !== null && !busy;
    started.current = busy ? { from: document.activeElement } : null;
    if (!hasEnded || !area.current || !isFocusLost()) return;
    if (from instanceof HTMLElement && area.current.contains(from)) from.focus({ preventScroll: true });
    else focusLandmark(area.current);
  }, [busy]);
  return area;
}
