import { useLayoutEffect, useRef } from 'react';

/** A record opens at its top, and its list comes back where it was left. The ref belongs to what holds them both. */
export function useListPlace(openId: string | null) {
  const holder = useRef<HTMLDivElement>(null);
  const listTop = useRef(0);
  const isOpen = openId !== null;
  useLayoutEffect(() => {
    const box = holder.current?.closest('main');
    if (!box) return;
    box.scrollTop = isOpen ? 0 : listTop.current;
    if (isOpen) return;
    const remember = () => {
      listTop.current = box.scrollTop;
    };
    box.addEventListener('scroll', remember, { passive: true });
    return () => box.removeEventListener('scroll', remember);
  }, [isOpen]);
  return holder;
}
