/*
 * Pins down how a file's name and kind decide what it counts toward, and how a slot's status
 * reads.
 */
import { expect, it } from 'vitest';
import { countsTowardLabel, kindOptionOf, slotStatus } from './checklist-rules';

// In "fw9" and "w90" a letter or a digit touches the match, which rules it out; an underscore
// doesn't. The last row has a kind that isn't offered: it still keeps the name from being used, so
// the result is "none".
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

// An open signature matters only while the slot itself is on file.
it.each([
  { status: 'on_file', signature: 'opened', text: 'Awaiting signature' },
  { status: 'on_file', signature: 'signed', text: 'On file' },
  { status: 'expired', signature: null, text: 'Not on file' },
])('a slot that is $status, with the signature $signature, reads "$text"', ({ status, signature, text }) => {
  expect(slotStatus({ status }, { signature_status: signature }, true)).toBe(text);
});

it('a file that is not listed is missing only from a current list', () => {
  const textOf = (isListCurrent: boolean) => slotStatus({ status: 'on_file' }, undefined, isListCurrent);
  expect(textOf(true)).toBe('Not on file');
  expect(textOf(false)).toBe('On file');
});
