import { isMobileBuild } from '../../lib/build-settings';
import type { MfaStatus } from '../me';

const DAY = 86_400_000;

/** Whole days, rounded up, until an account must have two-step verification. */
export function graceDaysLeft(graceUntil: string | null, now = Date.now()): number | null {
  const end = Date.parse(graceUntil ?? '');
  return Number.isNaN(end) ? null : Math.max(0, Math.ceil((end - now) / DAY));
}

export const mustEnrollNow = (mfa: MfaStatus | undefined, now = Date.now()) =>
  Boolean(mfa?.required && !mfa.enrolled && graceDaysLeft(mfa.grace_until, now) === 0);

/** Whether a two-step screen must stand before everything else. */
export const mfaGated = (mfa: MfaStatus | undefined, now = Date.now()) =>
  Boolean(mfa && ((mfa.enrolled && !mfa.verified) || mustEnrollNow(mfa, now) || mfa.sign_in_check));

/** The reminder to turn two-step verification on, or nothing when it is on or can wait no longer. */
export function reminder(mfa: MfaStatus | undefined, now = Date.now()): string | undefined {
  if (!mfa || mfa.enrolled || mustEnrollNow(mfa, now)) return undefined;
  if (!mfa.required) return 'Protect your account: turn on two-step verification with an authenticator app.';
  const days = graceDaysLeft(mfa.grace_until, now) ?? 14;
  return `Turn on two-step verification: ${days} day${days === 1 ? '' : 's'} left before Plovrin requires it for your account.`;
}

/** What a code field keeps of what was typed or pasted: six digits, and the blank between two groups of three. */
export function typedCode(text: string): string {
  const kept = text.replace(/[^\d ]/g, '');
  // Cut off at the end, a code pasted with blanks around it would lose a digit.
  return kept.length > 7 ? kept.replaceAll(' ', '').slice(0, 6) : kept;
}

/** The key in groups of four, to be read and typed on another device. */
export const groupSecret = (secret: string) => secret.replace(/.{4}(?=.)/g, '$& ');

/** A link that authenticator apps open. The window must go nowhere else, whatever the server says. */
export const isAuthenticatorLink = (link: string) => /^otpauth:\/\//i.test(link);

/** On a phone the authenticator app is on the same device: it opens a link and can't scan a code. */
export const onPhone = () => isMobileBuild || /android|iphone|ipad|ipod/i.test(navigator.userAgent);

export const GOOGLE_AUTHENTICATOR = {
  ios: 'https://apps.apple.com/app/google-authenticator/id388497605',
  android: 'https://play.google.com/store/apps/details?id=com.google.android.apps.authenticator2',
};
