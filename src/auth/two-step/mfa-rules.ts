import { isMobileBuild } from '../../lib/build-settings';
import { DAY_MS } from '../../lib/formats/due';
import type { MfaStatus } from '../me';

/** Whole days, rounded up, until an account must have two-step verification. */
export function graceDaysLeft(graceUntil: string | null, now = Date.now()): number | null {
  const end = Date.parse(graceUntil ?? '');
  return Number.isNaN(end) ? null : Math.max(0, Math.ceil((end - now) / DAY_MS));
}

export const mustEnrollNow = (mfa: MfaStatus | undefined, now = Date.now()) =>
  Boolean(mfa?.required && !mfa.enrolled && graceDaysLeft(mfa.grace_until, now) === 0);

/** Whether a two-step screen must block the page. */
export const mfaGated = (mfa: MfaStatus | undefined, now = Date.now()) =>
  Boolean(mfa && ((mfa.enrolled && !mfa.verified) || mustEnrollNow(mfa, now) || mfa.sign_in_check));

/** The reminder to turn two-step verification on. Undefined when it is already on or the grace period is over. */
export function reminder(mfa: MfaStatus | undefined, now = Date.now()): string | undefined {
  if (!mfa || mfa.enrolled || mustEnrollNow(mfa, now)) return undefined;
  if (!mfa.required) return 'Protect your account: turn on two-step verification with an authenticator app.';
  const days = graceDaysLeft(mfa.grace_until, now) ?? 14;
  return `Turn on two-step verification: ${days} day${days === 1 ? '' : 's'} left before Plovrin requires it for your account.`;
}

/** Reduces typed or pasted text to a code: six digits, with an optional space between two groups of three. */
export function typedCode(text: string): string {
  const kept = text.replace(/[^\d ]/g, '');
  // Spaces are removed before truncating, or a code pasted with surrounding spaces would lose a digit.
  return kept.length > 7 ? kept.replaceAll(' ', '').slice(0, 6) : kept;
}

/** Splits the secret into groups of four, for typing on another device. */
export const groupSecret = (secret: string) => secret.replace(/.{4}(?=.)/g, '$& ');

/** Whether a link is a well-formed `otpauth:` link. The page must not navigate to any other link that the server sends. */
export const isAuthenticatorLink = (link: string) => /^otpauth:\/\/[th]otp\//i.test(link);

/** On a phone the authenticator app is on the same device, so it needs a link instead of a QR code. */
export const onPhone = () => isMobileBuild || /android|iphone|ipad|ipod/i.test(navigator.userAgent);

export const GOOGLE_AUTHENTICATOR = {
  ios: 'https://apps.apple.com/app/google-authenticator/id388497605',
  android: 'https://play.google.com/store/apps/details?id=com.google.android.apps.authenticator2',
};
