const CONTROLS = 'button, a, label, [contenteditable]';
/**
 * A double click presses these buttons only once, or it would close the menu that it has opened. `data-once` marks others
 * that do so, and those that remove a row from a list without ids: there, React gives the removed row's button to the next.
 */
const PRESSED_ONCE = 'button[aria-expanded], button[data-once]';

function pressOf({ target, clientX: x, clientY: y }: MouseEvent) {
  if (!(target instanceof Element)) return;
  const control = target.closest(CONTROLS) ?? target;
  // React keeps one element for two buttons that take turns in a place; only the text tells them apart.
  return { control, text: control.matches('button') ? control.textContent : '', x, y };
}
type Press = NonNullable<ReturnType<typeof pressOf>>;

function hasTakenPlace(first: Press, { control, text, x, y }: Press) {
  if (control === first.control) return text !== first.text || control.matches(PRESSED_ONCE);
  // Events give whole pixels, so a press on a button's very edge can seem to lie outside it.
  if (x === first.x && y === first.y) return true;
  // A touch screen also counts two quick taps on neighbours as a double click.
  const { left, right, top, bottom } = control.getBoundingClientRect();
  return first.x >= left && first.x <= right && first.y >= top && first.y <= bottom;
}

/**
 * Makes a double click one intent on the whole page: whatever has taken the place of the thing that got the first click
 * (the next step's button, a dialog or its backdrop, the row beneath a closed dialog) does not get the second.
 * The browser does the counting, so single clicks and keys are never held back. Returns a stop function.
 */
export function guardDoubleClicks() {
  let first: Press | undefined;
  let isStray = false;
  const guard = (event: MouseEvent) => {
    if (event.type === 'mousedown') {
      const press = pressOf(event);
      if (event.detail <= 1) first = press;
      isStray = Boolean(first && press && hasTakenPlace(first, press));
    }
    if (!isStray || event.detail <= 1) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const types = ['mousedown', 'click', 'dblclick'] as const;
  for (const type of types) window.addEventListener(type, guard, true);
  return () => {
    for (const type of types) window.removeEventListener(type, guard, true);
  };
}
