import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { type MenuPlacementOptions, placeAnchoredMenu } from './place-anchored-menu';

/** Keeps a panel beside what it belongs to. Given the panel, its real height decides on which side. */
export function usePlacement(
  anchor: HTMLElement,
  options: MenuPlacementOptions,
  panel?: RefObject<HTMLElement | null>,
) {
  const place = (menuHeight?: number) => placeAnchoredMenu(anchor.getBoundingClientRect(), { ...options, menuHeight });
  const [{ left, top, bottom, width, maxHeight }, setPlacement] = useState(() => place());

  const follow = useEffectEvent(() => {
    const next = place(panel?.current?.offsetHeight);
    setPlacement((last) => (JSON.stringify(last) === JSON.stringify(next) ? last : next));
  });
  // Without a list of reasons: whatever was drawn anew may have changed its height.
  useLayoutEffect(() => follow());
  useEffect(() => {
    const move = () => follow();
    // The end of an animation: a menu may open in a drawer that is still coming in.
    const moments = ['resize', 'scroll', 'animationend'];
    for (const moment of moments) window.addEventListener(moment, move, true);
    return () => {
      for (const moment of moments) window.removeEventListener(moment, move, true);
    };
  }, []);
  return { left, top, bottom, width, maxHeight };
}
