import type { MouseEvent } from 'react';

/** How far the mouse may slip during a click, in pixels. Such a slip selects a letter that nobody wants to copy. */
const SLIP = 8;

/** Where the last press on a row began. */
let start = { x: 0, y: 0 };

/** Belongs on each row whose click asks `hasSelectedText`. */
export function notePressStart({ clientX: x, clientY: y }: MouseEvent) {
  start = { x, y };
}

/** Whether a press on a row has just selected text in it, such as an amount to copy. It should then open nothing. */
export function hasSelectedText({ target, clientX, clientY, shiftKey }: MouseEvent) {
  // A press on a button selects no text, and what was selected before stays so.
  if ((target as Element).closest('button')) return false;
  // A click into selected text also finds it still selected. So only a drag counts, or a click that extends it by Shift.
  const isDrag = Math.hypot(clientX - start.x, clientY - start.y) > SLIP;
  return (isDrag || shiftKey) && getSelection()?.isCollapsed === false;
}
