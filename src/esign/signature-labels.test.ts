/*
 * Pins down edge cases of the words shown around signing: how a signed copy is named, what a
 * status without a table row turns into, and at which millisecond a link counts as expired.
 */
import { expect, test } from 'vitest';
import { signedCopyFilename } from '../files/sensitive';
import { signatureSignerStatusLabel, signatureStatusLabel, signingLinkExpiry } from './signature-labels';

test.each([
  ['  ', 'document-signed.pdf'],
  ['Lease.PDF', 'Lease-signed.pdf'],
  ['notes.txt', 'notes.txt-signed.pdf'],
])('the signed copy of "%s" is named %s', (name, signed) => expect(signedCopyFilename(name)).toBe(signed));

// `constructor` is a name that plain objects inherit, so a lookup in a bare object would find a
// function here.
test('an unknown status is no label for a document, and its own label for a signer', () => {
  expect([signatureStatusLabel('constructor'), signatureSignerStatusLabel('queued')]).toEqual(['', 'queued']);
});

test('a link has expired from the very moment of its expiry', () => {
  // Without a zone this is local time, so the day stays Mar 5 wherever the tests run.
  const at = '2026-03-05T12:00:00';
  expect(signingLinkExpiry(at, Date.parse(at))).toEqual({ text: 'Link expired Mar 5', expired: true });
  expect(signingLinkExpiry(at, Date.parse(at) - 1)).toEqual({ text: 'Link expires Mar 5', expired: false });
  expect([signingLinkExpiry(''), signingLinkExpiry('soon')]).toEqual([undefined, undefined]);
});
