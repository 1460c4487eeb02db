/*
 * Checks that both kinds of choices mark the present one as pressed, and report a press on it like
 * any other.
 */
import { render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { FilterChips, SegmentedControl } from './choices';

test.each([FilterChips, SegmentedControl])('choices report every press, the present one included', (Choices) => {
  const onChange = vi.fn();
  const options = [
    { id: 'all', label: 'All' },
    { id: 'paid', label: 'Paid' },
  ];
  render(<Choices options={options} value="paid" onChange={onChange} />);
  const pressed = screen.getByRole('button', { pressed: true });
  expect(pressed.textContent).toBe('Paid');
  // The handler does not compare the id with `value`, so this still calls `onChange`.
  pressed.click();
  screen.getByText('All').click();
  expect(onChange.mock.calls).toEqual([['paid'], ['all']]);
});
