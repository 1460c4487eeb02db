/*
 * Checks that the filter bar reports typed text, and that its clear button appears once filters
 * are active.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ListFilterBar } from './ListFilterBar';

test('the bar above a list offers to clear only what is on', () => {
  const bar = { search: '', onSearch: vi.fn(), onClear: vi.fn() };
  const { rerender } = render(<ListFilterBar {...bar} />);
  expect(screen.queryByRole('button')).toBeNull();
  // The field is controlled and `search` stays empty here, so the callback is what shows that the
  // text arrived.
  fireEvent.change(screen.getByRole('searchbox', { name: 'Search' }), { target: { value: 'acme' } });
  expect(bar.onSearch).toHaveBeenCalledWith('acme');
  rerender(<ListFilterBar {...bar} filtersActive resultLabel="3 of 12" />);
  screen.getByRole('button', { name: 'Clear' }).click();
  expect(bar.onClear).toHaveBeenCalledOnce();
  expect(screen.getByRole('status').textContent).toBe('3 of 12');
});
