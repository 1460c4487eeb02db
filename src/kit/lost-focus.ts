import { canTakeFocus, innermost } from './pop-ups/layers';

/** The control and the elements around it, nearest first. A row is followed by its neighbours. */
function placesNear(control: Element) {
  const places: (Element | null)[] = [];
  for (let at: Element | null = control; at && at !== document.body; at = at.parentElement) {
    places.push(at);
    if (at.matches('li, tr')) places.push(at.nextElementSibling, at.previousElementSibling);
  }
  return places.filter((place) => place instanceof HTMLElement);
}

/** Focuses the element, also if it is no control, and tells whether that worked. */
function park(element: HTMLElement) {
  const release = () => {
    element.removeAttribute('tabindex');
    element.removeAttribute('data-parked');
  };
  const isPlain = element.tabIndex < 0 && !element.hasAttribute('tabindex') && !element.isContentEditable;
  if (isPlain) {
    element.tabIndex = -1;
    element.setAttribute('data-parked', '');
  }
  element.focus({ preventScroll: true });
  const hasFocus = document.activeElement === element;
  if (isPlain && hasFocus) element.addEventListener('blur', release, { once: true });
  else if (isPlain) release();
  return hasFocus;
}

const needsRescue = () => document.activeElement?.matches('body, [data-parked], :disabled');

/**
 * Catches the focus when its control is removed or disabled, which would send the keyboard back to the top of the page.
 * The focus is parked on the nearest element that is left, and returns to the control if that is enabled again. It is
 * never moved to another control, where a second Enter would start something unasked. Returns a function that stops it.
 */
export function catchLostFocus() {
  // One trail for the page and one for each open layer, the latest last. A trail ends with a child of the body.
  let trails: HTMLElement[][] = [];
  let frame = 0;
  let isMoving = false;

  function remember({ target }: { target: EventTarget | null }) {
    if (isMoving || !(target instanceof Element)) return;
    const trail = placesNear(target);
    trails = [...trails.filter((old) => old.at(-1)?.isConnected && old.at(-1) !== trail.at(-1)), trail];
  }

  /**
   * A control that can still take the focus was left on purpose, so the focus never returns to it. It has gone to another
   * control, which may be disabled before it arrives, or was given up by a press on empty space.
   */
  function leave({ target, relatedTarget }: FocusEvent) {
    if (isMoving || !(target instanceof Element) || !canTakeFocus(target)) return;
    if (relatedTarget) return remember({ target: relatedTarget });
    // The browser also tells of a control that is just being removed. A date field gets the focus back at once.
    queueMicrotask(() => {
      if (target.isConnected && target !== document.activeElement) trails = [];
    });
  }

  function rescue() {
    frame = 0;
    if (!needsRescue()) return;
    const layer = innermost();
    const trail = trails.findLast((one) => one.at(-1)?.isConnected) ?? [];
    isMoving = true;
    for (const place of trail) {
      if (!canTakeFocus(place) || (layer?.modal && !layer.root.contains(place))) continue;
      if (park(place)) break;
    }
    isMoving = false;
  }

  // Waiting for the next frame lets a screen that knows a better place move the focus first.
  const changes = new MutationObserver(() => {
    if (trails.length > 0 && needsRescue()) frame ||= requestAnimationFrame(rescue);
  });
  remember({ target: document.activeElement });
  changes.observe(document.body, { subtree: true, childList: true, attributeFilter: ['disabled'] });
  document.addEventListener('focusin', remember);
  document.addEventListener('focusout', leave);
  return () => {
    changes.disconnect();
    cancelAnimationFrame(frame);
    document.removeEventListener('focusin', remember);
    document.removeEventListener('focusout', leave);
  };
}
