import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { areaBetween, drawnBox, editsOf, FIRST_STYLE, movedArea } from './boxes';
import { useBoxes } from './use-boxes';

const AREA = { x: 10, y: 20, width: 30, height: 5 };

it.each([
  [1.4, 10, false],
  [10, 1.1, false],
  [1.5, 1.2, true],
])('a drawing of %d by %d percent makes a box: %s', (x, y, isMade) => {
  expect(drawnBox('cover', 0, areaBetween({ x, y }, { x: 0, y: 0 }), FIRST_STYLE) !== null).toBe(isMade);
});

it('a moved box stops at the edges of its page', () => {
  expect(movedArea(AREA, 95, -50)).toEqual({ ...AREA, x: 70, y: 0 });
});

it('a style goes to the selected text and to the next one, and blank texts are not sent', () => {
  const { result } = renderHook(useBoxes);
  const type = (text: string) => act(() => result.current.change(result.current.selected?.id ?? '', { text }));
  act(() => result.current.draw(0, AREA));
  expect(result.current.style).toBeUndefined();

  act(() => result.current.setTool('text'));
  act(() => result.current.restyle({ font_size: 24 }));
  act(() => result.current.draw(1, AREA));
  act(() => result.current.restyle({ bold: true }));
  type(' Paid ');
  const paid = result.current.selected;

  act(() => result.current.draw(1, AREA));
  act(() => result.current.restyle({ font_size: 10 }));
  type('  ');
  act(() => paid && result.current.press(paid));
  act(() => result.current.draw(0, AREA));
  type('Again');

  const style = { ...FIRST_STYLE, font_size: 24, bold: true };
  expect(editsOf(result.current.boxes)).toEqual({
    covers: [{ page: 0, ...AREA }],
    texts: [
      { page: 1, ...AREA, text: ' Paid ', ...style },
      { page: 0, ...AREA, text: 'Again', ...style },
    ],
  });
});
