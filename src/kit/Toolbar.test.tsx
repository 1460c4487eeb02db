import { render } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { Toolbar } from './Toolbar';

it('is one tab stop, at the button that was used last, and never at a disabled one', async () => {
  const bar = (disabled: string) => (
    <>
      <Toolbar>
        {['A', 'B', 'C'].map((name) => (
          <button key={name} type="button" disabled={disabled.includes(name)}>
            {name}
          </button>
        ))}
      </Toolbar>
      <button type="button">After</button>
    </>
  );
  const { rerender } = render(bar('A'));
  const press = async (keys: string) => {
    await userEvent.keyboard(keys);
    return document.activeElement?.textContent;
  };
  expect(await press('{Tab}')).toBe('B');
  expect(await press('{ArrowRight}')).toBe('C');
  expect(await press('{ArrowRight}')).toBe('B');
  expect(await press('{End}')).toBe('C');
  expect(await press('{Tab}')).toBe('After');
  expect(await press('{Shift>}{Tab}{/Shift}')).toBe('C');
  expect(await press('{Tab}')).toBe('After');
  rerender(bar('C'));
  expect(await press('{Shift>}{Tab}{/Shift}')).toBe('A');
});
