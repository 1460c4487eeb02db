import { randomInt } from 'node:crypto';
import type { MfaStatus } from '../../src/auth/me.ts';
import { kept } from '../data/kept.ts';
import type { Person } from '../data/people.ts';
import { refuse } from '../routing/answers.ts';
import { isAppCode, newSecret } from './totp.ts';

const DAY = 86_400_000;

type Verification = {
  /** The key of the authenticator app; none while two-step verification is off. */
  secret?: string;
  /** The key offered during a set-up that is not finished yet. */
  offered?: string;
  recoveryCodes: Set<string>;
  requiredFrom?: number;
  /** This sign-in has to be confirmed with a code sent by e-mail. */
  unusual: boolean;
  mailed?: { code: string; until: number };
  /** The proofs issued for passed checks. */
  proofs: Set<string>;
  devices: Set<string>;
};

/** From when the person has to use two-step verification, if at all. */
function requiredFromOf({ states }: Person) {
  if (states.includes('overdue')) return Date.now() - DAY;
  if (states.includes('required')) return Date.now() + 5 * DAY;
}

/** A person's two-step verification state. */
export const verificationOf = kept((person: Person): Verification => {
  const enrolled = person.states.includes('two-step');
  return {
    secret: enrolled ? newSecret() : undefined,
    recoveryCodes: enrolled ? newRecoveryCodes() : new Set(),
    requiredFrom: requiredFromOf(person),
    unusual: person.states.includes('check'),
    proofs: new Set(),
    devices: new Set(),
  };
});

export const newRecoveryCodes = () =>
  new Set(Array.from({ length: 10 }, () => newSecret().slice(0, 10).replace(/^.{5}/, '$&-').toLowerCase()));

export function mfaStatus(person: Person, proof = ''): MfaStatus {
  const { secret, recoveryCodes, requiredFrom, unusual, proofs } = verificationOf(person);
  return {
    enrolled: secret !== undefined,
    verified: secret !== undefined && proofs.has(proof),
    required: requiredFrom !== undefined,
    grace_until: secret || !requiredFrom ? null : new Date(requiredFrom).toISOString(),
    sign_in_check: unusual && !proofs.has(proof),
    recovery_codes_left: recoveryCodes.size,
  };
}

/** Ends the request with an error unless the sign-in has passed all its checks. */
export function demandVerified(person: Person, proof?: string) {
  const { enrolled, verified, grace_until, sign_in_check } = mfaStatus(person, proof);
  if (enrolled && !verified) refuse(403, 'Enter the code from your authenticator app to go on.', 'mfa_required');
  if (grace_until && Date.parse(grace_until) <= Date.now()) {
    refuse(403, 'Turn on two-step verification to go on.', 'mfa_enrollment_required');
  }
  if (sign_in_check) refuse(403, 'Confirm this sign-in to go on.', 'sign_in_check_required');
}

/** Ends the request with an error unless `typed` is a valid app code. Spaces are ignored. */
export function demandAppCode(secret: string | undefined, typed: string) {
  if (!secret) refuse(409, 'Two-step verification is not set up for this account.');
  if (!isAppCode(secret, typed.replace(/\s/g, ''))) {
    refuse(400, "That code isn't right. Enter the one your app shows now.", 'mfa_code_invalid');
  }
}

export function newProof(person: Person) {
  const proof = crypto.randomUUID();
  verificationOf(person).proofs.add(proof);
  return proof;
}

export function newDevice(person: Person) {
  const device = crypto.randomUUID();
  verificationOf(person).devices.add(device);
  return device;
}

/** Turns two-step verification off and revokes everything that it issued. */
export function forgetVerification(person: Person) {
  const verification = verificationOf(person);
  verification.secret = undefined;
  for (const given of [verification.proofs, verification.devices, verification.recoveryCodes]) given.clear();
}

export function newMailedCode(person: Person) {
  const code = String(randomInt(1_000_000)).padStart(6, '0');
  verificationOf(person).mailed = { code, until: Date.now() + 15 * 60_000 };
  return code;
}
