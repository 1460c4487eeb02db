import { apiPost, type TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { getDeviceToken, setDeviceToken, setProof } from '../../lib/requests/two-step';

/** The setup data for an authenticator app: a link to open or scan, and its secret for entry by hand. */
export type Enrollment = { otpauth_uri: string; secret?: string | null };
type Passed = { proof: string };
/** `device_token` is present only when the device is to be trusted. */
type PassedOnDevice = Passed & { device_token?: string | null };

/** Posts a two-step request and stores the returned proof, which later requests carry. */
async function pass<T extends Passed>(path: string, body: object, getToken: TokenGetter): Promise<T> {
  const answer = await apiPost<T>(path, body, getToken);
  setProof(answer.proof);
  return answer;
}

export const startEnrollment = (getToken: TokenGetter) => apiPost<Enrollment>('/me/mfa/enroll', {}, getToken);

export async function confirmEnrollment(userId: string, code: string, remember: boolean, getToken: TokenGetter) {
  const body = { code, remember_device: remember };
  const answer = await pass<PassedOnDevice & { recovery_codes: string[] }>('/me/mfa/enroll/confirm', body, getToken);
  // The device token is always replaced, because one from a previous enrollment is no longer valid.
  setDeviceToken(userId, answer.device_token);
  return answer;
}

export async function verifyCode(userId: string, code: string, remember: boolean, getToken: TokenGetter) {
  const answer = await pass<PassedOnDevice>('/me/mfa/verify', { code, remember_device: remember }, getToken);
  if (answer.device_token) setDeviceToken(userId, answer.device_token);
  return answer;
}

/** Tries to pass the check with this device's stored token. Resolves to false when a code is needed. */
export async function verifyTrustedDevice(userId: string, getToken: TokenGetter): Promise<boolean> {
  const token = getDeviceToken(userId);
  if (!token) return false;
  try {
    await pass('/me/mfa/verify', { device_token: token }, getToken);
    return true;
  } catch (failure) {
    const stillTrusted = failure instanceof ApiError && failure.code === 'mfa_code_needed';
    if (!stillTrusted) setDeviceToken(userId, null);
    return false;
  }
}

export const redeemRecoveryCode = (code: string, getToken: TokenGetter) =>
  pass('/me/mfa/recover', { recovery_code: code }, getToken);

export async function disableMfa(userId: string, code: string, getToken: TokenGetter) {
  await apiPost('/me/mfa/disable', { code }, getToken);
  setProof(null);
  setDeviceToken(userId, null);
}

/** Revokes all trusted devices, including this one, so that each asks for a code at its next sign-in. */
export async function forgetDevices(userId: string, getToken: TokenGetter) {
  await pass('/me/mfa/forget-devices', {}, getToken);
  setDeviceToken(userId, null);
}

export const newRecoveryCodes = (code: string, getToken: TokenGetter) =>
  apiPost<{ recovery_codes: string[] }>('/me/mfa/recovery-codes', { code }, getToken);

/** Lets an administrator reset a member's two-step verification, so that the member sets it up again. */
export const resetMemberMfa = (memberId: number, getToken: TokenGetter) =>
  apiPost(`/members/${memberId}/mfa/reset`, {}, getToken);

export const sendSignInCode = (getToken: TokenGetter) => apiPost('/me/sign-in-check/send', {}, getToken);

export async function verifySignInCode(code: string, getToken: TokenGetter) {
  await pass('/me/sign-in-check/verify', { code: code.replace(/\s/g, '') }, getToken);
}
