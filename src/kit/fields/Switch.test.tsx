/*
 * Checks that a press on a row's detail text and one on its switch each report one change.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { ToggleRow } from './Switch';

test('a press anywhere on its row flips a switch once', async () => {
  const onChange = vi.fn();
  render(<ToggleRow label="Reminders" detail="Weekly" checked={false} onChange={onChange} />);
  await userEvent.click(screen.getByText('Weekly'));
  await userEvent.click(screen.getByRole('switch', { name: /Reminders/, checked: false }));
  // Nothing feeds the value back, so `checked` stays false and both presses report `true`.
  expect(onChange.mock.calls).toEqual([[true], [true]]);
});
