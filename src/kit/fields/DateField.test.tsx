import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { DateField } from './DateField';
import { withWholeYear } from './DateInput';

it.each([
  ['0026-12-31', '2026-12-31'],
  ['0076-01-01', '2076-01-01'],
  ['0077-01-01', '1977-01-01'],
  ['0026-12-31T09:30', '2026-12-31T09:30'],
  ['0202-12-31', '0202-12-31'],
  ['1999-12-31', '1999-12-31'],
  ['', ''],
])('reads %s as %s', (typed, date) => {
  expect(withWholeYear(typed, new Date(2026, 11, 27))).toBe(date);
});

function Form({ onSave }: { onSave: (day: string) => void }) {
  const [day, setDay] = useState('');
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        onSave(day);
      }}
    >
      <DateField label="Due" value={day} onChange={setDay} />
      <button type="submit">Save</button>
    </form>
  );
}

it('completes the year when the field is left or Enter saves the form, and never while it is typed', () => {
  const saved = vi.fn();
  render(<Form onSave={saved} />);
  const field = screen.getByLabelText<HTMLInputElement>('Due');
  const year = new Date().getFullYear() + 2;
  const short = `00${year % 100}-12-31`;
  field.focus();
  fireEvent.change(field, { target: { value: short } });
  expect(field.value).toBe(short);
  fireEvent.keyDown(field, { key: 'Enter' });
  fireEvent.submit(field);
  expect(saved).toHaveBeenLastCalledWith(`${year}-12-31`);
  fireEvent.change(field, { target: { value: short } });
  fireEvent.blur(field);
  expect(field.value).toBe(`${year}-12-31`);
});

it('saves by Enter the year that Firefox gives only when the field is left', () => {
  const saved = vi.fn();
  render(<Form onSave={saved} />);
  const field = screen.getByLabelText('Due');
  const year = new Date().getFullYear() + 2;
  field.addEventListener('blur', () => {
    fireEvent.change(field, { target: { value: `00${year % 100}-12-31` } });
  });
  field.focus();
  fireEvent.keyDown(field, { key: 'Tab' });
  fireEvent.keyDown(field, { key: 'Enter' });
  // On the calendar's button, Enter must not leave it.
  expect(field).toHaveProperty('value', '');
  fireEvent.keyDown(field, { key: '8' });
  fireEvent.keyDown(field, { key: 'Enter' });
  fireEvent.submit(field);
  expect(saved).toHaveBeenLastCalledWith(`${year}-12-31`);
  expect(document.activeElement).toBe(field);
});

it('completes the year when the menu around the field closes', () => {
  const onChange = vi.fn();
  const { unmount } = render(<DateField label="Due" value="" onChange={onChange} />);
  fireEvent.change(screen.getByLabelText('Due'), { target: { value: '0026-12-31' } });
  unmount();
  expect(onChange).toHaveBeenLastCalledWith('2026-12-31');
});

it('leaves the markup alone while a date is typed, or Firefox would empty the other parts of the date', () => {
  render(<DateField label="Due" value="2027-12-31" onChange={vi.fn()} />);
  const field = screen.getByLabelText('Due');
  expect(field).toHaveProperty('value', '2027-12-31');
  fireEvent.change(field, { target: { value: '' } });
  fireEvent.change(field, { target: { value: '2027-11-30' } });
  expect(field.hasAttribute('value')).toBe(false);
});

type Keep = (typed: string, day: string) => string;

function Due({ keep }: { keep: Keep }) {
  const [day, setDay] = useState('2027-12-31');
  return (
    <>
      <DateField label="Due" value={day} onChange={(typed) => setDay((now) => keep(typed, now))} />
      <output>{day}</output>
    </>
  );
}

it.each<[form: string, keep: Keep, left: string]>([
  ['takes an empty date', (typed) => typed, ''],
  ['takes no empty date', (typed, day) => typed || day, '2027-12-31'],
])('leaves no date from the way in a form that %s', (_, keep, left) => {
  render(<Due keep={keep} />);
  // Chrome gives these while 11 is typed over the month, and then 31 over the day.
  for (const value of ['2027-01-31', '', '2027-11-03', '']) {
    fireEvent.change(screen.getByLabelText('Due'), { target: { value } });
  }
  expect(screen.getByRole('status').textContent).toBe(left);
});
