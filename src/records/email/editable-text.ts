/** What is selected in an area; null while the selection is elsewhere on the page. */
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

/** The end of an area, for text that goes where nobody has put the caret yet. */
export function endOf(area: Element) {
  const range = document.createRange();
  range.selectNodeContents(area);
  range.collapse(false);
  return range;
}

/** Puts plain text in the place of what is selected. The browser's own command can be undone, so it goes first. */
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

/** The caret where the pointer is, as far as the browser can tell. */
export function rangeAt(x: number, y: number): Range | null {
  const place = document.caretPositionFromPoint?.(x, y);
  if (!place) return null;
  const range = document.createRange();
  range.setStart(place.offsetNode, place.offset);
  return range;
}
