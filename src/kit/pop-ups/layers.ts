import { isFocusLost } from '../focus';

/** An open menu, dialog or drawer. */
type OpenLayer = {
  /** Layers with a higher `order` are on top. A layer keeps its number while hidden, so it returns to its place. */
  order: number;
  root: HTMLElement;
  /** The element that toggles the layer. A press on it does not count as a press outside. */
  trigger: Element | null;
  /** A modal layer blocks everything beneath it. */
  modal: boolean;
  /** The elements to return the focus to on closing, in order of preference. */
  from: HTMLElement[];
  /** What Escape and a press beside the layer do. */
  close: () => void;
  /** What Back does: a layer that Escape does not close asks first. */
  leave: () => void;
};

/** The open layers, innermost last. They share one set of listeners, or a single Escape would close them all. */
const layers: OpenLayer[] = [];
let lastOrder = 0;
let pressTaken = false;

/** What Escape does to a layer that only its own buttons close. */
export const nothing = () => {};

export const nextOrder = () => ++lastOrder;
export const innermost = () => layers.at(-1);
export const isDialogOpen = () => layers.some(({ modal }) => modal);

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
  // A field inside a dialog may handle the key itself. `Layer` handles the keys that bubble up unhandled.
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

/** Whether the current press has already closed a menu, and so must not close the dialog beneath it too. */
export const isPressTaken = () => pressTaken;

const isVisible = (element: Element) => element.checkVisibility?.() ?? true;
export const canTakeFocus = (element: Element) =>
  element.isConnected && !element.matches(':disabled') && isVisible(element);

/** The tab stops inside `root`, in document order. */
const focusables = (root: Element) =>
  [
    ...root.querySelectorAll<HTMLElement>(
      'a[href], button, input, select, textarea, summary, iframe, [tabindex], [contenteditable]',
    ),
  ].filter((element) => element.tabIndex >= 0 && canTakeFocus(element));

type KeyPress = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'preventDefault'>;

/** What Escape and Tab do inside a modal layer, when nothing in it has handled them. */
export function handleModalKey(event: KeyPress, root: Element, close: () => void) {
  if (event.key === 'Escape') {
    event.preventDefault();
    close();
  } else if (leavesByTab(event, root)) {
    event.preventDefault();
    wrapFocus(event, root);
  }
}

/** Whether this key press tabs past the last control of `root` or, with Shift, past the first. */
export function leavesByTab({ key, shiftKey }: Pick<KeyPress, 'key' | 'shiftKey'>, root: Element) {
  if (key !== 'Tab') return false;
  const stops = focusables(root);
  const focused = stops.indexOf(document.activeElement as HTMLElement);
  return stops.length === 0 || (shiftKey ? focused <= 0 : focused === stops.length - 1);
}

/** Focuses the first control of `root` (the last with Shift), so that Tab stays inside a dialog. */
export function wrapFocus({ shiftKey }: Pick<KeyPress, 'shiftKey'>, root: Element) {
  focusables(root)
    .at(shiftKey ? -1 : 0)
    ?.focus();
}

/** The innermost open dialog that contains the element. */
export const dialogAround = (element: Element) => layers.findLast(({ modal, root }) => modal && root.contains(element));

/** The focused element, followed by those focused before its layer opened, in case that layer closes first. */
export function focusTrail(): HTMLElement[] {
  const focused = document.activeElement;
  if (!(focused instanceof HTMLElement) || focused === document.body) return [];
  return [focused, ...(layers.findLast(({ root }) => root.contains(focused))?.from ?? [])];
}

function isBehindDialog(element: Element) {
  const at = layers.findLastIndex(({ modal }) => modal);
  return at >= 0 && !layers.slice(at).some(({ root }) => root.contains(element));
}

/** Restores the focus only if it was lost, because the user may already have moved to another field. */
export function returnFocus(trail: HTMLElement[]) {
  if (!isFocusLost()) return;
  const below = innermost();
  const place =
    trail.find((element) => canTakeFocus(element) && !isBehindDialog(element)) ?? (below && focusables(below.root)[0]);
  place?.focus({ preventScroll: true });
}
