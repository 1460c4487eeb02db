import { render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { Notice } from './Notice';

test('only an error interrupts', () => {
  const onClose = vi.fn();
  const { rerender } = render(<Notice message="Saved" tone="success" onClose={onClose} />);
  expect(screen.getByRole('status').textContent).toBe('Saved');
  rerender(<Notice message="Not saved" tone="error" onClose={onClose} />);
  expect(screen.getByRole('alert').textContent).toBe('Not saved');
  screen.getByRole('button', { name: 'Dismiss' }).click();
  expect(onClose).toHaveBeenCalledOnce();
});
