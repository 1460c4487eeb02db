/** The selection inside `area`, or null when the selection is elsewhere on the page. */
export function selectedRange(area: Element): Range | null {
  const selection = document.getSelection();
  const range = selection?.rangeCount ? selection.getRangeAt(0) : null;
  return range && area.contains(range.commonAncestorContainer) ? range : null;
}

export function selectRange(range: Range) {
  const selection = document.getSelection();
  selection?.removeAllRanges();
  selection?.addRange(range);
}

/** A collapsed range at the end of `area`, for inserting text before the user has placed the caret. */
export function endOf(area: Element) {
  const range = document.createRange();
  range.selectNodeContents(area);
  range.collapse(false);
  return range;
}

/** Replaces the selection with plain text. `execCommand` is tried first, because only its edits can be undone. */
export function insertText(area: Element, text: string) {
  const range = selectedRange(area);
  if (!range || document.execCommand('insertText', false, text)) return;
  const lines = text.split(/\r?\n/).flatMap((line, index) => (index ? [document.createElement('br'), line] : [line]));
  const piece = document.createDocumentFragment();
  piece.append(...lines);
  range.deleteContents();
  range.insertNode(piece);
  range.collapse(false);
  selectRange(range);
}

/** The caret position at a point in the window, or null if the browser can't tell. */
export function rangeAt(x: number, y: number): Range | null {
  const place = document.caretPositionFromPoint?.(x, y);
  if (!place) return null;
  const range = document.createRange();
  range.setStart(place.offsetNode, place.offset);
  return range;
}
