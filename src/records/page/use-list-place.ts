import { useLayoutEffect, useRef } from 'react';
import { isFocusLost } from '../../kit/focus';

/**
 * Opens a record scrolled to the top, and restores the list's scroll position and focus when the record closes. Attach
 * the returned ref to the element that contains both.
 */
export function useListPlace(openId: string | null) {
  const holder = useRef<HTMLDivElement>(null);
  const listTop = useRef(0);
  const lastOpenId = useRef('');
  useLayoutEffect(() => {
    const box = holder.current?.closest('main');
    box?.scrollTo(0, openId === null ? listTop.current : 0);
    if (openId !== null) {
      lastOpenId.current = openId;
      return;
    }
    // Closing the record loses the focus, so it returns to the record's row, unless the user has already moved it.
    if (isFocusLost()) {
      const row = holder.current?.querySelector(`[data-row="${CSS.escape(lastOpenId.current)}"]`);
      row?.querySelector('button')?.focus({ preventScroll: true });
    }
    const remember = () => {
      listTop.current = box?.scrollTop ?? 0;
    };
    box?.addEventListener('scroll', remember, { passive: true });
    return () => box?.removeEventListener('scroll', remember);
  }, [openId]);
  return holder;
}
