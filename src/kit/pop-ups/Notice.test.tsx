/*
 * Takes one mounted `NoticePlace` from no notice through two equal successes to an error, checking
 * which region holds the text and that the button calls `onClose`.
 */
import { render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { NoticePlace } from './Notice';

test('a notice comes into a place that is read out, also when it repeats the last one. Only an error interrupts', () => {
  const onClose = vi.fn();
  const { container, rerender } = render(<NoticePlace notice={null} onClose={onClose} />);
  const place = container.querySelector('[aria-live=polite]');
  rerender(<NoticePlace notice={{ id: 1, message: 'Saved', tone: 'success' }} onClose={onClose} />);
  expect(place?.textContent).toBe('Saved');
  // The text alone can't show a repeat, so the element is kept for comparison. A new `id` changes
  // the React key, which replaces the node.
  const first = place?.firstChild;
  rerender(<NoticePlace notice={{ id: 2, message: 'Saved', tone: 'success' }} onClose={onClose} />);
  expect(place?.firstChild).not.toBe(first);
  rerender(<NoticePlace notice={{ id: 3, message: 'Not saved', tone: 'error' }} onClose={onClose} />);
  expect(screen.getByRole('alert').textContent).toBe('Not saved');
  // The error is rendered outside the polite region, which is left empty.
  expect(place?.textContent).toBe('');
  screen.getByRole('button', { name: 'Dismiss' }).click();
  expect(onClose).toHaveBeenCalledOnce();
});
