import { expect, test } from 'vitest';
import { fillIn, takeOut } from './filled-in';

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
