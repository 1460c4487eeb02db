/** One thing that lies over the page: a menu, a dialog, a drawer. */
type OpenLayer = {
  /** Higher lies further in. It keeps its number, so that it returns to its place after a time in hiding. */
  order: number;
  root: HTMLElement;
  /** What opened it, and closes it again by itself: a press there is no press outside. */
  trigger: Element | null;
  /** Nothing beneath can be used while it is open. */
  modal: boolean;
  /** Where the focus goes afterwards, best first. */
  from: HTMLElement[];
  close: () => void;
};

/** Innermost last. One list and one pair of listeners: with one for each, a single key would close them all. */
const layers: OpenLayer[] = [];
let lastOrder = 0;
let pressTaken = false;

export const nextOrder = () => ++lastOrder;
export const innermost = () => layers.at(-1);

export function addLayer(layer: OpenLayer) {
  if (layers.length === 0) {
    document.addEventListener('keydown', onKeyDown, true);
    document.addEventListener('pointerdown', onPointerDown, true);
  }
  layers.push(layer);
  layers.sort((a, b) => a.order - b.order);
  return () => {
    layers.splice(layers.indexOf(layer), 1);
    if (layers.length > 0) return;
    document.removeEventListener('keydown', onKeyDown, true);
    document.removeEventListener('pointerdown', onPointerDown, true);
  };
}

function onKeyDown(event: KeyboardEvent) {
  const top = innermost();
  if (!top || event.isComposing) return;
  // A field in a dialog may want the key for itself. The dialog then gets what is left over, see `Layer`.
  if (top.modal && contains(top.root, event.target)) return;
  if (event.key === 'Escape') {
    event.preventDefault();
    event.stopPropagation();
    top.close();
  } else if (event.key === 'Tab' && top.modal) {
    event.preventDefault();
    wrapFocus(event, top.root);
  }
}

function onPointerDown({ target }: PointerEvent) {
  const top = innermost();
  if (!top || top.modal || contains(top.root, target) || contains(top.trigger, target)) return;
  pressTaken = true;
  const forget = () => {
    pressTaken = false;
  };
  window.addEventListener('pointerdown', forget, { capture: true, once: true });
  top.close();
}

const contains = (outer: Element | null, target: EventTarget | null) =>
  target instanceof Node && outer !== null && outer.contains(target);

/** The present press has closed a menu and must not close the dialog beneath it too. */
export const isPressTaken = () => pressTaken;

const isVisible = (element: Element) => element.checkVisibility?.() ?? true;

/** What the Tab key stops at, in its order. */
const focusables = (root: Element) =>
  [
    ...root.querySelectorAll<HTMLElement>(
      'a[href], button, input, select, textarea, summary, [tabindex], [contenteditable]',
    ),
  ].filter((element) => element.tabIndex >= 0 && !element.matches(':disabled') && isVisible(element));

/** Whether this Tab goes past the last control of `root` or, backwards, the first. */
export function leavesByTab({ key, shiftKey }: { key: string; shiftKey: boolean }, root: Element) {
  if (key !== 'Tab') return false;
  const stops = focusables(root);
  const now = stops.indexOf(document.activeElement as HTMLElement);
  return stops.length === 0 || (shiftKey ? now <= 0 : now === stops.length - 1);
}

/** Goes on from the last control to the first and back, so that the keyboard stays in a dialog. */
export function wrapFocus({ shiftKey }: { shiftKey: boolean }, root: Element) {
  focusables(root)
    .at(shiftKey ? -1 : 0)
    ?.focus();
}

/** The dialog in which an element stands. */
export const dialogAround = (element: Element) => layers.findLast(({ modal, root }) => modal && root.contains(element));

/** Who has the focus now and, since a menu may be gone by then, who had it before that menu opened. */
export function focusTrail(): HTMLElement[] {
  const now = document.activeElement;
  if (!(now instanceof HTMLElement) || now === document.body) return [];
  return [now, ...(layers.findLast(({ root }) => root.contains(now))?.from ?? [])];
}

/** Only a lost focus is put back: somebody may have gone on to another field already. */
export function returnFocus(trail: HTMLElement[]) {
  if (document.activeElement && document.activeElement !== document.body) return;
  const below = innermost();
  const place =
    trail.find((element) => element.isConnected && isVisible(element)) ?? (below && focusables(below.root)[0]);
  place?.focus({ preventScroll: true });
}
