import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { type MenuPlacementOptions, placeAnchoredMenu } from './place-anchored-menu';

/** Keeps a panel positioned next to its anchor. With `panel`, the measured height decides on which side. */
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
  // This effect has no dependency list, because any render may change the panel's height.
  useLayoutEffect(() => follow());
  useEffect(() => {
    const move = () => follow();
    // `animationend` matters because a menu may open in a drawer that is still sliding in.
    const moments = ['resize', 'scroll', 'animationend'];
    for (const moment of moments) window.addEventListener(moment, move, true);
    return () => {
      for (const moment of moments) window.removeEventListener(moment, move, true);
    };
  }, []);
  return { left, top, bottom, width, maxHeight };
}
