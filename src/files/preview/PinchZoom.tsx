import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { clampToRange } from './page-geometry';

const DOUBLE_TAP_MS = 280;
/** Up to this scale, the content counts as not zoomed. */
const NEARLY_ONE = 1.05;

const distanceOf = (a: Touch, b: Touch) => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);

/** Turns pinches and double taps on `area` into scales. Gives back the function that stops it. */
function watchTouches(area: HTMLElement, scaleNow: () => number, setScale: (scale: number) => void) {
  let pinch: { distance: number; scale: number } | null = null;
  let tappedAt: number | null = null;

  function start(event: TouchEvent) {
    const [first, second, third] = event.touches;
    pinch = null;
    if (!first || third) return;
    if (second) {
      pinch = { distance: distanceOf(first, second), scale: scaleNow() };
      tappedAt = null;
    } else if (tappedAt !== null && Date.now() - tappedAt < DOUBLE_TAP_MS) {
      event.preventDefault();
      setScale(scaleNow() > NEARLY_ONE ? 1 : 1.75);
      tappedAt = null;
    } else {
      tappedAt = Date.now();
    }
  }
  function move(event: TouchEvent) {
    const [first, second, third] = event.touches;
    if (!pinch?.distance || !first || !second || third) return;
    event.preventDefault();
    setScale(clampToRange((pinch.scale * distanceOf(first, second)) / pinch.distance, 1, 3));
  }
  const end = () => {
    pinch = null;
  };

  // React's own touch listeners are passive, and could not keep the browser from zooming the whole page.
  const listening = new AbortController();
  const options = { passive: false, signal: listening.signal };
  area.addEventListener('touchstart', start, options);
  area.addEventListener('touchmove', move, options);
  area.addEventListener('touchend', end, options);
  area.addEventListener('touchcancel', end, options);
  return () => listening.abort();
}

type PinchZoomProps = {
  /** Text keeps filling the width as it grows. Pictures must not: they would shrink by as much as they are zoomed. */
  reflows?: boolean;
  children: ReactNode;
};

/** A scrolling area that fills its parent's height, and whose content zooms by a pinch or a double tap. */
export function PinchZoom({ reflows = false, children }: PinchZoomProps) {
  const area = useRef<HTMLElement>(null);
  const [scale, setScale] = useState(1);
  const scaleNow = useEffectEvent(() => scale);
  useEffect(() => (area.current ? watchTouches(area.current, () => scaleNow(), setScale) : undefined), []);

  return (
    <div className="relative h-full min-h-0">
      <section
        ref={area}
        aria-label="Document preview"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard can scroll the area only while it has the focus.
        tabIndex={0}
        className="-outline-offset-2 h-full touch-pan-x touch-pan-y overflow-auto overscroll-contain"
      >
        <div
          className="origin-top-left p-px"
          style={
            scale === 1 ? undefined : { transform: `scale(${scale})`, width: reflows ? `${100 / scale}%` : undefined }
          }
        >
          {children}
        </div>
      </section>
      {scale > NEARLY_ONE && (
        <SecondaryButton size="sm" className="absolute top-2 right-2" onClick={() => setScale(1)}>
          Reset zoom
        </SecondaryButton>
      )}
    </div>
  );
}
