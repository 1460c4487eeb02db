export type MenuPlacement = { left: number; width: number; maxHeight: number; openUp: boolean } & (
  | { top: number; bottom?: undefined }
  | { bottom: number; top?: undefined }
);

export type MenuPlacementOptions = {
  /** The space between anchor and menu, in pixels. */
  gap?: number;
  /** The space kept free at the window's edges, in pixels. */
  padding?: number;
  viewport?: { width: number; height: number };
  /** The measured height of the menu. Until it is known, `estimatedHeight` is used. */
  menuHeight?: number;
  estimatedHeight?: number;
  /** With this much room below the anchor, the menu opens downward and scrolls instead of opening upward. */
  enoughRoom?: number;
  minWidth?: number;
  maxWidth?: number;
  /** Which edges of anchor and menu line up. */
  align?: 'start' | 'end';
};

type Anchor = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom' | 'width'>;

const ENOUGH_ROOM = 160;
const LEAST_HEIGHT = 96;

/** Computes the position and size of a menu next to its anchor, within the window. */
export function placeAnchoredMenu(anchor: Anchor, options: MenuPlacementOptions = {}): MenuPlacement {
  const { gap = 6, padding = 8, menuHeight, estimatedHeight = 224, minWidth = 0, maxWidth, align = 'start' } = options;
  const { width: windowWidth, height: windowHeight } = options.viewport ?? {
    width: window.innerWidth,
    height: window.innerHeight,
  };

  const widest = Math.min(maxWidth ?? Number.POSITIVE_INFINITY, windowWidth - 2 * padding);
  const width = Math.min(Math.max(anchor.width, minWidth), widest);
  const wanted = align === 'end' ? anchor.right - width : anchor.left;
  const left = Math.max(padding, Math.min(wanted, windowWidth - padding - width));

  const below = windowHeight - anchor.bottom - gap - padding;
  const above = anchor.top - gap - padding;
  const openUp = below < Math.min(menuHeight ?? estimatedHeight, options.enoughRoom ?? ENOUGH_ROOM) && above > below;
  const maxHeight = Math.max(openUp ? above : below, LEAST_HEIGHT);
  return openUp
    ? { left, width, maxHeight, openUp, bottom: windowHeight - anchor.top + gap }
    : { left, width, maxHeight, openUp, top: anchor.bottom + gap };
}
