import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { NumberField } from './NumberField';
import { RadioGroup } from './RadioGroup';

function Amount() {
  const [value, setValue] = useState<number>();
  return (
    <>
      <NumberField label="Amount" min={0} value={value} onChange={setValue} />
      <output>{String(value)}</output>
    </>
  );
}

it.each([
  ['33.', '33', '33'],
  ['33.03', '33.03', '33.03'],
  ['$1,000.50', '1000.5', '1000.5'],
  ['.5', '0.5', '0.5'],
  [' ', 'undefined', ''],
  ['12,5', '12.5', '12.5'],
  ['-5', 'NaN', '-5'],
  ['1e3', 'NaN', '1e3'],
])('keeps "%s" while it is typed, hands up %s and then shows "%s"', async (typed, value, afterwards) => {
  render(<Amount />);
  const field = screen.getByLabelText<HTMLInputElement>('Amount');
  await userEvent.type(field, typed);
  expect([field.value, screen.getByRole('status').textContent]).toEqual([typed, value]);
  await userEvent.tab();
  expect([field.value, field.hasAttribute('aria-invalid')]).toEqual([afterwards, value === 'NaN']);
});

it('marks an unreadable number when Enter is pressed, and reads a percent by its sign', async () => {
  const read: unknown[] = [];
  render(<NumberField label="Tax" suffix="%" value={Number.NaN} onChange={(value) => read.push(value)} />);
  await userEvent.type(screen.getByLabelText('Tax'), '8,875{Enter}');
  expect(read.at(-1)).toBe(8.875);
  expect(screen.getByLabelText('Tax').hasAttribute('aria-invalid')).toBe(true);
});

it.each([
  [4000, '4000'],
  [4000.5, '4000.50'],
  [0.125, '0.125'],
])('shows %d dollars as "%s"', (value, shown) => {
  render(<NumberField label="Amount" prefix="$" value={value} onChange={() => {}} />);
  expect(screen.getByLabelText<HTMLInputElement>('Amount').value).toBe(shown);
});

it('a radio group is walked by the arrow keys, past a disabled option', async () => {
  const chosen: string[] = [];
  const options = ['a', 'b', 'c'].map((value) => ({ value, label: value, disabled: value === 'b' }));
  render(<RadioGroup label="Kind" options={options} value="a" onChange={(value) => chosen.push(value)} />);
  await userEvent.tab();
  await userEvent.keyboard('{ArrowDown}');
  expect(chosen).toEqual(['c']);
});
