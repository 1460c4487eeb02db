import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, onTestFinished } from 'vitest';
import { guardDoubleClicks } from './double-click';
import { AppSelect } from './fields/AppSelect';

it('a double click opens a menu, or closes it, and still selects a word in a field with suggestions', async () => {
  onTestFinished(guardDoubleClicks());
  render(
    <>
      <AppSelect value="" onChange={() => {}} options={[]} />
      <input role="combobox" aria-expanded aria-controls="none" defaultValue="Oak street" />
    </>,
  );
  await userEvent.dblClick(screen.getByRole('button', { expanded: false }));
  await userEvent.dblClick(screen.getByRole('button', { expanded: true }));
  screen.getByRole('button', { expanded: false });

  const field = screen.getByRole<HTMLInputElement>('combobox');
  await userEvent.dblClick(field);
  expect(field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)).toBe('street');
});
