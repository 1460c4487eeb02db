import { expect, test } from 'vitest';
import { fillIn, namesAnother, takeOut } from './filled-in';

const TYPED = { name: '', note: 'Typed', address: { city: '' } };

test('taking a reading out puts back what stood there, except where the person has edited since', () => {
  const { form, filledIn } = fillIn(TYPED, { name: 'Corvane', note: 'Read', address: { city: 'Omaha' } });
  expect(takeOut(form, filledIn)).toEqual(TYPED);
  expect(takeOut({ ...form, name: 'Corvane Brewing' }, filledIn)).toEqual({ ...TYPED, name: 'Corvane Brewing' });
});

test('a second reading of the same party is taken out together with the first', () => {
  const first = fillIn(TYPED, { name: 'Corvane', note: 'Read' });
  const second = fillIn(
    { ...first.form, note: 'Edited' },
    { name: 'Corvane Inc.', note: 'Read again' },
    first.filledIn,
  );
  expect(takeOut(second.form, second.filledIn)).toEqual({ ...TYPED, note: 'Edited' });
});

test('an address goes with its corrections, and other edits stay', () => {
  const start = { address: { street: '', city: 'Typed' }, rows: ['Typed'] };
  const { form, filledIn } = fillIn(start, { address: { street: '1 Pier Road', city: 'Omaha' }, rows: ['Read'] });
  const edited = { address: { ...form.address, city: 'Salem' }, rows: ['Read', 'Added'] };
  const second = fillIn(edited, { address: { street: '2 Pier Road', city: 'Camden' } }, filledIn);
  expect(takeOut(edited, filledIn)).toEqual({ ...start, rows: ['Read', 'Added'] });
  expect(takeOut(second.form, second.filledIn).address).toEqual(start.address);
});

test.each([
  ['Corvane Brewing, LLC', 'Corvane Brewing LLC', false],
  ['Corvane', 'Wrenfield', true],
  ['Corvane', ' ', false],
  [undefined, 'Wrenfield', false],
])('after %s, a reading that names "%s" is of another party: %s', (earlier, name, isOther) => {
  expect(namesAnother(earlier, name)).toBe(isOther);
});
