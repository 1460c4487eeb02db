import { type RefObject, useEffect, useState } from 'react';

/**
 * How many pixels of `foot` a phone's keyboard covers while the focus is inside it. Phone browsers lay the keyboard
 * over the page without making the page shorter.
 */
export function useKeyboardInset(foot: RefObject<HTMLElement | null>) {
  const [inset, setInset] = useState(0);
  useEffect(() => {
    const viewport = window.visualViewport;
    if (!viewport) return;
    const measure = () => {
      const element = foot.current;
      // A page that is zoomed in also reaches beyond the visual viewport.
      if (!element?.contains(document.activeElement) || viewport.scale > 1.01) return setInset(0);
      const bottom = Math.min(element.getBoundingClientRect().bottom, document.documentElement.clientHeight);
      setInset(Math.max(0, Math.round(bottom - viewport.offsetTop - viewport.height)));
    };
    viewport.addEventListener('resize', measure);
    viewport.addEventListener('scroll', measure);
    return () => {
      viewport.removeEventListener('resize', measure);
      viewport.removeEventListener('scroll', measure);
    };
  }, [foot]);
  return inset;
}
