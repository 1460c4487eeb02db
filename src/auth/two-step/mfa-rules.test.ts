import { expect, it } from 'vitest';
import type { MfaStatus } from '../me';
import {
  graceDaysLeft,
  groupSecret,
  isAuthenticatorLink,
  mfaGated,
  mustEnrollNow,
  reminder,
  typedCode,
} from './mfa-rules';

const NOW = Date.parse('2026-03-10T12:00:00Z');
const HOUR = 3_600_000;
const after = (ms: number) => new Date(NOW + ms).toISOString();
const status = (changes: Partial<MfaStatus> = {}): MfaStatus => ({
  enrolled: false,
  verified: false,
  required: false,
  grace_until: null,
  sign_in_check: false,
  recovery_codes_left: 0,
  ...changes,
});

it.each([
  [after(36 * HOUR), 2],
  [after(1), 1],
  [after(0), 0],
  [after(-HOUR), 0],
  [null, null],
  ['soon', null],
])('days of grace until %s: %s', (until, days) => {
  expect(graceDaysLeft(until, NOW)).toBe(days);
});

it.each<[string, MfaStatus | undefined, { must: boolean; gated: boolean }]>([
  ['no status', undefined, { must: false, gated: false }],
  ['nothing asked', status(), { must: false, gated: false }],
  ['grace ends now', status({ required: true, grace_until: after(0) }), { must: true, gated: true }],
  ['grace goes on', status({ required: true, grace_until: after(1) }), { must: false, gated: false }],
  ['grace without an end', status({ required: true }), { must: false, gated: false }],
  ['not required after all', status({ grace_until: after(-1) }), { must: false, gated: false }],
  ['enrolled, not verified', status({ enrolled: true }), { must: false, gated: true }],
  [
    'enrolled and verified, grace long over',
    status({ enrolled: true, verified: true, required: true, grace_until: after(-HOUR) }),
    { must: false, gated: false },
  ],
  ['sign-in check', status({ sign_in_check: true }), { must: false, gated: true }],
])('%s', (_, mfa, { must, gated }) => {
  expect(mustEnrollNow(mfa, NOW)).toBe(must);
  expect(mfaGated(mfa, NOW)).toBe(gated);
});

const left = (days: string) =>
  `Turn on two-step verification: ${days} left before Plovrin requires it for your account.`;
it.each<[string, MfaStatus | undefined, string | undefined]>([
  ['no status', undefined, undefined],
  ['enrolled', status({ enrolled: true }), undefined],
  ['grace over', status({ required: true, grace_until: after(-1) }), undefined],
  ['the last day', status({ required: true, grace_until: after(20 * HOUR) }), left('1 day')],
  ['three days and an hour', status({ required: true, grace_until: after(73 * HOUR) }), left('4 days')],
  ['no date yet', status({ required: true }), left('14 days')],
  ['of free will', status(), 'Protect your account: turn on two-step verification with an authenticator app.'],
])('reminder: %s', (_, mfa, text) => {
  expect(reminder(mfa, NOW)).toBe(text);
});

it.each([
  ['123 456', '123 456'],
  ['12a3-4', '1234'],
  ['  ', '  '],
  [' 123 456 ', '123456'],
  ['Your code: 123 456', '123456'],
  ['123 4567', '123456'],
  ['12345678', '123456'],
])('the code field makes %j into %j', (typed, code) => {
  expect(typedCode(typed)).toBe(code);
});

it.each([
  ['ABCDEFGHIJ', 'ABCD EFGH IJ'],
  ['ABCDEFGH', 'ABCD EFGH'],
  ['', ''],
])('groups the key %j', (secret, groups) => {
  expect(groupSecret(secret)).toBe(groups);
});

it.each([
  ['otpauth://totp/Plovrin:ana@x.co?secret=ABCD', true],
  ['OTPAUTH://totp/Plovrin', true],
  ['javascript:alert(1)//otpauth://', false],
  ['https://example.com/otpauth://totp', false],
  [' otpauth://totp', false],
  // The window throws when it is sent to an address that it can't parse.
  ['otpauth://[totp/Plovrin', false],
  ['otpauth://totp:Plovrin/ana', false],
])('%s leads to an authenticator app: %s', (link, leads) => {
  expect(isAuthenticatorLink(link)).toBe(leads);
});
