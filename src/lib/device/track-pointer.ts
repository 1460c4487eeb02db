type PointerDown = Pick<PointerEvent, 'button' | 'pointerId' | 'clientX' | 'clientY' | 'preventDefault'> & {
  currentTarget: Element;
};

/** Runs a step of pointer capture, which browsers refuse for a pointer that is gone already. */
function tryCapture(step: () => void) {
  try {
    step();
  } catch {
    // The listeners on the window follow the pointer without the capture.
  }
}

/**
 * Follows the drag that begins with `down`. `onMove` gets the distance from the start in pixels, and `onEnd` runs once.
 * The element needs the class `touch-none`, or a finger scrolls the page instead.
 */
export function trackPointer(down: PointerDown, onMove: (dx: number, dy: number) => void, onEnd?: () => void) {
  if (down.button !== 0) return;
  down.preventDefault();
  const { currentTarget: element, pointerId, clientX, clientY } = down;
  tryCapture(() => element.setPointerCapture(pointerId));

  function move(event: PointerEvent) {
    if (event.pointerId !== pointerId) return;
    // A mouse button that was released outside the window sends no event of its own.
    if (event.pointerType === 'mouse' && event.buttons === 0) end(event);
    else onMove(event.clientX - clientX, event.clientY - clientY);
  }
  function end(event: Event) {
    if ((event as PointerEvent).pointerId !== pointerId) return;
    window.removeEventListener('pointermove', move);
    window.removeEventListener('pointerup', end);
    window.removeEventListener('pointercancel', end);
    element.removeEventListener('lostpointercapture', end);
    tryCapture(() => element.releasePointerCapture(pointerId));
    onEnd?.();
  }
  window.addEventListener('pointermove', move);
  window.addEventListener('pointerup', end);
  window.addEventListener('pointercancel', end);
  element.addEventListener('lostpointercapture', end);
}
