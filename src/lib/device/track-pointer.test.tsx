import { fireEvent } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { trackPointer } from './track-pointer';

function press(button = 0) {
  const [onMove, onEnd] = [vi.fn(), vi.fn()];
  const currentTarget = document.createElement('div');
  trackPointer({ button, pointerId: 1, clientX: 10, clientY: 10, preventDefault() {}, currentTarget }, onMove, onEnd);
  return { onMove, onEnd, currentTarget };
}
const move = (more: object = {}) =>
  fireEvent.pointerMove(window, { pointerId: 1, pointerType: 'mouse', buttons: 1, clientX: 15, clientY: 7, ...more });

it.each([
  ['a release', () => fireEvent.pointerUp(window, { pointerId: 1 })],
  ['a cancel', () => fireEvent.pointerCancel(window, { pointerId: 1 })],
  ['a mouse that moves without a button', () => move({ buttons: 0 })],
])('a drag follows its own pointer and ends once, by %s', (_, end) => {
  const { onMove, onEnd, currentTarget } = press();
  move({ pointerId: 2 });
  fireEvent.pointerUp(window, { pointerId: 2 });
  move();
  end();
  move();
  fireEvent.lostPointerCapture(currentTarget, { pointerId: 1 });
  expect(onMove.mock.calls).toEqual([[5, -3]]);
  expect(onEnd).toHaveBeenCalledOnce();
});

it('only the main button drags', () => {
  const { onMove } = press(2);
  move();
  expect(onMove).not.toHaveBeenCalled();
});
