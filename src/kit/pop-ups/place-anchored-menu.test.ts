import { expect, test } from 'vitest';
import { type MenuPlacementOptions, placeAnchoredMenu } from './place-anchored-menu';

const box = (left: number, top: number, width: number, height = 30) => ({
  left,
  top,
  width,
  right: left + width,
  bottom: top + height,
});
const HD = { width: 1000, height: 800 };

test.each<[string, ReturnType<typeof box>, MenuPlacementOptions, object]>([
  ['opens below', box(100, 100, 200), {}, { top: 136, left: 100, width: 200, maxHeight: 656, openUp: false }],
  ['opens upward near the bottom', box(0, 500, 200, 200), {}, { bottom: 306, maxHeight: 486, openUp: true }],
  ['stays below and scrolls with enough room', box(0, 500, 200, 100), {}, { top: 606, maxHeight: 186, openUp: false }],
  ['turns when that room falls short', box(0, 500, 200, 130), {}, { bottom: 306, maxHeight: 486, openUp: true }],
  ['stays below when it is small enough', box(0, 500, 200, 200), { menuHeight: 80 }, { top: 706, maxHeight: 96 }],
  ['keeps a least height', box(0, 30, 200, 740), {}, { top: 776, maxHeight: 96, openUp: false }],
  ['lines up the right edges', box(500, 100, 40), { minWidth: 160, align: 'end' }, { left: 380, width: 160 }],
  ['is moved in from the left edge', box(0, 100, 40), { minWidth: 160, align: 'end' }, { left: 8, width: 160 }],
  ['is moved in from the right edge', box(950, 100, 40), { minWidth: 160 }, { left: 832, width: 160 }],
  ['respects the widest allowed', box(100, 100, 400), { maxWidth: 300 }, { left: 100, width: 300 }],
  [
    'is never wider than the window',
    box(50, 100, 40),
    { minWidth: 400, viewport: { width: 300, height: 800 } },
    { left: 8, width: 284 },
  ],
])('a menu %s', (_, anchor, options, expected) => {
  expect(placeAnchoredMenu(anchor, { viewport: HD, ...options })).toMatchObject(expected);
});
