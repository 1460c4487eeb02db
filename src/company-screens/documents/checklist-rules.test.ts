import { expect, it } from 'vitest';
import { countsTowardLabel, kindOptionOf, slotStatus } from './checklist-rules';

it.each([
  ['W-9 2024.pdf', null, 'w9', 'W-9'],
  ['vendor w 9.png', null, 'w9', 'W-9'],
  ['acme_w9_signed.pdf', null, 'w9', 'W-9'],
  ['fw9.pdf', null, 'none', '—'],
  ['w90.pdf', null, 'none', '—'],
  ['w9.pdf', 'business_license', 'business_license', 'Business license'],
  ['w9.pdf', 'w4', 'none', '—'],
])('%s of kind %s counts toward %s', (filename, document_kind, option, label) => {
  const file = { id: 1, filename, document_kind };
  expect([kindOptionOf(file), countsTowardLabel(file, [])]).toEqual([option, label]);
});

it.each([
  ['on_file', { signature_status: 'opened' }, true, 'Awaiting signature'],
  ['on_file', { signature_status: 'signed' }, true, 'On file'],
  ['on_file', undefined, true, 'Not on file'],
  ['on_file', undefined, false, 'On file'],
  ['expired', { signature_status: null }, true, 'Not on file'],
])('a slot that is %s with the file %j (list current: %s) reads %s', (status, file, isCurrent, text) => {
  expect(slotStatus({ status }, file, isCurrent)).toBe(text);
});
