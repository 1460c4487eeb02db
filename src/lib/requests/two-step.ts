import { readStored, writeStored } from '../device/stored';

/** Raised on the window when the server demands two-step verification. */
export const MFA_GATE_EVENT = 'plovrin:mfa-gate';
const GATE_CODES = ['mfa_required', 'mfa_enrollment_required', 'sign_in_check_required'];
const PROOF_KEY = 'plovrin.mfa.proof';
const deviceKey = (userId: string) => `plovrin.mfa.device.${userId}`;

export const needsMfaGate = (code?: string) => code !== undefined && GATE_CODES.includes(code);
export const announceMfaGate = () => void window.dispatchEvent(new Event(MFA_GATE_EVENT));

// Holds the proof when storage is blocked, or the user would be asked for a code again after every passed check.
let unsavedProof: string | null = null;

/** The proof of a passed two-step check is sent with every request until the user signs out. */
export function proofHeaders(): Record<string, string> {
  const proof = unsavedProof ?? readStored(PROOF_KEY);
  return proof ? { 'X-MFA-Proof': proof } : {};
}
export function setProof(proof: string | null) {
  unsavedProof = writeStored(PROOF_KEY, proof) ? null : proof;
}

/** The token that marks this device as trusted by a user. `userId` is the sign-in service's id, not the API's. */
export const getDeviceToken = (userId: string) => readStored(deviceKey(userId)) || undefined;
export const setDeviceToken = (userId: string, token: string | null | undefined) =>
  void writeStored(deviceKey(userId), token ?? null);
