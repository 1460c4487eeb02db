import { useEffect, useEffectEvent, useRef } from 'react';

/** How near the end of the page, in px, the next rows are drawn. */
const NEAR = 200;

/** Asks for more rows when the page is scrolled near its end. Mount it below a list while rows are held back. */
export function MoreOnScroll({ visible, onMore }: { visible: number; onMore: () => void }) {
  const mark = useRef<HTMLSpanElement>(null);
  const more = useEffectEvent(onMore);
  useEffect(() => {
    const page = mark.current?.closest('main');
    if (!page || !visible) return;
    // In a window tall enough for all drawn rows nothing can be scrolled, and the rest would be out of reach.
    const fill = () => {
      if (page.clientHeight > 0 && page.scrollHeight <= page.clientHeight) more();
    };
    const follow = () => {
      if (page.scrollTop + page.clientHeight >= page.scrollHeight - NEAR) more();
    };
    fill();
    const listening = new AbortController();
    page.addEventListener('scroll', follow, { passive: true, signal: listening.signal });
    window.addEventListener('resize', fill, { signal: listening.signal });
    return () => listening.abort();
  }, [visible]);
  return <span ref={mark} hidden />;
}
