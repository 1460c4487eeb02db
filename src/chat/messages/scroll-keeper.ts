/** A reader who is nearer to the bottom than this many pixels follows new messages. */
const NEAR_BOTTOM = 80;

const bottomOf = (row: HTMLElement) => row.offsetTop + row.offsetHeight;

/**
 * Keeps a reader's place in a message list while its content changes: at the bottom, or else at the topmost row in
 * view. Browsers' own scroll anchoring is missing in some and rests at the very top, where older pages arrive.
 * `scroller` must be the offset parent of the rows.
 */
export function keepScroll(scroller: HTMLElement, content: HTMLElement) {
  let isAtBottom = true;
  let isHeld = false;
  let anchor: { row: HTMLElement; bottom: number } | undefined;
  let knownTop = scroller.scrollTop;
  let knownHeights = '';
  const rows = content.getElementsByTagName('article');

  function notePlace() {
    knownTop = scroller.scrollTop;
    let low = 0;
    let high = rows.length - 1;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (bottomOf(rows[middle] as HTMLElement) > knownTop) high = middle;
      else low = middle + 1;
    }
    const row = rows[low];
    anchor = row && { row, bottom: bottomOf(row) };
  }

  function scrollTo(top: number) {
    // Setting the position ends the momentum of a swipe, also when the value is the same.
    if (top !== scroller.scrollTop) scroller.scrollTop = top;
    notePlace();
  }

  function onScroll() {
    // The event of a scroll made here comes a frame later, when a picture may have moved the bottom away again.
    if (scroller.scrollTop === knownTop || scroller.clientHeight === 0) return;
    isAtBottom = scroller.scrollHeight - scroller.scrollTop - scroller.clientHeight < NEAR_BOTTOM;
    keepAnchor();
  }

  function keepAnchor() {
    const moved = anchor?.row.isConnected ? bottomOf(anchor.row) - anchor.bottom : 0;
    scrollTo(scroller.scrollTop + (isAtBottom && !isHeld ? 0 : moved));
  }

  function restore() {
    if (scroller.clientHeight === 0) return;
    // The reader may have scrolled up in this very frame, before the event has come.
    if (scroller.scrollTop < Math.min(knownTop, scroller.scrollHeight - scroller.clientHeight) - 1) onScroll();
    // While nothing changes in height, a reader who has just begun to scroll up is not pulled back.
    const heights = `${scroller.scrollHeight} ${scroller.clientHeight}`;
    const hasResized = heights !== knownHeights;
    knownHeights = heights;
    if (hasResized && isAtBottom && !isHeld) scrollTo(scroller.scrollHeight);
    else keepAnchor();
  }

  const sizes = new ResizeObserver(restore);
  sizes.observe(scroller);
  sizes.observe(content);
  scroller.addEventListener('scroll', onScroll, { passive: true });

  return {
    toBottom() {
      isAtBottom = true;
      if (!isHeld) scrollTo(scroller.scrollHeight);
    },
    /** Centres a message. Until `hold` is called with null, the list does not follow new messages. */
    hold(messageId: number | null) {
      const row = content.querySelector<HTMLElement>(`[data-message-id="${messageId}"]`);
      isHeld = row !== null;
      if (!row) return;
      isAtBottom = false;
      scrollTo(row.offsetTop - Math.max(0, scroller.clientHeight - row.offsetHeight) / 2);
    },
    restore,
    stop() {
      sizes.disconnect();
      scroller.removeEventListener('scroll', onScroll);
    },
  };
}
