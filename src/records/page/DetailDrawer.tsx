import { type ReactNode, type TouchEvent, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { IconButton } from '../../kit/Button';
import { XIcon } from '../../kit/icons';
import { Overlay } from '../../kit/pop-ups/Overlay';

/** How far a finger has to push the sheet to close it. */
const SWIPE_TO_CLOSE = 90;

type DetailDrawerProps = { title: string; onClose: () => void; children: ReactNode };

/** The side column where there is no room for it: a sheet from the right that a finger can push away again. */
export function DetailDrawer({ title, onClose, children }: DetailDrawerProps) {
  /** Where the finger went down and how far the sheet has followed it; null while no finger holds it. */
  const [swipe, setSwipe] = useState<{ from: number; shift: number } | null>(null);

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
    if (swipe && finger && touches.length === 1) {
      // At once: the finger may be gone before React would draw.
      flushSync(() => setSwipe({ ...swipe, shift: Math.max(0, finger.clientX - swipe.from) }));
    }
  };
  const letGo = () => {
    setSwipe(null);
    if (swipe && swipe.shift >= SWIPE_TO_CLOSE) onClose();
  };

  return (
    <Overlay onClose={onClose} closeLabel="Close details">
      <div className="absolute inset-y-0 right-0 w-full animate-drawer sm:max-w-88">
        <div
          role="dialog"
          aria-modal="true"
          aria-label={`${title} details`}
          tabIndex={-1}
          onTouchStart={({ touches, currentTarget, target }) => {
            const finger = touches[0];
            // React also tells of fingers on the menus opened from here, which stand elsewhere on the page.
            const isHere = currentTarget.contains(target as Node);
            if (finger && touches.length === 1 && isHere) setSwipe({ from: finger.clientX, shift: 0 });
          }}
          onTouchMove={follow}
          onTouchEnd={letGo}
          onTouchCancel={letGo}
          style={swipe ? { transform: `translateX(${swipe.shift}px)` } : { transition: 'transform 180ms ease-out' }}
          // Left to the browser, the same swipe would also go back a page.
          className="flex h-full touch-pan-y touch-pinch-zoom flex-col bg-raised pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)] shadow-dialog outline-none"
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
