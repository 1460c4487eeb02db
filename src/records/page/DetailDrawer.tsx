import { type ReactNode, type TouchEvent, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { IconButton } from '../../kit/Button';
import { XIcon } from '../../kit/icons';
import { Overlay } from '../../kit/pop-ups/Overlay';

/** The swipe distance in pixels that closes the drawer. */
const SWIPE_TO_CLOSE = 90;
/** How many pixels a finger may slip up or down before it counts as scrolling. */
const SLIP = 10;

type DetailDrawerProps = { title: string; onClose: () => void; children: ReactNode };

/** Shows a record's side column on narrow screens, as a drawer from the right that can be swiped away. */
export function DetailDrawer({ title, onClose, children }: DetailDrawerProps) {
  /** The start and current distance of a swipe, or null when there is none. */
  const [swipe, setSwipe] = useState<{ x: number; y: number; shift: number } | null>(null);

  useEffect(() => {
    const { style } = document.body;
    const before = style.overflow;
    style.overflow = 'hidden';
    return () => {
      style.overflow = before;
    };
  }, []);

  const follow = ({ touches }: TouchEvent) => {
    const finger = touches[0];
    if (!swipe || !finger || touches.length !== 1) return;
    const shift = Math.max(0, finger.clientX - swipe.x);
    const drift = Math.abs(finger.clientY - swipe.y);
    // A thumb that scrolls also drifts sideways.
    const isScrolling = drift > Math.max(SLIP, shift / 2);
    // The update is flushed because the touch may end before React would render, leaving `letGo` a stale distance.
    flushSync(() => setSwipe(isScrolling ? null : { ...swipe, shift }));
  };
  const letGo = () => {
    setSwipe(null);
    if (swipe && swipe.shift >= SWIPE_TO_CLOSE) onClose();
  };

  return (
    <Overlay onClose={onClose} closeLabel="Close details">
      <div className="absolute inset-y-0 right-0 w-full animate-drawer sm:max-w-100">
        <div
          role="dialog"
          aria-modal="true"
          aria-label={`${title} details`}
          tabIndex={-1}
          onTouchStart={({ touches, currentTarget, target }) => {
            const finger = touches[0];
            // React also bubbles touches from menus that this drawer opens in portals. Those must not start a swipe.
            const isHere = currentTarget.contains(target as Node);
            if (finger && touches.length === 1 && isHere) setSwipe({ x: finger.clientX, y: finger.clientY, shift: 0 });
          }}
          onTouchMove={follow}
          onTouchEnd={letGo}
          onTouchCancel={() => setSwipe(null)}
          style={swipe ? { transform: `translateX(${swipe.shift}px)` } : undefined}
          // The touch classes stop the browser from treating the same swipe as Back.
          className={`flex h-full touch-pan-y touch-pinch-zoom flex-col bg-raised pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)] shadow-dialog outline-none ${swipe ? '' : 'transition-transform duration-base ease-out'}`}
        >
          <div className="flex h-12 shrink-0 items-center justify-between gap-3 border-line border-b pr-2 pl-4">
            <h2 className="font-semibold text-base">Details</h2>
            <IconButton name="Close details" onClick={onClose}>
              <XIcon size={16} />
            </IconButton>
          </div>
          {children}
        </div>
      </div>
    </Overlay>
  );
}
