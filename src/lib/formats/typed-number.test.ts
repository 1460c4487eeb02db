import { expect, test } from 'vitest';
import { readTypedNumber, unreadableNumber } from './typed-number';

const NONE = Number.NaN;

test.each([
  ['', undefined, undefined, undefined],
  [' $ ', undefined, undefined, undefined],
  ['40', 40, 40, 40],
  ['$40', 40, 40, 40],
  ['5 %', 5, 5, 5],
  ['33.', 33, 33, 33],
  ['33,', 33, 33, 33],
  ['.5', 0.5, 0.5, 0.5],
  [',5', 0.5, 0.5, 0.5],
  ['-12.50', -12.5, -12.5, -12.5],
  ['-$40', -40, -40, -40],
  ['12,50', 12.5, 12.5, 12.5],
  ['1685,50', 1685.5, 1685.5, 1685.5],
  ['1,000.50', 1000.5, 1000.5, NONE],
  ['1,234,567', 1_234_567, 1_234_567, NONE],
  ['1,200', 1200, 1200, 1.2],
  ['8,875', 8875, 8875, 8.875],
  ['0,725', 0.725, NONE, 0.725],
  ['1.200', 1.2, NONE, 1.2],
  ['0,725,000', NONE, NONE, NONE],
  ['1.200,00', NONE, NONE, NONE],
  ['1,20,000', NONE, NONE, NONE],
  ['12,50.3', NONE, NONE, NONE],
  ['7 500', NONE, NONE, NONE],
  ['€40', NONE, NONE, NONE],
  ['12k', NONE, NONE, NONE],
  ['1e3', NONE, NONE, NONE],
  ['-', NONE, NONE, NONE],
  [',', NONE, NONE, NONE],
])('"%s" is %d as a number, %d as money and %d as a percent', (text, ...expected) => {
  expect((['number', 'money', 'percent'] as const).map((kind) => readTypedNumber(text, kind))).toEqual(expected);
});

test('a refusal names the first field that holds no readable number', () => {
  expect(unreadableNumber({ Quantity: 1, Price: NONE, Discount: NONE })).toMatch(/^Price can't be read\./);
  expect(unreadableNumber({ Quantity: 1, Price: undefined, Discount: null })).toBeUndefined();
});
