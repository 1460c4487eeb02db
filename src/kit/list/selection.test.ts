/*
 * Takes one selection through adding, clearing and toggling, and checks that each step hands back
 * a new set while the earlier one stays as it was, with an id outside the listed ones left alone.
 */
import { expect, test } from 'vitest';
import { emptySelection, selectionState, setSelectedMany, toggleSelected } from './selection';

test('a selection keeps what a filter hides and is never changed in place', () => {
  const one = toggleSelected(emptySelection(), 'hidden');
  const more = setSelectedMany(one, ['a', 'b'], true);
  expect([...more]).toEqual(['hidden', 'a', 'b']);
  expect([...one]).toEqual(['hidden']);
  expect(selectionState(more, ['a', 'b'])).toBe('all');
  expect(selectionState(more, ['a', 'b', 'c'])).toBe('some');
  expect(selectionState(more, ['c'])).toBe('none');
  expect(selectionState(more, [])).toBe('none');
  expect([...setSelectedMany(more, ['a', 'b'], false)]).toEqual(['hidden']);
  expect([...toggleSelected(one, 'hidden')]).toEqual([]);
});
