/** Moves the focus to something that is no control, such as a heading: it is read out, and Tab goes on from there. */
export function focusLandmark(element: HTMLElement) {
  element.tabIndex = -1;
  // With a lasting tab index, every press of the mouse inside the element would move the focus to it.
  element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
  element.focus({ preventScroll: true });
}

/**
 * Gives the focus to every pressed button, as most browsers do. Safari does not, so a dialog could not give the focus
 * back to the button that opened it. Returns a function that stops it.
 */
export function focusPressedButtons() {
  const focus = ({ target }: Event) => {
    const button = target instanceof Element && target.closest('button');
    // A button that works on a field leaves the focus there.
    if (button && document.activeElement?.contains(button)) button.focus({ preventScroll: true });
  };
  document.addEventListener('click', focus, true);
  return () => document.removeEventListener('click', focus, true);
}

/** Whether no control has the focus: it fell to the body, or `catchLostFocus` has parked it. */
export const isFocusLost = () => document.activeElement?.matches('body, [data-parked]') ?? true;

export function overlaps(one: Element, other: Element) {
  const [a, b] = [one.getBoundingClientRect(), other.getBoundingClientRect()];
  return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}

/** Marks what floats over the foot of the screen, for `scrollFocusClear`. */
export const coverMark = { 'data-covers-screen': '' };

const FOCUS_RING_ROOM = 8;

/** Scrolls the focused control out from under what floats over it: to the browser, a covered control is in view. */
export function scrollFocusClear(scroller: HTMLElement) {
  const focused = scroller.querySelector(':focus-visible:not([data-parked])');
  if (!focused || focused.closest('[data-covers-screen]')) return;
  const covers = [...document.querySelectorAll('[data-covers-screen]')];
  // The lowest cover comes first, since clearing it may bring the control under a higher one.
  covers.sort((a, b) => b.getBoundingClientRect().top - a.getBoundingClientRect().top);
  for (const cover of covers) {
    if (!overlaps(focused, cover)) continue;
    const { top, bottom } = focused.getBoundingClientRect();
    const covered = bottom + FOCUS_RING_ROOM - cover.getBoundingClientRect().top;
    // A tall control keeps its top in view.
    scroller.scrollTop += Math.min(covered, Math.max(0, top - scroller.getBoundingClientRect().top));
  }
}

/** As a `ref`, moves the focus to the element when it appears. */
export const takeFocus = (element: HTMLElement | null) => element?.focus();

/** As `onMouseDown`, leaves the focus and the caret in the field that a button works on. */
export const keepFocus = (event: { preventDefault(): void }) => event.preventDefault();
