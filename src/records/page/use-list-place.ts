import { useLayoutEffect, useRef } from 'react';

/**
 * A record opens at its top, and its list comes back where it was left, for the keyboard too. The ref belongs to what
 * holds them both.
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
    // The button that was pressed went with the record. Who has pressed another one stays there.
    if (document.activeElement === document.body) {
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
