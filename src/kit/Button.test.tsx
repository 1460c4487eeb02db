import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { DeleteButton, GhostButton } from './Button';
import { CheckIcon, XIcon } from './icons';

test('buttons and icons say what they are', () => {
  render(
    <>
      <DeleteButton busy disabled={false} />
      <GhostButton title="Go back">
        <XIcon />
      </GhostButton>
      <CheckIcon title="Paid" size={12} strokeWidth={2} />
    </>,
  );
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Deleting…', busy: true }).disabled).toBe(true);
  expect(screen.getByRole('button', { name: 'Go back' })).toBeTruthy();
  const icon = screen.getByRole('img', { name: 'Paid' });
  expect(icon.style.width).toBe('0.75rem');
  expect(['stroke-width', 'stroke'].map((name) => icon.getAttribute(name))).toEqual(['2', 'currentColor']);
});
