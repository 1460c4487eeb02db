import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { Picture } from './Picture';

it('names a picture that the browser cannot draw, until it gets another one', () => {
  const { rerender } = render(<Picture src="a.heic" alt="Lunch.heic" />);
  fireEvent.error(screen.getByRole('img'));
  expect(screen.queryByRole('img')).toBeNull();
  expect(screen.getByText('Lunch.heic')).toBeTruthy();
  rerender(<Picture src="b.png" alt="Taxi.png" />);
  expect(screen.getByRole('img', { name: 'Taxi.png' })).toBeTruthy();
});
